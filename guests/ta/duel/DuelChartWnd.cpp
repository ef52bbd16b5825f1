/*
 * Draws the closes of a second symbol under the bars of the pane's own, with a title, a left
 * scale, tips and inspector rows for it. Reload and OnDataNotify keep its data in compared_; line_
 * matches its bars to the own ones and gives it a scale, and painting, tips and the inspector work
 * from that match. LayoutBeside has to come before painting and clicks, for it sets the rectangles
 * that these read. When no second symbol is loaded, HasCompared is false and the left scale
 * repeats the right one.
 */
#include "ta/duel/DuelChartWnd.h"

#include "chart/Sketch.h"
#include "draw/ColorSet.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Kchart.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Kchart.h"
#include "symbols/SymbolTexts.h"
#include "ta/analysis/TAFigures.h"
#include "ta/charts/ChartNotices.h"
#include "ta/pane/KChartPaneWnd.h"

namespace
{
const RuntimeClass<CDuelChartWnd> record;

constexpr color::Slot kComparedColor = color::FirstIndicatorLine;
constexpr color::Slot kOwnColor = color::FirstIndicatorLine + 1;
constexpr int kButton = 16;
constexpr int kGap = 3;
} // namespace

CDuelChartWnd::CDuelChartWnd()
{
    // Posted, for the choice opens a dialog.
    On(cmd::ChooseComparedSymbol,
       [this] { PostMessage(GetHostPane().GetSafeHwnd(), WM_COMMAND(cmd::ChooseComparedSymbol)); });
    On(WM_COLORSCHANGED, &CDuelChartWnd::OnColorsChanged);
}

bool CDuelChartWnd::OnCreate()
{
    if (!CTAChartWnd::OnCreate() || !switch_.Create(*this, cmd::ChooseComparedSymbol.value)) return false;
    switch_.SetBitmap(bitmap::SwitchSymbol, 0);
    CString tip = text::ChartOtherSymbol;
    switch_.SetToolTip(tip.substr(0, tip.find('.')));
    return true;
}

// --- What changes

void CDuelChartWnd::Reload()
{
    const CString symbol = GetHostModeData().GetCompareSymbol();
    const bool isOther = CompareNoCase(symbol, GetHostModeData().GetSymbolID()) != 0;
    // An empty symbol is loaded, and HasCompared turns false, when the compared one is the pane's
    // own in whatever letter case, or the pane shows an EOD intraday chart. The load comes before
    // the base's Reload, since GetOptions gives the base a ratio that reads compared_.
    compared_.LoadHistory(isOther && !GetHostPane().IsEODIntraday() ? symbol : CString(),
                          GetHostPane().GetEffectivePeriod());
    CTAChartWnd::Reload();
}

void CDuelChartWnd::OnColorsChanged() { switch_.ColorSetChange(GetColors().GetKind()); }

void CDuelChartWnd::OnHidden()
{
    compared_.Clear();
    CTAChartWnd::OnHidden();
}

void CDuelChartWnd::OnDataNotify(const RvNotify& notify)
{
    // The second symbol takes the notice before the base does, so that a ratio asked for meanwhile
    // already counts its new close.
    const bool hasChanged = compared_.OnRvDataNotify(notify) != CTAObj::Change::None;
    CTAChartWnd::OnDataNotify(notify);
    // A trade of the second symbol alone can widen the spread that leastRatio demands, so the plot
    // is refreshed for it too, and OnPlotChanged runs only if that changed something.
    if (hasChanged && plot_.Refresh(CTAObj::Change::Values) != CTAObj::Change::None) OnPlotChanged();
}

KChartPeriod CDuelChartWnd::GetIndicators() const
{
    // Starts from a new KChartPeriod instead of the customer's settings, and empties the switches
    // of the main chart, so that none of its indicators is drawn across the two lines.
    KChartPeriod period;
    period.main.isOn = {};
    return period;
}

