/*
 * Turns window messages into mouse and key calls for a derived tool, and draws that tool's
 * feedback over the chart by inversion. OnMouse and OnKey run the derived handler, after which
 * ShowFeedback swaps the old overlay for the new one. PositionAnchor and MoveByKey turn pixels and
 * keys into chart places and share keyed_, the place last set by a key. The member shown_ has to
 * match what is inverted on the screen, so Show and DrawTracking update it whenever they draw
 * there.
 */
#include "chart/tools/BaseTool.h"

#include "chart/tools/Handles.h"
#include "core/Missing.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "panes/OwnerColors.h"
#include "panes/ToolMgr.h"
#include "resources/pictures/Cursors.h"
#include "ui/DC.h"
#include "ui/Pointer.h"

#include <cmath>

namespace
{
// The signs that snap stand for these keys.
constexpr int kCloseSign = -1;
constexpr struct {
    const char* typed;
    int code;
} kSigns[] = {{"]", VK_PRIOR}, {"'", VK_NEXT}, {"[", kCloseSign}};

const auto* FindSign(const CString& typed)
{
    const auto* const found = std::ranges::find(kSigns, typed, [](const auto& each) { return each.typed; });
    return found != std::end(kSigns) ? found : nullptr;
}

// Letters count with Ctrl or during a drag alone.
std::optional<SubChartPoint> SnapToPrice(const CToolPaneBase& chart, SubChartPoint at, int key, bool takesLetters)
{
    const auto is = [&](int code, int letter) { return key == code || (takesLetters && key == letter); };
    const bool isHigh = is(VK_PRIOR, 'Q');
    const bool isLow = is(VK_NEXT, 'A');
    if (at.subChart != 0 || !(isHigh || isLow || is(kCloseSign, 'W'))) return {};
    // Where there are no highs and lows to aim at, the keys for high and low fall back to the
    // close.
    const bool hasRange = chart.GetPaneMask() != PaneMask::TickChart && !chart.ShowsClosesOnly();
    at.point.price = hasRange && isHigh ? at.point.high : hasRange && isLow ? at.point.low : at.point.close;
    return at;
}

std::optional<SubChartPoint> Nudge(CToolPaneBase& chart, const SubChartPoint& from, const Key& key)
{
    // Ctrl wins over Shift: Ctrl+Shift+Left gives -20 bars and 0 steps. A move that the chart
    // refuses yields the old place, so the result is never empty.
    const int step = key.held.control ? 20 : key.held.shift ? 3 : 1;
    const int bars = key.code == VK_LEFT ? -step : key.code == VK_RIGHT ? step : 0;
    const int steps = key.code == VK_UP ? -step : key.code == VK_DOWN ? step : 0;
    return chart.NudgeChartPoint(from, bars, steps).value_or(from);
}

// Who has kept the usual colour means that of whichever scheme he looks at, also where a page holds it as a number.
int ChooseColor(const CWnd& chart, std::optional<color::Slot> slot, int own)
{
    // A kind without this colour hands back own unchanged, which is how the two kind getters come
    // to answer -1.
    if (!slot) return own;
    bool isOfScheme = own == -1;
    for (int scheme = 0; scheme < kSchemeCount; ++scheme)
        isOfScheme |= own == int(GetSchemeColor(*slot, scheme).value);
    return isOfScheme ? int(CBaseTool::GetColor(chart, *slot).value) : own;
}
} // namespace

COLORREF CBaseTool::GetColor(const CWnd& chart, color::Slot slot) { return GetOwnerColorSet(chart).GetColor(slot); }

int CBaseTool::GetKindLineColor(const CWnd& chart, int kind)
{
    return ChooseColor(chart, GetToolTraits(kind).line, -1);
}
int CBaseTool::GetKindFillColor(const CWnd& chart, int kind)
{
    return ChooseColor(chart, GetToolTraits(kind).fill, -1);
}

int CBaseTool::GetLineColor(const CWnd& chart, const ToolDataItem& item)
{
    return ChooseColor(chart, GetToolTraits(item.kind).line, item.lineColor);
}

int CBaseTool::GetFillColor(const CWnd& chart, const ToolDataItem& item)
{
    return ChooseColor(chart, GetToolTraits(item.kind).fill, item.fillColor);
}

// --- Its chart

