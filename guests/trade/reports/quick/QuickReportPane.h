// A small report with one list: the day's orders, its fills, or what is still open. In panes and in the mini trade
// window; it wears the colors of the main window.
#pragma once

#include "trade/reports/TradeReportCore.h"

class CQuickReportModeData;

// To its parent: it has changed its settings, by another account or another style.
inline constexpr Message<void()> WM_QUICKREPORTCHANGED{0x5E8};

class CQuickReportPane : public CTradeReportCore
{
public:
    CQuickReportPane();
    ~CQuickReportPane() override;

    // They must outlive its window.
    bool Create(CWnd& parent, int id, CQuickReportModeData& settings, CString place);
    void ApplySettings(); // they are others now

protected:
    ReportLayout GetReportLayout() const override;
    void OnMarketChanged() override;
    void OnAccountChosen() override;
    void OnQueryButton() override;
    void PrepareRows(CQuickQueryList& orders, CQuickQueryList& fills) override;
    void SwitchStyle() override;
    void ShowSelectMenu() override;
    std::vector<BarItem> BuildControlRows() override;

    bool OnCreate() override;
    bool PreTranslateMessage(const Msg& msg) override;

private:
    void OnColorsChanged();
    void SetLayout(int layout);
    bool HasFilter() const;
    bool TakeFilter(); // as he has typed it; false: there is no such symbol
    void ClearFilter();
    void ShowAgainMenu();
    void OrderAgain(int place);
    void PlaceAnew(OrderArray orders, int place);
    void SumFills(int place);
    bool SumsFills(int place) const { return sumsFills_ == (place == 1); }

    CQuickReportModeData* settings_ = nullptr;
    CStatic filterCaption_;
    CEdit filter_;
    CButton again_;
    CString filterSymbol_;
    bool sumsFills_ = false;
};
