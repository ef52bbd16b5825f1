// The pane of the ratio bars, one below the other.
#pragma once

#include "kyStock/StockkeyPool.h"
#include "market/bars/RatioBars.h"
#include "market/pane/OverviewPaneWnd.h"
#include "model/MarketModeData.h"

// Holds one entry for each bar shown and one pool for the data of all their markets. The settings
// decide which bars there are; bars_ is derived from them.
class CBarPaneWnd : public COverviewPaneWnd
{
public:
    // Subscribe sets the kind, ReadBar the reading and Layout both rectangles.
    struct Bar {
        int kind = 0;
        CRect title; // empty where titles are hidden
        CRect bar;
        RatioReading reading;
    };

    CBarPaneWnd();
    // The entries are replaced at the next Subscribe, so don't keep references to them.
    const std::vector<Bar>& GetBars() const { return bars_; }

protected:
    void Subscribe() override;
    void Unsubscribe() override;
    void OnNews(const RvNotify& notify) override;
    // Points into the settings, so a write through it changes them.
    bool* GetShowTitle() const override { return &GetBarModeData().showTitle; }
    void Layout() override;
    void CompleteMenu(CMenu& menu) override;
    void DrawBody(CDC& dc) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    CBarModeData& GetBarModeData() const;
    void ToggleBar(int place);
    bool HasBar(int place) const;
    void ReadBar(Bar& bar) const;

    CStockkeyPoolMgr pool_;
    std::vector<Bar> bars_;
};