void CBaseTool::Activate(bool active)
{
    // The cast gives null for no pane as well as for a pane of another sort, and then there is
    // nothing to leave.
    auto* const chart = dynamic_cast<CToolPaneBase*>(GetToolMgr().GetPane());
    if (chart && !active) Leave(*chart);
}

void CBaseTool::BindPane(CWnd& chart, bool bound)
{
    if (!bound) Leave(AsChart(chart));
}

void CBaseTool::Leave(CToolPaneBase& chart)
{
    OnLeave();
    ClearStatus();
    keyed_.reset();
    // Empty feedback makes an empty overlay, so what is still inverted gets inverted back and the
    // shown value is withdrawn. GetFeedback is not asked, since the tool is done with this chart.
    Show(chart, {});
    if (chart.IsToolDragging()) chart.SetToolDragging(false);
}

void CBaseTool::CancelAction(CWnd& chart)
{
    // Comes before ShowFeedback, which asks the tool afresh and would otherwise still draw the
    // action just given up.
    Abandon();
    ClearStatus();
    keyed_.reset();
    ShowFeedback(AsChart(chart));
}

// --- Input

ToolAnswer CBaseTool::OnMouse(CWnd& window, const Msg& msg)
{
    static constexpr std::pair<MouseMessage, Mouse> kMessages[] = {
        {WM_MOUSEMOVE, Mouse::Move},
        {WM_LBUTTONDOWN, Mouse::Press},
        {WM_LBUTTONUP, Mouse::Release},
        {WM_LBUTTONDBLCLK, Mouse::DoubleClick},
        {WM_RBUTTONDOWN, Mouse::RightPress},
        {WM_RBUTTONUP, Mouse::RightRelease},
    };
    const auto* const known = std::ranges::find_if(kMessages, [&](const auto& each) { return msg.Get(each.first); });
    if (known == std::end(kMessages)) return ToolAnswer::NotTaken;
    const auto [keys, at] = *msg.Get(known->first);
    const Mouse what = known->second;
    if (what == Mouse::Move && IsEcho(at)) return ToolAnswer::Taken;

    const WndPtr<CToolPaneBase> chart(&AsChart(window));
    if (what != Mouse::Move) GetToolMgr().ActivatePane(*chart);
    // Compared before mouse_ is overwritten. A press on the unchanged pixel keeps keyed_, so a
    // click takes the exact place that the keys reached.
    if (at != mouse_ || mouseOn_ != chart->GetSafeHwnd()) keyed_.reset();
    mouseOn_ = chart->GetSafeHwnd();
    mouse_ = at;
    if (what == Mouse::Move) ShowStatusValue(*chart, PositionAnchor(*chart, at));

    const ToolAnswer answer = OnChartMouse(*chart, what, keys, at);
    // The handler may have ended the chart or made another pane current; in both cases nothing is
    // drawn here.
    if (chart && GetToolMgr().GetPane() == chart.get()) ShowFeedback(*chart);
    return answer;
}

ToolAnswer CBaseTool::OnKey(CWnd& window, const Msg& msg)
{
    std::optional<Key> key;
    if (const auto* const pressed = msg.Get(WM_KEYDOWN)) key = std::get<Key>(*pressed);
    if (const auto* const typed = msg.Get(WM_CHAR))
        if (const auto* const sign = FindSign(std::get<CString>(*typed))) key = Key{sign->code};
    if (!key) return ToolAnswer::NotTaken;

    const WndPtr<CToolPaneBase> chart(&AsChart(window));
    // Escape reaches the derived tool only when no drag is under way.
    if (key->code == VK_ESCAPE && chart->IsToolDragging()) {
        CancelAction(*chart);
        return ToolAnswer::EndsDrag;
    }
    const ToolAnswer answer = OnChartKey(*chart, *key);
    if (chart && GetToolMgr().GetPane() == chart.get()) ShowFeedback(*chart);
    return answer;
}

bool CBaseTool::WantsText(const CString& typed) const { return FindSign(typed) != nullptr; }

