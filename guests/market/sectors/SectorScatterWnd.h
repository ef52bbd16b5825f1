// The chart of bubbles: what the active sector is made of, or all stocks of the market. A click shows the way that one
// has gone today.
#pragma once

#include "kyStock/StockkeyPool.h"
#include "market/sectors/SectorBubbles.h"
#include "panes/PaneTabCtrl.h"
#include "ui/Timer.h"

class CSectorPaneWnd;

// Lives inside the split window and reads its settings from the pane. It holds its own
// subscriptions, which exist while it is active.
class CSectorScatterWnd : public CWnd
{
public:
    static constexpr ControlId<CPaneTabCtrl> kTabs{8526};
    // The order carries meaning: odd views show gaps, those from kMarketShares on show the market,
    // and kViews is their number. A new view has to fit this pattern and the order of the tabs.
    enum View : int { kShares, kGaps, kMarketShares, kMarketGaps, kViews };

    explicit CSectorScatterWnd(CSectorPaneWnd& pane);
    ~CSectorScatterWnd() override;

    void SetActive(bool active); // subscribes what it shows, and follows the settings
    void OnActiveSectorChanged();
    // Ignored while inactive.
    void OnDataNotify(const RvNotify& notify);

    const std::vector<BubblePoint>& GetPoints() const { return points_; }
    const std::vector<Bubble>& GetBubbles() const { return bubbles_; }
    const std::vector<CPoint>& GetPath() const { return path_; }
    const CString& GetSelected() const { return selected_; }

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override;
    void OnMouseLeave() override;
    void OnLButtonDown(Keys, CPoint at) override;
    void OnKeyDown(Key key) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    int GetView() const;
    bool ShowsMarket() const { return GetView() >= kMarketShares; }
    bool ShowsGaps() const { return GetView() % 2 != 0; }
    void SetView(int view);
    void Subscribe();
    CString ListSymbols();
    std::vector<const CStockKey*> GetMarkets() const;
    void Recompute();
    std::vector<CPoint> FindPath() const;
    void Select(const CString& symbol);
    void RefreshIfChanged();
    const Bubble* FindBubble(CPoint at) const;
    CString Describe(const BubblePoint& point, const CString& separator) const;
    void Layout();
    void DrawGrid(CDC& dc) const;
    void DrawPath(CDC& dc) const;

    // A reference that is used throughout, so the pane has to outlive this window.
    CSectorPaneWnd& pane_;
    CPaneTabCtrl tabs_;
    CStockkeyPoolMgr pool_;
    // Apart from pool_, so that the indices are not mixed with the stocks whose bubbles are drawn.
    CStockkeyPoolMgr marketPool_;
    std::vector<CString> markets_;
    std::vector<CString> symbols_;
    // 0 means that no list of quotes is held.
    int handle_ = 0;
    std::vector<BubblePoint> points_;
    // An empty chart in it means that the window is too small to draw in.
    CBubbleScale scale_;
    std::vector<Bubble> bubbles_;
    // Empty if no path is asked for.
    CString selected_;
    std::vector<CPoint> path_;
    bool isActive_ = false;
    // Set by news for either pool and taken back by the timer.
    bool hasNews_ = false;
    CTimer refresh_{this, &CSectorScatterWnd::RefreshIfChanged};
};
