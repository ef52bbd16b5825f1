/*
 * Selects a stored drawing and moves, reshapes, restyles or deletes it. A press goes to
 * PickDrawing, which sets selection_, and then opens drag_ with a working copy. DragTo rebuilds
 * that copy on mouse moves, and Drop hands it to ChangeSelected, through which the changes made
 * here are stored. The stored drawing stays untouched until then. PlaceSelected guards the other
 * methods: it yields nothing once the selection no longer fits the chart.
 */
#include "chart/tools/ModifyTool.h"

#include "chart/tools/CommentTool.h"
#include "chart/tools/DrawingTools.h"
#include "panes/ToolMgr.h"
#include "resources/colors/Schemes.h"
#include "resources/menus/Drawings.h"
#include "resources/pictures/Drawings.h"
#include "ui/DC.h"
#include "ui/Menu.h"

#include <ranges>

namespace
{
std::optional<Handle> HitTestHandles(const Placement& placed, CPoint at)
{
    if (!placed.room.Contains(at)) return {};
    // Two points are passed whatever the kind; the handle class decides whether the second one
    // counts.
    return HitTestHandles(GetToolTraits(placed.item.kind).handles, placed.at[0], placed.at[1], at);
}

Figure MakeMarks(const Placement& placed)
{
    const HandleClass handles = GetToolTraits(placed.item.kind).handles;
    Figure marks{placed.room};
    const auto mark = [&marks](CPoint at) {
        const CRect rect = GetHandleRect(at);
        // The right and bottom edges of a rectangle lie outside it, so the outline is drawn one
        // pixel further in.
        marks.lines.push_back(MakeBox(rect.TopLeft(), {rect.right - 1, rect.bottom - 1}));
    };
    // This kind has one anchor but many lines, so a mark is set on each zone, at the anchor's
    // height.
    if (placed.item.kind == kFibSectionTool) {
        for (const CFibSectionTool::Zone& zone : CFibSectionTool::ComputeZones(placed))
            mark({zone.x, placed.at[0].y});
        return marks;
    }
    for (const Handle& handle : GetHandles(handles, placed.at[0], placed.at[1]))
        mark(handle.at);
    const CRect box = Span(placed.at[0], placed.at[1]);
    // The diagonal runs from top left to bottom right, whichever way the box was drawn.
    if (handles == HandleClass::Box) marks.lines.push_back({box.TopLeft(), {box.right, box.bottom}});
    return marks;
}

void SetHandleCursor(const Placement& placed, const Handle& handle)
{
    if (handle.IsBody()) return SetCursor(Cursor::SizeAll);
    if (GetToolTraits(placed.item.kind).handles != HandleClass::Box) return SetCursor(Cursor::Cross);
    if (handle.timeOf == Handle::kNeither) return SetCursor(Cursor::SizeHeight);
    if (handle.priceOf == Handle::kNeither) return SetCursor(Cursor::SizeWidth);
    const CPoint way = placed.at[1] - placed.at[0];
    // With anchors at (0, 0) and (50, 30), the corners on the anchors themselves lie on the
    // falling diagonal and the two mixed corners on the rising one. Drawing the box in a direction
    // where x and y differ in sign swaps the two.
    const bool falls = ((way.x >= 0) == (way.y >= 0)) == (handle.timeOf == handle.priceOf);
    SetCursor(falls ? cursor::SizeFalling : cursor::SizeRising);
}

// One that crosses all sub-charts has its handle in that where it was drawn.
int GetHome(const CToolPaneBase& chart, const ToolDataItem& item, int hit)
{
    if (!item.allSubCharts) return hit;
    const int own = chart.FindSubChart(item.subChart);
    // If that sub-chart is gone, the default one takes its place.
    return own != kNoSubChart && chart.GetSubChartInfo(own) ? own : chart.GetDefaultSubChart();
}
} // namespace

const CDrawingTool* CModifyTool::GetToolOf(const ToolDataItem& item) const
{
    return dynamic_cast<const CDrawingTool*>(GetToolMgr().GetTool(item.kind));
}

// While it is dragged: where it would go.
std::optional<Placement> CModifyTool::PlaceSelected(const CToolPaneBase& chart) const
{
    // A selection belongs to one chart and one symbol. When the chart shows another symbol it is
    // not cleared, but it has no place.
    if (!selection_ || selection_->chart.get() != &chart || selection_->symbol != GetDrawingsSymbol(chart)) return {};
    const ToolDataItem& item = selection_->item;
    // Looked up by value with the stored item, not with the dragged copy, which is not in the list
    // yet.
    if (!chart.ShowsDrawing(selection_->subChart, item) || std::ranges::count(chart.GetDrawings(), item) == 0)
        return {};
    // The tool is not checked for null, as PickDrawing selects no drawing without one.
    return GetToolOf(item)->Place(chart, drag_ ? drag_->item : item, selection_->subChart);
}

