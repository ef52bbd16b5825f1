/*
 * Runs the making of a drawing from the first press to its storage, and paints and hit-tests
 * stored ones. Begin fills work_, Follow moves its open anchors, and SetAnchor fixes them one by
 * one until it empties work_ and calls Complete. Follow, SetAnchor and HasLostItsChart need a
 * filled work_. Stored and unfinished drawings alike go through Place, which turns anchors into
 * pixels, and then to the tool's own geometry.
 */
#include "chart/tools/DrawingTool.h"

#include "chart/tools/Handles.h"
#include "draw/Fonts.h"
#include "model/PaneDescriptor.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"

#include <cmath>

CFont Placement::GetLabelFont() const
{
    CModeFontSet fonts;
    chart.InitToolFont(fonts);
    return fonts.GetFont(FontKind::Digits).GetFont();
}

CString GetDrawingsSymbol(const CToolPaneBase& chart)
{
    const CPaneDescriptor* const tab = chart.GetPaneDescriptor();
    return tab ? tab->toolData.GetSymbol() : CString();
}

// The change must have a from or a to, since one of them is dereferenced for the search.
void StoreDrawing(CToolPaneBase& chart, const DrawingChange& change)
{
    CPaneDescriptor* const tab = chart.GetPaneDescriptor();
    if (!tab) return;
    const CString shown = tab->toolData.GetSymbol();
    // The tool data is switched to the symbol of the change and back again at the end. A return in
    // between would leave it on the wrong symbol.
    if (shown != change.symbol) tab->toolData.SetSymbol(change.symbol);

    std::vector<ToolDataItem> items = tab->toolData.GetItems();
    // By its text, for one that was read anew has lost the last decimals of its prices.
    const CString sought = EncodeToolDataItem(change.from ? *change.from : *change.to);
    const auto place = std::ranges::find(items, sought, EncodeToolDataItem);
    // An added drawing is sought by its own text, so an identical one is overwritten and not
    // doubled. A replacement whose former drawing is gone is appended; a removal then changes
    // nothing.
    if (place == items.end()) {
        if (change.to) items.push_back(*change.to);
    } else if (change.to) {
        *place = *change.to;
    } else {
        items.erase(place);
    }
    chart.SetDrawings(std::move(items));
    if (shown != change.symbol) tab->toolData.SetSymbol(shown);
}

// --- Stored drawings

std::optional<CPoint> CDrawingTool::ItemAnchorToScreen(const CToolPaneBase& chart, int subChart,
                                                       const ChartToolRef& anchor) const
{
    // An anchor without a bar on this chart is extrapolated. Tools override this to be stricter or
    // more lenient.
    const auto bar = chart.FindAnchorBar(subChart, anchor);
    return bar ? chart.ChartPointToPoint(subChart, *bar) : chart.ExtrapolateAnchor(subChart, anchor);
}

std::optional<Placement> CDrawingTool::Place(const CToolPaneBase& chart, const ToolDataItem& item, int subChart) const
{
    const auto info = chart.GetSubChartInfo(subChart);
    if (!info) return {};
    Placement placed{chart, item, subChart, CrossesSubCharts() ? chart.GetChartRect() : info->plot, {}};
    // Places only the anchors this kind uses; the other points stay zero. One anchor without a
    // place drops the whole drawing.
    for (int index = 0; index < GetToolTraits(GetKind()).anchors; ++index) {
        ChartToolRef& anchor = placed.item.anchors[index];
        const auto at = std::isfinite(anchor.price) ? ItemAnchorToScreen(chart, subChart, anchor) : std::nullopt;
        if (!at) return {};
        const auto bar = chart.FindAnchorBar(subChart, anchor);
        // The anchor takes over the price of the bar it was found on, and AdjustAnchor runs only
        // if that differs. This changes the copy in placed, never the item passed in.
        if (bar && std::exchange(anchor.price, bar->price) != bar->price) chart.AdjustAnchor(*bar, anchor);
        placed.at[index] = ToPixel(ToReal(*at));
    }
    return placed;
}

void CDrawingTool::DrawItem(CWnd& chart, CDC& dc, const ToolDataItem* item, int subChart)
{
    if (const auto placed = item ? Place(AsChart(chart), *item, subChart) : std::nullopt) DrawFigure(dc, *placed);
}