TAPlotOptions CDuelChartWnd::GetOptions() const
{
    TAPlotOptions options = CTAChartWnd::GetOptions();
    options.charts = {kMainChart};
    options.selected.reset();
    options.type = ChartType::Line;
    options.closeColor = options.scaleColor = kOwnColor;
    // The own scale must span at least the ratio of the wider mover, for line_ borrows that span.
    // If the own symbol goes from 10 to 11 and the other from 50 to 100, the own scale still has
    // to cover a factor of 2. The function holds this window's pointer, so the options may not
    // outlive it.
    options.leastRatio = [this](int first, int end) { return line_.GetRatio(first, end); };
    return options;
}

color::Slot CDuelChartWnd::GetNameColor() const { return kOwnColor; }

void CDuelChartWnd::OnShownBarChanged()
{
    CTAChartWnd::OnShownBarChanged();
    InvalidateRect(comparedTitle_.GetRect());
}

// --- Where things lie

void CDuelChartWnd::LayoutBeside(CRect& room)
{
    const CString symbol = GetHostModeData().GetCompareSymbol();
    // Hidden first, so that the name's rectangle, which hovering and clicks test, is empty when no
    // title is laid out below.
    comparedTitle_.Hide();
    const bool hasTitle =
        GetHostModeData().showTitle && !symbol.empty() && CompareNoCase(symbol, GetHostModeData().GetSymbolID()) != 0;
    if (hasTitle) {
        CRect line = room;
        line.left += kButton + kGap;
        comparedTitle_.Layout(line, GetFonts(), HasCompared() ? GetSymbolText(symbol) : DescribeMissingSymbol(symbol));
        // Layout has moved line.top below the title, so this centres the button in the title's
        // height: from 0 to 20, a button of 16 starts at 2.
        const int top = (room.top + line.top - kButton) / 2;
        switch_.MoveWindow({room.left + kGap, top, room.left + kGap + kButton, top + kButton});
        switch_.ColorSetChange(GetColors().GetKind());
        room.top = line.top;
    }
    switch_.ShowWindow(hasTitle);

    leftScale_ = {};
    const int width = GetFonts().GetFont(FontKind::Digits, -1).GetTextExtent("99999.99").cx + 2 * kGap;
    // The scale is left out if it would take more than a quarter of the room: at a width of 60 the
    // room needs 240. leftScale_ then stays empty, which DrawLeftScale tests.
    if (!GetHostModeData().titleExtra || room.Width() < 4 * width) return;
    leftScale_ = {room.left, room.top, room.left + width, room.bottom};
    room.left = leftScale_.right;
}

CPoint CDuelChartWnd::GetPlace(const CTAPlot::Area& area, int bar, double price) const
{
    return {plot_.SlotToX(bar), area.ToY(price)};
}

// --- Painting

void CDuelChartWnd::DrawUnderBars(CDC& dc, const CTAPlot::Area& own)
{
    const CTAPlot::Area area = line_.GetArea(plot_);
    if (!HasCompared() || area.scale.IsEmpty()) return;
    const CDCClipSelector clip(dc, area.body);
    CTAFigures(dc, GetColors(), plot_, area)
        .DrawCurve(kComparedColor, std::max(GetHostModeData().lineWidth, 1), plot_.GetEnd(), [this](int bar) {
            return line_.GetClose(bar);
        });
    if (GetHostModeData().showHighLowPrice) DrawHighLow(dc, area, own);
}