void CModifyTool::Select(std::optional<Selection> selection)
{
    // After the swap the parameter holds the old selection, so both charts are repainted: one
    // loses its marks, the other gets them.
    std::swap(selection_, selection);
    for (const auto& each : {selection, selection_}) {
        if (each && each->chart) each->chart->Invalidate();
    }
}

void CModifyTool::OnLeave()
{
    Abandon();
    Select({});
}

// The latest drawing lies on top.
std::optional<Handle> CModifyTool::PickDrawing(CToolPaneBase& chart, CPoint at)
{
    const int hit = chart.HitSubChart(at);
    for (const ToolDataItem& item : chart.GetDrawings() | std::views::reverse) {
        const CDrawingTool* const tool = GetToolOf(item);
        if (!tool || hit == kNoSubChart || !chart.ShowsDrawing(hit, item)) continue;
        const auto placed = tool->Place(chart, item, GetHome(chart, item, hit));
        // Handles go before the body of the same drawing, but a drawing on top goes before the
        // handles of those below it. A hit on the figure alone gives a handle without anchors,
        // which moves the whole.
        auto handle = placed ? HitTestHandles(*placed, at) : std::nullopt;
        if (!handle && placed && tool->MakeFigure(*placed).Contains(at)) handle = Handle{at};
        if (!handle) continue;
        Select(Selection{&chart, GetDrawingsSymbol(chart), item, placed->subChart});
        return handle;
    }
    // A press on empty ground ends the selection.
    Select({});
    return {};
}

ToolAnswer CModifyTool::OnChartMouse(CToolPaneBase& chart, Mouse what, Keys, CPoint at)
{
    if (drag_) {
        // Any event but a move ends the drag, and so does the loss of the drawing, for instance
        // when it is removed meanwhile.
        if (what != Mouse::Move || !PlaceSelected(chart)) return Drop(chart);
        DragTo(chart, at);
        return ToolAnswer::Taken;
    }
    if (what != Mouse::Press && what != Mouse::DoubleClick && what != Mouse::RightRelease) return ToolAnswer::NotTaken;
    // The right button selects too, so that the menu has a drawing to act on.
    const auto handle = PickDrawing(chart, at);
    if (!handle) return ToolAnswer::NotTaken;

    if (what == Mouse::RightRelease) {
        // Kinds without a line colour of their own get no menu, though the click is still taken.
        const bool hasPen = GetKindLineColor(chart, selection_->item.kind) != -1;
        if (hasPen) CMenu(menu::Drawing).TrackPopupMenu(chart.ClientToScreen(at), chart);
    } else if (what == Mouse::DoubleClick && selection_->item.kind == kCommentTool) {
        // A copy, since ChangeSelected writes to selection_ while it still reads the old item.
        // When the editor returns nothing, nothing is stored.
        const Selection selected = *selection_;
        auto& comments = dynamic_cast<CCommentTool&>(*GetToolMgr().GetTool(kCommentTool));
        if (const auto edited = comments.EditComment(chart, selected.item)) ChangeSelected(chart, selected, edited);
    } else {
        // The place of the press is kept, for the body moves by the way from there to the mouse.
        drag_ = Drag{*handle, at, selection_->item};
        return ToolAnswer::BeginsDrag;
    }
    return ToolAnswer::Taken;
}

// A place where the drawing would be nothing is passed over.
void CModifyTool::DragTo(const CToolPaneBase& chart, CPoint at)
{
    const auto& [handle, from, dragged] = *drag_;
    const int subChart = selection_->subChart;
    const int count = GetToolTraits(dragged.kind).anchors;
    // Every move starts from the stored drawing again, not from the last copy, so rounding does
    // not add up over a long drag.
    const auto start = GetToolOf(dragged)->Place(chart, selection_->item, subChart);
    if (!start) return;
    ToolDataItem item = start->item;
    if (handle.IsBody()) {
        const CRect room = chart.GetSubChartInfo(subChart)->plot;
        // A drawing that crosses all sub-charts moves sideways only: its height is kept at that of
        // the press.
        const CPoint to{at.x, item.allSubCharts ? from.y : at.y};
        chart.MoveAnchors(subChart, std::span(item.anchors).first(count), Confine(from, room), Confine(to, room));
    } else if (const auto to = PositionAnchor(chart, at, subChart)) {
        const ChartToolRef anchor = StoreAnchor(chart, to->point);
        // Time and price are set apart, as a corner may take them from different anchors. Handle
        // (1, 0) changes the time of anchor 1 and the price of anchor 0. The assignment of the
        // time carries the old price along.
        if (handle.timeOf != Handle::kNeither) {
            ChartToolRef& moved = item.anchors[handle.timeOf];
            moved = {anchor.date, anchor.time, moved.price, anchor.bar, anchor.opening};
        }
        if (handle.priceOf != Handle::kNeither) item.anchors[handle.priceOf].price = anchor.price;
    }
    const CDrawingTool& tool = *GetToolOf(item);
    const auto placed = tool.Place(chart, item, subChart);
    // When the test fails, drag_ keeps the last copy that could be drawn, and that is what a
    // release would store. Kinds with one anchor are spared the comparison of two points.
    if (placed && (count == 1 || placed->at[0] != placed->at[1]) && !tool.MakeFigure(*placed).IsEmpty())
        drag_->item = std::move(item);
}

