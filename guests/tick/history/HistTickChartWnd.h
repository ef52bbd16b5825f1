// The intraday chart of a past day. Its day is chosen with a button beside the date; below the chart stands the quote
// with which that day closed. It has settings of its own, and takes only its fonts from the page.
#pragma once

#include "tick/history/HistDatePicker.h"
#include "tick/history/HistDays.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/views/DetailFields.h"

class CHistTickChartWnd : public CTickChartWnd
{
public:
    static constexpr ControlId<CHistDateButton> kDateButton{1101};

    CHistTickChartWnd();
    ~CHistTickChartWnd() override;

    int GetHistDate() const { return date_; } // 0: no symbol yet
    CHistDateButton& GetDateButton() { return button_; }

    bool IsViewAvailable() const override;
    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnDataReload() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnChartOptionsChanged() override {}
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;
    CTickModeData* GetPaneModeData() const override { return settings_.get(); }

protected:
    std::shared_ptr<CTickSource> CreateSource(const CString& symbol) const override;
    void SubscribeStreams(CStockKey&) const override {}
    std::vector<DealMark> LoadDealMarks() const override { return {}; } // those of today
    std::vector<SessionHours> InitSessions() const override;
    CRect GetChartRoom() const override;
    void DrawHeader(CDC& dc) const override;

    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaintDraw(CDC& dc) override;
    CString GetDataNotice(const CStockKey&) const override { return {}; } // it withholds only the running day

private:
    void DrawStatusBanner(CSketchLayer&) const override {}
    void FollowDays(); // the list of days, or the trading day, may have changed
    void ShowDay(int date);
    void OnDateChosen(int date);

    int GetHeaderHeight() const { return GetFontHeight(FontKind::Text, -1) + 4; }
    CRect GetGridRect() const;
    void DrawTitle(CDC& dc) const;
    void DrawQuoteGrid(CDC& dc) const;
    QuoteValue GetDayValue(int field) const;

    const std::unique_ptr<CTickModeData> settings_;
    CHistDateButton button_;
    CHistDays days_;
    int date_ = 0;
    bool isChosen_ = false; // by the customer
};