// Where they would cover those of the pane's symbol, they are left out.
void CDuelChartWnd::DrawHighLow(CDC& dc, const CTAPlot::Area& area, const CTAPlot::Area& own) const
{
    std::optional<int> highest, lowest;
    for (int bar = plot_.GetFirst(); bar < plot_.GetEnd(); ++bar) {
        const double close = line_.GetClose(bar);
        if (close == kNoReal) continue;
        // The line runs through closes, so closes are compared, not highs and lows. The tests are
        // strict: of 50, 52 and 52 the first 52 gets the label.
        if (!highest || close > line_.GetClose(*highest)) highest = bar;
        if (!lowest || close < line_.GetClose(*lowest)) lowest = bar;
    }
    if (!highest) return;
    const CDCFontSelector font(dc, plot_.GetFont().GetFont());
    const CBkMode mode(dc, TRANSPARENT);
    const auto taken = CTAFigures(dc, GetColors(), plot_, own).GetHighLowLabels();
    const CTAFigures figures(dc, GetColors(), plot_, area);
    for (const auto& [bar, side] :
         {std::pair(*highest, CTAFigures::Side::Above), std::pair(*lowest, CTAFigures::Side::Below)}) {
        const double close = line_.GetClose(bar);
        const CTAFigures::Label label =
            figures.PlaceLabel(bar, close, compared_.FormatPrice(close), side, kComparedColor);
        // Each label is judged alone: the low one is still drawn where only the high one is
        // covered.
        if (std::ranges::none_of(
                taken, [&](const CTAFigures::Label& other) { return !Intersect(other.place, label.place).IsEmpty(); }))
            figures.DrawLabel(label);
    }
}

void CDuelChartWnd::DrawBeside(CDC& dc)
{
    DrawLeftScale(dc);
    const std::optional<int> bar = GetShownBar() >= 0 ? line_.FindBar(GetShownBar()) : std::nullopt;
    comparedTitle_.Draw(*this, dc, GetColors(), GetColors().GetColor(kComparedColor), compared_, bar.value_or(-1));
    if (!HasCompared()) return;

    const CTAPlot::Area area = line_.GetArea(plot_);
    DrawLinesNotice(dc, area.body, GetFonts().GetFont(FontKind::Text), GetColors(), std::span(&compared_, 1));
    // Cleared before the tests below, or marks from an earlier frequency would go on answering
    // ShowTipAt.
    comparedRights_.Clear();
    if (area.scale.IsEmpty() || !GetHostModeData().GetShowDRForFreq(compared_.GetFrequency())) return;
    comparedRights_.DrawDuelMarks(dc, GetColors(), plot_, compared_.GetKey(), [&](int at) -> std::optional<int> {
        const double close = line_.GetClose(at);
        return close == kNoReal ? std::nullopt : std::optional(area.ToY(close));
    });
}

// On the same lines as the right one, with what they mean for the other symbol if there is one.
void CDuelChartWnd::DrawLeftScale(CDC& dc) const
{
    const CTAPlot::Area* const own = plot_.FindArea(kMainChart);
    if (!own || leftScale_.IsEmpty() || !dc.RectVisible(leftScale_)) return;
    const CTAPlot::Area area = HasCompared() ? line_.GetArea(plot_) : *own;
    if (area.scale.IsEmpty()) return;
    const CDCFontSelector font(dc, plot_.GetFont().GetFont());
    const CBkMode mode(dc, TRANSPARENT);
    dc.SetTextColor(GetColors().GetColor(HasCompared() ? kComparedColor : kOwnColor));
    const int height = plot_.GetFont().GetHeight();
    // The levels are those of the own scale, so both scales have their figures at the same
    // heights; FormatRow reads the other price off the same y.
    for (const CTAPlot::AxisLabel& level : plot_.GetScaleLevels(*own)) {
        // Centred on its level but kept within the frame: a level at 3 with a height of 12 and the
        // frame's top at 0 would start at -3 and is put at 0.
        const int top = std::clamp(level.y - height / 2, own->frame.top, own->frame.bottom - height);
        dc.DrawText(HasCompared() ? area.FormatRow(level.y) : level.text,
                    {leftScale_.left, top, leftScale_.right - kGap, top + height},
                    DT_RIGHT | DT_SINGLELINE | DT_NOPREFIX);
    }
}

// --- Input. The name of the other symbol leads to it.

void CDuelChartWnd::SetComparedHovered(bool isHovered)
{
    if (comparedTitle_.SetHovered(isHovered)) InvalidateRect(comparedTitle_.GetRect());
}