bool CBaseTool::SetToolCursor(CWnd& window)
{
    const CToolPaneBase& chart = AsChart(window);
    // A drag keeps the tool's cursor even when the mouse has left the sub-charts.
    const bool isOnChart = chart.IsToolDragging() || chart.HitSubChart(GetMouse(chart)) != kNoSubChart;
    const std::optional<int> own = GetToolTraits(kind_).cursor;
    if (!isOnChart || !own) return false;
    const int scheme = GetOwnerColorSet(chart).GetKind();
    // Each scheme has its own run of cursors, and the kind's number counts from the start of it: 2
    // in scheme 1 is BlueTools.value + 2. The three runs must therefore keep the same order.
    const CursorId first = scheme == 0 ? cursor::BlackTools : scheme == 1 ? cursor::BlueTools : cursor::WhiteTools;
    SetCursor(CursorId{first.value + *own});
    return true;
}

// --- Places

CPoint CBaseTool::GetMouse(const CToolPaneBase& chart) const
{
    // The remembered place counts only for the chart it was taken on; for another one the real
    // pointer is asked.
    return mouseOn_ == chart.GetSafeHwnd() ? mouse_ : chart.ScreenToClient(GetCursorPos());
}

void CBaseTool::MoveMouse(const CToolPaneBase& chart, CPoint to)
{
    mouseOn_ = chart.GetSafeHwnd();
    mouse_ = to;
    // Noted before the pointer moves, so that OnMouse can recognise the move message this causes
    // and swallow it.
    echoes_.push_back(to);
    SetCursorPos(chart.ClientToScreen(to));
}

bool CBaseTool::IsEcho(CPoint at)
{
    const auto found = std::ranges::find(echoes_, at);
    const bool isEcho = found != echoes_.end();
    // Windows merges mouse moves, so an expected one may never arrive. With A, B and C waiting, a
    // move to B drops A and B and keeps C. A move to none of them is the customer's own and drops
    // all three.
    echoes_.erase(echoes_.begin(), isEcho ? found + 1 : found);
    return isEcho;
}

std::optional<SubChartPoint> CBaseTool::PositionAnchor(const CToolPaneBase& chart, CPoint at, int within) const
{
    const int subChart = within == kNoSubChart ? chart.HitSubChart(at) : within;
    // The place set by a key wins over the pixel, which would give back only a rounded price.
    if (keyed_ && keyed_->subChart == subChart) return keyed_;
    const auto info = subChart == kNoSubChart ? std::nullopt : chart.GetSubChartInfo(subChart);
    // Confining the point lets a drag that has left its sub-chart go on along the edge of the
    // plot.
    const auto point = info ? chart.PointToChartPoint(subChart, Confine(at, info->plot)) : std::nullopt;
    if (!point) return {};
    if (GetHeldKey() == 0) return {{subChart, *point}};
    return SnapToPrice(chart, {subChart, *point}, GetHeldKey(), chart.IsToolDragging() || GetHeldKeys().control);
}

std::optional<SubChartPoint> CBaseTool::MoveByKey(CToolPaneBase& chart, const SubChartPoint& from, const Key& key)
{
    // The four arrow codes lie side by side, from 37 for Left to 40 for Down.
    const bool isArrow = key.code >= VK_LEFT && key.code <= VK_DOWN;
    const auto to = isArrow ? Nudge(chart, from, key)
                            : SnapToPrice(chart, from, key.code, chart.IsToolDragging() || key.held.control);
    if (!to) return {};
    const auto at = chart.ChartPointToPoint(to->subChart, to->point);
    const auto info = chart.GetSubChartInfo(to->subChart);
    // A place outside the sub-chart leaves the mouse at the edge, while keyed_ still holds the
    // exact place.
    if (at && info) MoveMouse(chart, Confine(*at, info->chart));
    ShowStatusValue(chart, to);
    return keyed_ = to;
}

// With the decimals that a page keeps, so that a drawing comes back on the same pixels.
ChartToolRef CBaseTool::StoreAnchor(const CToolPaneBase& chart, const ChartPoint& point)
{
    // A missing price, with either sign, is stored as 0. Others keep six decimals: 1.23456789
    // becomes 1234567.89, rounds to 1234568 and is stored as 1.234568.
    const bool isMissing = std::abs(point.price) == std::abs(kNoReal);
    ChartToolRef anchor{
        .date = point.date, .time = point.time, .price = isMissing ? 0 : std::round(point.price * 1e6) / 1e6};
    chart.AdjustAnchor(point, anchor);
    return anchor;
}

void CBaseTool::ShowStatusValue(const CToolPaneBase& chart, const std::optional<SubChartPoint>& at) const
{
    auto* const frame = dynamic_cast<CFrameWnd*>(GetToolMgr().GetMainFrame());
    status_ = at ? chart.FormatChartPoint(at->subChart, at->point) : CString();
    if (frame) frame->SetMessageText(status_);
}

