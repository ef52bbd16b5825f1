// The base of every chart, and of every view that may stand beside one. It hands input to the active tool, draws what
// the customer has drawn, and answers the tools' questions about its geometry. The tools never reckon a place by
// themselves, so their drawings stay on bars and prices whatever the chart does.
//
// A view without tools overrides GetPaneMask alone. A chart also answers the first group of questions below, from which
// the base derives the second, and calls DrawActiveTool at the end of every paint.
#pragma once

#include "bars/InspectRow.h"
#include "chart/ValueScale.h"
#include "model/ChartPoint.h"
#include "model/ToolData.h"
#include "panes/ToolWnd.h"

#include <span>

class CModeFontSet;
class CPaneDescriptor;
class CPaneWnd;
class CToolYValueWnd;

// The low byte is the family, of which a tool must know every bit.
enum class PaneMask {
    None = 0,
    TickChart = 0x1001,      // the inspector alone
    OXChart = 0x1006,        // all tools
    TickView = 0x1008,       // no tool
    TechnicalChart = 0x3002, // all tools
    ChartGrid = 0x410,       // the pointer alone
};

inline constexpr int kNoSubChart = -1;

struct SubChartPoint {
    int subChart = 0;
    ChartPoint point;
    friend bool operator==(const SubChartPoint&, const SubChartPoint&) = default;
};

using MouseMessage = Message<void(Keys, CPoint)>;

class CToolPaneBase : public CToolWnd
{
public:
    CToolPaneBase();
    ~CToolPaneBase() override;

    virtual PaneMask GetPaneMask() const { return PaneMask::None; }

    // --- What a chart answers. Sub-chart 0 shows the prices. Bars count from the first visible one, so those that are
    // scrolled out to the left are negative.
    virtual int GetSubChartCount() const { return 0; }              // one more than the highest number
    virtual CString GetSubChartName(int) const { return {}; }       // drawings are stored under it
    virtual std::optional<SubChartInfo> GetSubChartInfo(int) const; // none for one that is not shown
    // The visible bar that is nearest to the point, with the value at its height.
    virtual std::optional<ChartPoint> PointToChartPoint(int subChart, CPoint at) const;
    // By its bar and price, and not held inside the sub-chart: a line must keep its slope when an end is out of sight.
    virtual std::optional<CPoint> ChartPointToPoint(int subChart, const ChartPoint& point) const;
    // The bar of that date and time, visible or not, with the anchor's price.
    virtual std::optional<ChartPoint> FindAnchorBar(int subChart, const ChartToolRef& anchor) const;
    // That bar, visible or not, at its close or at the sub-chart's own value. None beyond the data.
    virtual std::optional<ChartPoint> AnchorOfBar(int subChart, int bar) const;
    virtual CString FormatValue(int /*subChart*/, double) const { return {}; }
    virtual CString FormatChartPoint(int /*subChart*/, const ChartPoint&) const { return {}; } // for the status bar
    virtual std::vector<InspectRow> GetToolExtent(int /*subChart*/, const ChartPoint&) const { return {}; }

    // --- Where its bars lie, from left to right. A chart whose bars are all in view needs no more than this and
    // AnchorOfBar: the base finds points and anchors by it.
    virtual int GetBarCount() const { return 0; }
    virtual int BarToX(int /*bar*/) const { return 0; }
    virtual ValueScale GetScale(int /*subChart*/) const { return {}; }

    // --- What it may answer better than the base.
    virtual CRect GetChartRect() const;                     // around all sub-charts
    virtual CRect GetDateAxisRect() const { return {}; }    // where tools write dates
    virtual CRect GetNewestPriceRect() const { return {}; } // on the scale, where tools write no values
    virtual int GetBarPixelWidth() const { return 1; }
    // Without what tells two sub-charts of one indicator apart.
    virtual CString TrimSubChartName(const CString& name) const { return name; }
    virtual int FindSubChart(const CString& name) const; // by its whole name, or else by the trimmed one
    virtual int GetDefaultSubChart() const { return 0; }
    enum class Hit { Inside, Nearest };
    virtual int HitSubChart(CPoint at, Hit hit = Hit::Inside) const;
    // Where an anchor would lie whose bar is not in the data. None: its drawing is not shown.
    virtual std::optional<CPoint> ExtrapolateAnchor(int subChart, const ChartToolRef& anchor) const;
    virtual void AdjustAnchor(const ChartPoint&, ChartToolRef&) const {} // gives it the bar's index within all data
    // For the arrow keys: so many bars to the right, or steps down. A chart may scroll for it. The base steps by
    // pixels.
    virtual std::optional<SubChartPoint> NudgeChartPoint(const SubChartPoint& from, int bars, int steps);
    // A whole drawing is dragged. It keeps its shape, and stops at the ends of the data.
    virtual void MoveAnchors(int subChart, std::span<ChartToolRef> anchors, CPoint from, CPoint to) const;
    virtual std::vector<ChartPoint> GetBarsBetween(int subChart, const ChartToolRef&, const ChartToolRef&) const;
    virtual bool ShowsClosesOnly() const { return false; }   // a line instead of bars with highs and lows
    virtual bool AllowsTimeSection() const { return false; } // daily bars, for which there is a report
    virtual bool AllowsPlacement() const { return true; }    // the inspector bar may show
    virtual bool CanInspect() const { return false; }        // the inspector may follow the mouse without a button
    virtual void InitToolFont(CModeFontSet& fonts) const;