ToolAnswer CModifyTool::Drop(CToolPaneBase& chart)
{
    // Asked before drag_ is emptied, so it is the dragged copy that has to have a place. If it has
    // none, the drag ends without a change.
    const bool isStillThere = PlaceSelected(chart).has_value();
    ToolDataItem item = std::exchange(drag_, std::nullopt)->item;
    if (isStillThere) ChangeSelected(chart, Selection(*selection_), std::move(item));
    return ToolAnswer::EndsDrag;
}

void CModifyTool::ChangeSelected(CToolPaneBase& chart, const Selection& selected, std::optional<ToolDataItem> to)
{
    StoreDrawing(chart, {selected.symbol, selected.item, to});
    // The selection must follow the new item, because PlaceSelected finds the drawing by its
    // value. After a deletion there is nothing left to select.
    if (to && selection_) selection_->item = *to;
    else Select({});
}

ToolAnswer CModifyTool::OnChartKey(CToolPaneBase& chart, const Key& key)
{
    // Any other key during a drag drops the drawing where it is. Delete removes the stored
    // drawing, so the dragged copy is lost with it.
    if (key.code != VK_DELETE || !PlaceSelected(chart)) return drag_ ? Drop(chart) : ToolAnswer::NotTaken;
    Abandon();
    // The copy outlives the clearing of selection_ inside the call.
    ChangeSelected(chart, Selection(*selection_), std::nullopt);
    return ToolAnswer::EndsDrag;
}

void CModifyTool::RestyleSelected(CToolPaneBase& chart, StyleEditor edit)
{
    if (!PlaceSelected(chart)) return;
    // The editor gets the stored item and returns a changed one, or nothing to leave it as it is.
    const Selection selected = *selection_;
    if (const auto edited = edit(chart, selected.item)) ChangeSelected(chart, selected, edited);
}

bool CModifyTool::SetToolCursor(CWnd& window)
{
    const CToolPaneBase& chart = AsChart(window);
    const auto placed = PlaceSelected(chart);
    // During a drag the cursor keeps to the handle that was taken, even when the mouse has run
    // ahead of it. Otherwise only a handle under the mouse sets a cursor, not the figure's lines.
    const auto handle = !placed ? std::nullopt : drag_ ? drag_->handle : HitTestHandles(*placed, GetMouse(chart));
    if (handle) SetHandleCursor(*placed, *handle);
    return handle.has_value();
}

// The marks stay with the stored drawing, while its likeness follows the mouse.
void CModifyTool::DrawItem(CWnd& window, CDC& dc, const ToolDataItem*, int subChart)
{
    const CToolPaneBase& chart = AsChart(window);
    if (!PlaceSelected(chart) || selection_->subChart != subChart || dc.IsPrinting()) return;
    // PlaceSelected would give the dragged copy here, so the stored item is placed separately.
    const auto placed = GetToolOf(selection_->item)->Place(chart, selection_->item, subChart);
    if (!placed) return;
    const auto draw = [&](const Figure& figure, color::Slot slot) {
        figure.Draw(dc, {PS_SOLID, 1, GetColor(chart, slot)}, {}, dc.GetCurrentFont());
    };
    if (placed->item.kind == kCommentTool)
        draw({placed->room, {MakeBox(placed->at[0], placed->at[1])}}, color::CommentFrame);
    draw(MakeMarks(*placed), color::Text);
}

CBaseTool::Feedback CModifyTool::GetFeedback(const CToolPaneBase& chart) const
{
    // Until the copy differs from the stored drawing there is nothing to show, so a mere click
    // draws no second likeness.
    const auto placed = drag_ && drag_->item != selection_->item ? PlaceSelected(chart) : std::nullopt;
    if (!placed) return {};
    Feedback feedback{{GetToolOf(placed->item)->MakeTrackingFigure(*placed), MakeMarks(*placed)}};
    const bool isAlone = GetToolTraits(placed->item.kind).anchors == 1;
    // With a single anchor the hair stands on the bar of the dragged copy, even when the body is
    // held. With more, it marks the point under the mouse and is left out while the whole drawing
    // moves.
    if (isAlone) {
        if (const auto bar = chart.FindAnchorBar(placed->subChart, placed->item.anchors[0]))
            feedback.cursor = {placed->subChart, *bar};
    } else if (!drag_->handle.IsBody()) {
        feedback.cursor = PositionAnchor(chart, GetMouse(chart), placed->subChart);
        feedback.hairColor = color::CrossHair;
    }
    return feedback;
}