void CDrawingTool::DrawFigure(CDC& dc, const Placement& placed) const
{
    constexpr int kWidestPen = 5;
    const ToolDataItem& item = placed.item;
    const Figure figure = MakeFigure(placed);
    int line = GetLineColor(placed.chart, item);
    // An outline in the colour of the ground would hide its shape.
    const bool isHidden = !figure.area.empty() && line == int(GetColor(placed.chart, color::PageGround).value);
    if (isHidden) line = GetKindLineColor(placed.chart, item.kind);
    // Stored pen values may be out of range: style -1 becomes solid, and width 9 becomes 5.
    const CPen pen{std::clamp(item.penStyle, PS_SOLID, PS_DASHDOTDOT) | PS_GEOMETRIC | PS_ENDCAP_SQUARE,
                   std::clamp(item.penWidth, 1, kWidestPen),
                   {std::uint32_t(line)}};
    const COLORREF fill{std::uint32_t(GetFillColor(placed.chart, item))};
    const CColorBk behindLabels(dc, GetColor(placed.chart, color::Ground));
    figure.Draw(dc, pen, fill, figure.labels.empty() ? dc.GetCurrentFont() : placed.GetLabelFont());
}

bool CDrawingTool::HitTestItem(CWnd& chart, CPoint at, const ToolDataItem& item, int subChart)
{
    const auto placed = Place(AsChart(chart), item, subChart);
    // Tests the same figure that is painted, so a drawing can be hit where it is seen.
    return placed && MakeFigure(*placed).Contains(at);
}

// --- A new drawing

bool CDrawingTool::HasLostItsChart(const CToolPaneBase& chart) const
{
    return work_->symbol != GetDrawingsSymbol(chart) || !chart.ShowsDrawing(work_->subChart, work_->item);
}

ToolAnswer CDrawingTool::OnChartMouse(CToolPaneBase& chart, Mouse what, Keys, CPoint at)
{
    const bool isPress = what == Mouse::Press || what == Mouse::DoubleClick;
    if (!work_) return isPress ? Begin(chart, at) : ToolAnswer::NotTaken;
    if (HasLostItsChart(chart)) {
        Abandon();
        return ToolAnswer::EndsDrag;
    }
    // While the third anchor is awaited with the button up, he may have gone on to something else.
    if (isPress && !chart.GetClientRect().Contains(at)) {
        Abandon();
        return ToolAnswer::EndsDrag;
    }
    constexpr int kThird = 2;
    // A release fixes the second anchor after a drag, or the only one. With three anchors the
    // button is then up, and only another press fixes the last; a release in that state merely
    // follows.
    if (isPress || (what == Mouse::Release && work_->moving != kThird)) return SetAnchor(chart, at);
    Follow(chart, at);
    return ToolAnswer::Taken;
}

ToolAnswer CDrawingTool::OnChartKey(CToolPaneBase& chart, const Key& key)
{
    const CPoint mouse = GetMouse(chart);
    if (IsConfirmKey(key)) {
        const bool isNew = !work_;
        const ToolAnswer answer = OnChartMouse(chart, Mouse::Press, key.held, mouse);
        // A key has no release, so a tool with one anchor is begun and finished by the same
        // stroke. Others need a further stroke for each later anchor.
        return isNew && work_ && GetToolTraits(GetKind()).anchors == 1 ? SetAnchor(chart, mouse) : answer;
    }
    const auto from = PositionAnchor(chart, mouse, GetSubChart(chart));
    if (!from || !MoveByKey(chart, *from, key)) return ToolAnswer::NotTaken;
    if (!work_) return ToolAnswer::Taken;

    // Until the drawing has a length, its first anchor can still be put right.
    auto& anchors = work_->item.anchors;
    // Must be read before Follow, which moves the second anchor and makes the two differ. Left and
    // right are excepted because they give the drawing its length.
    const bool movesFirst = anchors[0] == anchors[1] && key.code != VK_LEFT && key.code != VK_RIGHT;
    Follow(chart, GetMouse(chart));
    if (movesFirst && work_->moving == 1) anchors[0] = anchors[1];
    return ToolAnswer::Taken;
}