void CDuelChartWnd::OnMouseMove(Keys keys, CPoint at)
{
    SetComparedHovered(HasCompared() && !IsToolDragging() && GetCompareTitleRect().Contains(at));
    CTAChartWnd::OnMouseMove(keys, at);
}

void CDuelChartWnd::OnLButtonDown(Keys keys, CPoint at)
{
    if (!GetCompareTitleRect().Contains(at) || IsToolDragging()) return CTAChartWnd::OnLButtonDown(keys, at);
    GetHostPane().ActivateFrame();
    GetHostPane().LinkSymbol({.symbol = compared_.GetKey().GetID()});
}

void CDuelChartWnd::OnLButtonDblClk(Keys keys, CPoint at)
{
    CMainFrame* const main = GetOwnerFrame(*this);
    if (!HasCompared() || !GetCompareTitleRect().Contains(at)) return CTAChartWnd::OnLButtonDblClk(keys, at);
    if (main && GetHostPane().HasSeveralPanes())
        main->GetLinks().OpenTypedLink(linktype::MyTrendPage, compared_.GetKey().GetID());
}

// A line tells whose it is.
std::optional<ToolTip> CDuelChartWnd::OnToolHitTest(CPoint at)
{
    constexpr int kReach = 2;
    if (const std::optional<ToolTip> tip = CTAChartWnd::OnToolHitTest(at)) return tip;
    if (const std::optional<ToolTip> tip = comparedRights_.ShowTipAt(at)) return tip;
    if (const auto& badge = comparedTitle_.GetBadgeTip(); badge && badge->rect.Contains(at)) return badge;

    const CTAPlot::Area* const own = plot_.FindArea(kMainChart);
    if (!own || !own->body.Contains(at) || plot_.GetFirst() >= plot_.GetEnd()) return {};
    const CRect around{at.x - kReach, at.y - kReach, at.x + kReach, at.y + kReach};
    const int nearest = plot_.XToSlot(at.x);
    const auto runsThrough = [&](const CTAPlot::Area& area, auto getClose) {
        // Tries the two segments that meet at the nearest slot: at slot 7 those from 6 to 7 and
        // from 7 to 8. Both ends stay within the bars in view, so no bar outside it is read.
        for (int bar = std::max(nearest - 1, plot_.GetFirst()); bar <= nearest && bar + 1 < plot_.GetEnd(); ++bar) {
            const double from = getClose(bar), to = getClose(bar + 1);
            if (from != kNoReal && to != kNoReal &&
                SegmentHitsRect(GetPlace(area, bar, from), GetPlace(area, bar + 1, to), around))
                return true;
        }
        return false;
    };
    const auto getOwn = [this](int bar) { return analysis_.GetUnits().ToPrice(analysis_.GetBars()[bar].GetClose()); };
    if (runsThrough(*own, getOwn)) return ToolTip{around, analysis_.GetKey().GetName()};
    const CTAPlot::Area area = HasCompared() ? line_.GetArea(plot_) : CTAPlot::Area();
    if (!area.scale.IsEmpty() && runsThrough(area, [this](int bar) { return line_.GetClose(bar); }))
        return ToolTip{around, compared_.GetKey().GetName()};
    return {};
}

// The other symbol's rows follow, without its date.
std::vector<InspectRow> CDuelChartWnd::GetToolExtent(int subChart, const ChartPoint& point) const
{
    std::vector<InspectRow> rows = CTAChartWnd::GetToolExtent(subChart, point);
    const int bar = plot_.GetFirst() + point.bar;
    // FindBar reads the own bar without checking its index, so a point beside the bars is turned
    // away here.
    const std::optional<int> other = bar >= 0 && bar < analysis_.GetBarCount() ? line_.FindBar(bar) : std::nullopt;
    if (!other) return rows;
    std::vector<InspectRow> others = comparedPlot_.GetToolExtent(*other, GetColors());
    // Skips the date, and the time when the bars have one, as the own rows already show them;
    // there must be at least that many rows.
    std::move(others.begin() + (compared_.HasTimes() ? 2 : 1), others.end(), std::back_inserter(rows));
    return rows;
}