    // Where a tool writes the value of this row on the scale: beside it, or else next to the newest price.
    int GetValueTop(int y, int height) const;

    // --- What the tools tell it.
    // The base puts a label beside the sub-chart and one on the date axis. None takes them away.
    virtual void ShowToolValue(const std::optional<SubChartPoint>& at);
    // The customer has put the inspector there. The base notes whether that is the last bar.
    virtual void UpdateAtLatest(const SubChartPoint& at);
    virtual void OnDrawingsChanged() { Invalidate(); }

    // --- Where it lies. Null where there is none.
    CPaneWnd* GetParentWnd() const; // the nearest pane around it
    virtual CPaneDescriptor* GetPaneDescriptor() const;
    virtual bool IsActivePane() const;
    bool IsToolUsable(int kind) const override;
    bool IsToolUsable() const; // the active one
    bool IsInspecting();       // the inspector works on this chart

    // --- The inspector. While it is at the latest bar, a chart moves it on to each new one.
    bool IsAtLatest() const { return isAtLatest_; }
    void SetAtLatest(bool atLatest) { isAtLatest_ = atLatest; }
    int GetToolSubChart() const; // the first that is shown, when the tool is in none
    // Puts it there at once, in the sub-chart where it is. Nothing unless it is bound to this chart, or while it is
    // dragged.
    void NotifyToolValue(const ChartToolRef& at);
    std::optional<ChartToolRef> QueryToolPoint(); // where it is
    void RefreshInspector();                      // the values of its bar have changed
    void InspectNewestBar();                      // of those that the chart counts
    void SwitchInspector();                       // by a double click: on, or off again
    void StopTool();                              // gives up a drawing that was begun

    // --- Drawings. They belong to the tab, under the key that the chart gives whenever its symbol changes.
    void SetToolDataSymbol(const CString& symbol);
    std::span<const ToolDataItem> GetDrawings() const;
    bool ShowsDrawing(int subChart, const ToolDataItem& item) const;
    void SetDrawings(std::vector<ToolDataItem> drawings); // stores and shows them
    bool EraseDrawings(CPoint at);                        // false: none lies there

    // --- Painting, in this order. DrawActiveTool inverts, so it must not go into a picture that is used again.
    void DrawToolDataFor(CDC& dc, int subChart); // filled shapes, before the bars
    void UpdateToolData(CDC& dc, int subChart);  // the other drawings, and the marks of the selected one
    void DrawToolData(CDC& dc);                  // those that cross all sub-charts
    void DrawActiveTool(CDC& dc);

    // --- Input. True: the tool has taken it. The handlers below do nothing else.
    virtual bool DispatchToolMouse(MouseMessage message, Keys keys, CPoint at);
    bool HandleMouseMove(Keys keys, CPoint at) { return DispatchToolMouse(WM_MOUSEMOVE, keys, at); }
    bool OnToolMessage(const Msg& key);
    bool OnToolKeyDown(Key key);

protected:
    void OnDestroy() override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    void OnRButtonDown(Keys keys, CPoint at) override;
    void OnRButtonUp(Keys keys, CPoint at) override;
    void OnRButtonDblClk(Keys keys, CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    bool OnSetCursor(CPoint at) override;
    void OnCancelMode() override;
    void OnCaptureLost() override;
    void OnKeyDown(Key key) override;
    void OnKeyUp(Key key) override;
    void OnChar(const CString& text) override;

private:
    void OnCheckTool(HWND pane);
    void OnToolDataChanged(const CString& symbol, HWND sender);
    std::vector<ToolDataItem> ListShownDrawings() const;
    void DeleteDrawings();

    const std::unique_ptr<CToolYValueWnd> valueLabel_;
    const std::unique_ptr<CToolYValueWnd> dateLabel_;
    bool isAtLatest_ = false;
};