ToolAnswer CDrawingTool::Begin(const CToolPaneBase& chart, CPoint at)
{
    const auto first = PositionAnchor(chart, at);
    const CString symbol = GetDrawingsSymbol(chart);
    // Without a symbol there is nothing to store the drawing under, so none is begun.
    if (!first || !WorksIn(first->subChart) || symbol.empty()) return ToolAnswer::NotTaken;
    ToolDataItem item{.kind = GetKind(),
                      .subChart = chart.TrimSubChartName(chart.GetSubChartName(first->subChart)),
                      .frequency = chart.GetSubChartInfo(first->subChart)->frequency,
                      .allSubCharts = CrossesSubCharts()};
    const int count = GetToolTraits(GetKind()).anchors;
    // All anchors start at the pressed point, so that Place finds each of them filled from the
    // outset. With several, the second is the first to move.
    std::fill_n(item.anchors.begin(), count, StoreAnchor(chart, first->point));
    work_ = Work{std::move(item), symbol, first->subChart, count == 1 ? 0 : 1};
    return ToolAnswer::BeginsDrag;
}

void CDrawingTool::Follow(const CToolPaneBase& chart, CPoint at)
{
    const auto to = PositionAnchor(chart, at, work_->subChart);
    // Later anchors move along, so the third lies on the second until that is fixed. If the mouse
    // has no position here, all stay where they were.
    for (int index = work_->moving; to && index < GetToolTraits(GetKind()).anchors; ++index)
        work_->item.anchors[index] = StoreAnchor(chart, to->point);
}

ToolAnswer CDrawingTool::SetAnchor(CToolPaneBase& chart, CPoint at)
{
    Follow(chart, at);
    const int count = GetToolTraits(GetKind()).anchors;
    const auto placed = Place(chart, work_->item, work_->subChart);
    const bool hasLength = placed && (count == 1 || placed->at[0] != placed->at[1]);
    // The count goes up only if the drawing has length. With three anchors, moving goes from 1 to
    // 2 and the work continues, then from 2 to 3 and it ends. A click without a drag ends at once
    // and keeps nothing.
    if (hasLength && ++work_->moving < count) return ToolAnswer::Taken;

    const bool keeps = hasLength && IsWorthKeeping(*placed);
    // Emptied before the feedback is refreshed and before Complete, which may open a modal dialog:
    // by then no drag may be pending.
    ToolDataItem item = std::exchange(work_, std::nullopt)->item;
    ShowFeedback(chart);
    chart.SetToolDragging(false);
    if (keeps) Complete(chart, std::move(item));
    return ToolAnswer::EndsDrag;
}

// What cannot be seen could never be erased.
bool CDrawingTool::IsWorthKeeping(const Placement& placed) const
{
    // Only drawings shown in this sub-chart count as twins, so one that is hidden here does not
    // block a new one.
    const auto isTwin = [&](const ToolDataItem& other) {
        return other.kind == GetKind() && placed.chart.ShowsDrawing(placed.subChart, other) &&
               IsDuplicate(placed, other);
    };
    return !MakeFigure(placed).IsEmpty() && std::ranges::none_of(placed.chart.GetDrawings(), isTwin);
}

void CDrawingTool::Complete(CToolPaneBase& chart, ToolDataItem item)
{
    StoreDrawing(chart, {.symbol = GetDrawingsSymbol(chart), .to = std::move(item)});
}

// A cross-hair would invert a level or upright line away, so a lone anchor has none.
CBaseTool::Feedback CDrawingTool::GetFeedback(const CToolPaneBase& chart) const
{
    // The tests run in this order because HasLostItsChart reads work_.
    if (!work_ || HasLostItsChart(chart)) return {};
    const auto placed = Place(chart, work_->item, work_->subChart);
    const auto moving = chart.FindAnchorBar(work_->subChart, work_->item.anchors[work_->moving]);
    if (!placed || !moving) return {};
    Feedback feedback{{MakeTrackingFigure(*placed)}, {{work_->subChart, *moving}}};
    if (GetToolTraits(GetKind()).anchors > 1) feedback.hairColor = color::CrossHair;
    return feedback;
}
