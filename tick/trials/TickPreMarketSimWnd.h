// The trial matches of futures and options before the opening and the close, as a list or as a chart.
#pragma once

#include "kyUI/Buttons.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/views/TickTSWnd.h"

// A list of trades fed with trial matches instead of real ones. GetTickKind and UpdateTicks must
// name the same kind, or the list would request one kind of tick and read another.
class CTickPMSTSWnd : public CTickTSWnd
{
public:
    int GetTickKind() const override { return tick::TrialFutures; }
    std::vector<int> GetColumns() const override;

protected:
    void UpdateTicks(CStockKey& key) override { key.UpdateTick(tick::TrialFutures); }
    // New matches are added at the bottom.
    bool IsLatestAtTop() const override { return false; }
    bool HasOrderButton() const override { return false; }
};

// Its hours are those of the auctions. It has settings of its own, but for the fonts.
class CTickPMSChartWnd : public CTickChartWnd
{
public:
    CTickPMSChartWnd();
    ~CTickPMSChartWnd() override;

    bool CanInspect() const override { return false; }
    void OnSettingsChanged() override;
    // Does nothing, so a change of the pane's chart options does not reach this chart through this
    // call.
    void OnChartOptionsChanged() override {}
    // Hands out the chart's own settings in place of the pane's, so whatever the base class reads
    // or writes through this pointer leaves the pane's chart alone.
    CTickModeData* GetPaneModeData() const override { return settings_.get(); }

protected:
    std::shared_ptr<CTickSource> CreateSource(const CString& symbol) const override;
    // Requests the trial ticks alone, the same kind that the list uses.
    void SubscribeStreams(CStockKey& key) const override { key.UpdateTick(tick::TrialFutures); }
    std::vector<DealMark> LoadDealMarks() const override { return {}; }
    int GetSessionTailMinutes() const override { return 2; }
    std::vector<SessionHours> InitSessions() const override;

    void OnLButtonDown(Keys, CPoint) override {}
    void OnLButtonDblClk(Keys, CPoint) override {}

private:
    void DrawStatusBanner(CSketchLayer&) const override {}
    std::vector<TimeLabel> GetTimeLabels() const override;

    // The pointer is const: the chart keeps one settings object for life, and pointers from
    // GetPaneModeData stay valid as long as the chart does.
    const std::unique_ptr<CTickModeData> settings_;
};

// Holds the buttons, the list and the chart as members, so they live exactly as long as this
// window.
class CTickPreMarketSimWnd : public CTickChildWnd
{
public:
    static constexpr ControlId<CKYTwoStateBtn> kListButton{1101};
    static constexpr ControlId<CKYTwoStateBtn> kChartButton{1102};
    static constexpr ControlId<CTickPMSTSWnd> kList{7710};
    static constexpr ControlId<CTickPMSChartWnd> kChart{7711};

    CTickPreMarketSimWnd();
    ~CTickPreMarketSimWnd() override;

    CTickPMSTSWnd& GetList() { return list_; }
    CTickPMSChartWnd& GetChart() { return chart_; }

    bool IsViewAvailable() const override;
    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnDataReload() override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;
    void OnResumeUpdate() override;
    // Activation alone shows nothing: OnShowView must have set isShown_ before. Deactivation hides
    // the children but leaves isShown_ as it is, so they return with the next activation.
    void OnPaneActivate(bool active) override { ShowViews(active && isShown_); }

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }

private:
    // Points to the members and owns nothing.
    std::array<CTickChildWnd*, 2> GetViews() { return {&list_, &chart_}; }
    int GetPreMarketView() const;
    void SetPreMarketView(int view);
    void ShowViews(bool shown);
    void Layout();
    void OnKeyOfPane(Key key);
    void OnScroll(ScrollCode code, int position);

    CKYTwoStateBtn listButton_;
    CKYTwoStateBtn chartButton_;
    CTickPMSTSWnd list_;
    CTickPMSChartWnd chart_;
    bool isShown_ = false;
};
