// The grid of small charts: which symbols it shows, the scale that they share, and what the mouse does in it.
#pragma once

#include "chart/ToolPaneBase.h"
#include "draw/SteadyDoubleClick.h"
#include "kyStock/StockkeyPool.h"
#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "market/grid/GridPages.h"
#include "market/grid/MultiChartCell.h"
#include "symbols/StockList.h"
#include "ui/Timer.h"

class CMultiChartModeData;
class CMultiChartPaneWnd;

class CMultiChartBase : public CSteadyDoubleClick<CToolPaneBase>
{
public:
    static constexpr ControlId<CFlatScrollbar> kVertical{7600};
    static constexpr ControlId<CFlatScrollbar> kHorizontal{7601};
    static constexpr ControlId<CKYTwoStateBtn> kCycle{7851};

    explicit CMultiChartBase(CMultiChartPaneWnd& pane);
    ~CMultiChartBase() override;

    // --- Its symbols.
    void Initialise(); // with the settings as they are, and the list as it is now
    void Unsubscribe();
    void FollowList(); // which may have other symbols now; the first chart keeps its own if it can
    void OnDataNotify(const RvNotify& notify);
    void ShowSymbol(const CString& id); // turns to its page when the list has it
    CStockList* GetList() const { return list_.get(); }

    // --- Its charts.
    int GetVisibleCount() const { return GetPages().GetShownCount(); }
    CStockKey* GetCellKey(int cell) const;
    CStockKey* GetBenchmarkKey() const;
    const CMultiChartCell& GetCell(int cell) const { return cells_[static_cast<std::size_t>(cell)]; }
    double GetHalfScale() const { return halfScale_; }
    CMultiChartCell::HeaderMode GetHeaderMode() const { return headerMode_; }
    CMultiChartCell::HeaderMode ComputeHeaderMode(int cell) const; // that this one needs
    CString GetCellSymbol(int cell) const;                         // empty: there is none
    CRect GetNameRect(int cell) const;
    std::optional<int> FindCell(CPoint at) const; // by its name in the header

    // --- Its places and pages.
    GridPages GetPages() const;
    void OnColourSetChanged();
    void ComputeLayout();
    void ScrollBy(ScrollCode step) { ScrollTo(GetPages().GetStartAfter(step, 0)); }
    void ToggleCycle();

    PaneMask GetPaneMask() const override { return PaneMask::ChartGrid; }

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { ComputeLayout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHovered({}); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    void SubscribePage();
    void ReadCell(int cell);
    void ComputeScale();
    bool OverlapsBenchmark(const CStockKey& key) const;
    void ScrollTo(int start);
    void OnScroll(ScrollCode code, int position) { ScrollTo(GetPages().GetStartAfter(code, position)); }
    void UpdateCycleTimer();
    void TurnPage();
    void SetHovered(std::optional<int> cell);
    CString GetCellName(int cell) const;

    CMultiChartCell::Look GetLook() const;
    void DrawScale(CDC& dc, const CMultiChartCell::Look& look) const;
    void DrawCell(CDC& dc, const CMultiChartCell::Look& look, int cell);

    CMultiChartPaneWnd& pane_;
    CStockkeyPoolMgr pool_;
    std::shared_ptr<CStockList> list_;
    std::array<CMultiChartCell, 25> cells_;
    DayCourse benchmark_;
    double halfScale_ = 0; // hundredths of a percent, to either side; 0 while there is nothing to draw
    int labelWidth_ = 0;
    CMultiChartCell::HeaderMode headerMode_ = CMultiChartCell::OneRow; // of all charts
    std::optional<int> hovered_;
    CFlatScrollbar vertical_;
    CFlatScrollbar horizontal_{CScrollBar::Direction::Horizontal};
    CKYTwoStateBtn cycle_;
    CTimer turn_{this, &CMultiChartBase::TurnPage};
};