void CBaseTool::ClearStatus() const
{
    auto* const frame = dynamic_cast<CFrameWnd*>(GetToolMgr().GetMainFrame());
    const CWnd* const bar = frame ? frame->GetDlgItem(kStatusBarId) : nullptr;
    // Emptied whether or not the bar is cleared, so a second call does nothing. The bar's text is
    // compared with it to see whether it is still the tool's own.
    const CString written = std::exchange(status_, {});
    if (!written.empty() && bar && bar->GetWindowText() == written) frame->SetMessageText({});
}

// --- What follows the mouse

void CBaseTool::Overlay::Draw(CDC& dc) const
{
    for (const Figure& figure : figures)
        figure.Invert(dc);
    if (!cross) return;
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, crossColor});
    // On a ground of 0x202020 a hair of 0xFFFFFF has crossColor 0xDFDFDF: the first XOR gives
    // 0xFFFFFF, the second 0x202020 again. Paper gets the pen's colour as it is.
    const CROP2 mix(dc, dc.IsPrinting() ? R2_COPYPEN : R2_XORPEN);
    dc.Polyline({{cross->x, crossRoom.top}, {cross->x, crossRoom.bottom}});
    if (crossRoom.Contains(*cross)) dc.Polyline({{crossRoom.left, cross->y}, {crossRoom.right, cross->y}});
}

CBaseTool::Overlay CBaseTool::MakeOverlay(const CToolPaneBase& chart, const Feedback& feedback)
{
    Overlay overlay{feedback.figures};
    if (!feedback.cursor || !feedback.hairColor) return overlay;
    const auto at = chart.ChartPointToPoint(feedback.cursor->subChart, feedback.cursor->point);
    const CRect room = chart.GetChartRect();
    // Only the sides are checked here. A cross above or below the room keeps its vertical line,
    // and Draw leaves out the horizontal one.
    if (!at || at->x < room.left || at->x >= room.right) return overlay;
    overlay.cross = at;
    overlay.crossRoom = room;
    // Against the ground it is to have its own colour.
    overlay.crossColor = {GetColor(chart, *feedback.hairColor).value ^ GetColor(chart, color::Ground).value};
    return overlay;
}

void CBaseTool::ShowFeedback(CToolPaneBase& chart) { Show(chart, GetFeedback(chart)); }

void CBaseTool::Show(CToolPaneBase& chart, const Feedback& feedback)
{
    // What was recorded for another chart must not be inverted on this one, where it would add
    // lines instead of removing them.
    if (shownOn_.get() != &chart) shown_ = {};
    shownOn_ = &chart;
    if (!chart.GetSafeHwnd()) return;
    if (Overlay overlay = MakeOverlay(chart, feedback); overlay != shown_) {
        CClientDC dc(chart);
        // Draws the old overlay a second time, which removes it, and then the new one. An
        // unchanged overlay must be skipped, since drawing it again would erase it.
        std::exchange(shown_, std::move(overlay)).Draw(dc);
        shown_.Draw(dc);
    }
    ShowValue(chart, feedback.cursor);
}

void CBaseTool::ShowValue(CToolPaneBase& chart, const std::optional<SubChartPoint>& at)
{
    // The exchange stands first because it has to run each time. When the place goes away the
    // chart gets one last empty call, and after that none until there is a place again.
    if (std::exchange(showsValue_, at.has_value()) || at) chart.ShowToolValue(at);
}

// The chart may have moved under it. What is left of it outside this paint goes with the next one.
void CBaseTool::DrawTracking(CWnd& window, CDC& dc)
{
    CToolPaneBase& chart = AsChart(window);
    const Feedback feedback = GetFeedback(chart);
    Overlay overlay = MakeOverlay(chart, feedback);
    overlay.Draw(dc);
    // Printing must not touch the record of what is inverted on the screen.
    if (dc.IsPrinting()) return;
    if (shownOn_.get() != &chart) shown_ = {};
    // This does not repaint without end: shown_ takes the new overlay below, so the next paint
    // finds them equal unless the feedback has changed again.
    if (overlay != shown_) chart.Invalidate();
    shownOn_ = &chart;
    shown_ = std::move(overlay);
    ShowValue(chart, feedback.cursor);
}
