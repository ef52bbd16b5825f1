// The trial matches of futures and options before the opening and the close, as a list or as a chart.
#pragma once

#include "tick/intraday/TickChartWnd.h"
#include "tick/views/TickSwitchWnd.h"
#include "tick/views/TickTSWnd.h"

// The list face. It requests the same stream as the chart, so both show the same trials, here with
// the newest at the bottom.
class CTickPMSTSWnd : public CTickTSWnd
{
public:
    int GetTickKind() const override { return tick::TrialFutures; }
    std::vector<int> GetColumns() const override;

protected:
    void UpdateTicks(CStockKey& key) override { key.UpdateTick(tick::TrialFutures); }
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
    // Options changed for the pane's other charts have no effect here, as this chart reads its own
    // settings.
    void OnChartOptionsChanged() override {}
    // The inherited chart code gets these settings when it asks for the pane's. The pointer stays
    // good as long as the window, since settings_ is never replaced.
    CTickModeData* GetPaneModeData() const override { return settings_.get(); }

protected:
    std::shared_ptr<CTickSource> CreateSource(const CString& symbol) const override;
    void SubscribeStreams(CStockKey& key) const override { key.UpdateTick(tick::TrialFutures); }
    std::vector<DealMark> LoadDealMarks() const override { return {}; }
    int GetSessionTailMinutes() const override { return 2; }
    std::vector<SessionHours> InitSessions() const override;

    // Presses and double clicks are swallowed, so the inherited chart does not act on them.
    void OnLButtonDown(Keys, CPoint) override {}
    void OnLButtonDblClk(Keys, CPoint) override {}

private:
    void DrawStatusBanner(CSketchLayer&) const override {}
    std::vector<TimeLabel> GetTimeLabels() const override;

    const std::unique_ptr<CTickModeData> settings_;
};

// Holds both faces by value and shows one at a time. Its destructor destroys the window first,
// while list_ and chart_ still exist.
class CTickPreMarketSimWnd : public CTickSwitchWnd
{
public:
    static constexpr ControlId<CTickPMSTSWnd> kList{7710};
    static constexpr ControlId<CTickPMSChartWnd> kChart{7711};

    ~CTickPreMarketSimWnd() override;

    CTickPMSTSWnd& GetList() { return list_; }
    CTickPMSChartWnd& GetChart() { return chart_; }

    bool IsViewAvailable() const override;

protected:
    // The order is fixed: GetChosenFace and SetChosenFace take 0 for the list and 1 for the chart.
    std::array<CTickChildWnd*, 2> GetFaces() override { return {&list_, &chart_}; }
    int GetChosenFace() const override;
    void SetChosenFace(int face) override;
    // Scrolling goes to the list, whichever face is chosen.
    CTickChildWnd& GetScrolledFace() override { return list_; }
    bool OnCreate() override;

private:
    CTickPMSTSWnd list_;
    CTickPMSChartWnd chart_;
};
