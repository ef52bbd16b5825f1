// Block trades of a future, or the orders that wait for a partner: of single contracts or of combinations, whose legs
// share a band. The page says which; a customer's own page leads to the one that shows them.
#pragma once

#include "tick/views/TickTSWnd.h"

class CTickHTCTableWnd : public CTickTSWnd
{
public:
    enum Type : int { None, Orders, Trades, LegOrders, LegTrades }; // CTickModeData::htType; pages store it

    int GetTickKind() const override; // 0: the page says nothing
    std::vector<int> GetColumns() const override;
    CString GetColumnTitle(int field) const override;
    QuoteValue GetCell(int index, int field) const override;
    std::vector<bool> GetBands(const std::vector<int>& ticks) const; // which of the two grounds each has

    void OnSettingsChanged() override;

protected:
    void UpdateTicks(CStockKey& key) override;
    bool IsListed(int) const override { return true; } // orders have no time
    bool IsLatestAtTop() const override { return HasOrderButton() && CTickTSWnd::IsLatestAtTop(); }
    bool HasOrderButton() const override;
    CRect GetListRect() const override;
    void DrawList(CDC& dc) override;
    void ShowNews() override;

private:
    int GetType() const;
    bool HasBands() const { return GetType() == LegOrders || GetType() == LegTrades; }
    std::vector<int> FitWidths(const std::vector<int>& ticks) const;
    void DrawUpdateTime(CDC& dc) const;
    void DrawBands(CDC& dc, const CRect& rows, const std::vector<int>& ticks) const;
    void DrawRow(CDC& dc, CRect rect, int index, const std::vector<int>& widths, int markWidth) const;
};
