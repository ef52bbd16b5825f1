// The trades of a stock in odd lots, or the trial matches of their auctions.
#pragma once

#include "kyUI/Buttons.h"
#include "tick/views/TickTSWnd.h"

class CTickTSOddWnd : public CTickTSWnd
{
public:
    static constexpr ControlId<CKYTwoStateTextBtn> kTrades{1101};
    static constexpr ControlId<CKYTwoStateTextBtn> kTrials{1102};

    CTickTSOddWnd();

    int GetTickKind() const override;
    std::vector<int> GetColumns() const override;
    CString GetColumnTitle(int field) const override;
    QuoteValue GetCell(int index, int field) const override;
    int GetTickCount() const override;

    void OnColorSetChanged() override;

protected:
    void UpdateTicks(CStockKey& key) override;
    bool IsLatestAtTop() const override { return false; }
    bool HasOrderButton() const override { return false; }
    int GetMarkWidth() const override { return 0; }
    int MapChartIndex(int) const override { return -1; }
    CRect GetListRect() const override;
    void Layout() override;
    void DrawList(CDC& dc) override;
    void DrawCell(CDC& dc, const CRect& rect, int field, const QuoteValue& cell) const override;
    bool OnCreate() override;

private:
    bool ShowsTrials() const;
    void Choose(bool trials);
    bool HasFooter() const; // the newest trade was made after the close, and stands there alone
    int GetFooterHeight() const;
    void DrawFooter(CDC& dc, const CStockKey& key) const;

    CKYTwoStateTextBtn trades_;
    CKYTwoStateTextBtn trials_;
    int titleEnd_ = 0; // where the buttons begin
};
