/*
 * Puts the bars and indicators held in analysis_ on screen: plot_ places them, and the title line
 * stands above. Reload fills analysis_ and ends in RecalcLayout, which shares out the client area
 * and finishes in OnPlotChanged, where the pane's scroll bar and inspector catch up. Scrolling
 * moves the plot and goes straight to OnPlotChanged, while zooming, selecting a chart and changed
 * indicators run the whole layout. Indicators, options and title bar come from virtual methods, so
 * a derived chart can replace them without touching this sequence.
 */
#include "ta/charts/TAChartWnd.h"

#include "resources/commands/Kchart.h"
#include "ta/charts/ChartNotices.h"
#include "ta/pane/KChartPaneWnd.h"

namespace
{
const RuntimeClass<CTAChartWnd> record;
}

CTAChartWnd::CTAChartWnd() = default;
CTAChartWnd::~CTAChartWnd() = default;

KChartPeriod CTAChartWnd::GetIndicators() const { return GetHostModeData().GetPeriod(); }

TAPlotOptions CTAChartWnd::GetOptions() const
{
    return TAPlotOptions::From(GetHostModeData(), analysis_.GetFrequency());
}

// --- What changes

void CTAChartWnd::Reload()
{
    const CString& symbol = GetHostModeData().GetSymbolID();
    const int frequency = GetHostPane().GetEffectivePeriod();
    // Has to be found out before the load below replaces key and frequency. Another symbol or
    // period ends the drawing tool and jumps to the newest bars; a reload of the same chart does
    // neither.
    const bool isOther = !analysis_.GetKey().IsMyID(symbol) || analysis_.GetFrequency() != frequency;
    if (isOther) StopTool();
    analysis_.RemoveAllIndicators();
    // The load gets no symbol while the pane is in its EOD intraday state, though the tools below
    // still get the real one. The line breaks are 0 here and at least 1 in the line break chart.
    analysis_.LoadHistory(GetHostPane().IsEODIntraday() ? CString() : symbol, frequency, GetLineBreaks());
    analysis_.CreateIndicators(GetIndicators());
    SetToolDataSymbol(symbol);
    if (isOther) {
        plot_.ShowNewest();
        SetAtLatest(true);
    }
    RecalcLayout();
}

void CTAChartWnd::OnIndicatorsChange()
{
    analysis_.CreateIndicators(GetIndicators());
    RecalcLayout();
}

void CTAChartWnd::RecalcLayout()
{
    // Shrinks from step to step, so the order counts: the title first, then what a derived chart
    // puts beside the plot, and the plot takes the rest.
    CRect room = GetClientRect();
    LayoutTitle(room);
    LayoutBeside(room);
    plot_.Layout(room, GetFonts(), GetOptions());
    OnPlotChanged();
}

void CTAChartWnd::OnDataNotify(const RvNotify& notify)
{
    TakeNotification(notify);
    // The badge is compared at each notice, since it can change without any new bar.
    if (title_.HasOldBadge(analysis_.GetKey())) InvalidateRect(title_.GetRect());
    const bool bringsMarks = notify.code == RvCode::DBDataChange || notify.code == RvCode::StockNewsHeadline;
    if (bringsMarks && analysis_.GetKey().IsMyID(notify.GetSymbol())) Invalidate();
    // The row is looked for first, so news is taken only while the plot has a place for it, and a
    // repaint follows only when something was taken.
    if (notify.code == RvCode::NewsTick && plot_.FindArea(kNewsRow) && news_.Take(notify, analysis_.GetKey()))
        Invalidate();
}

void CTAChartWnd::OnPlotChanged()
{
    CTAChartOf::OnPlotChanged();
    // Positions are bar indices: 250 bars give 0 to 249, and a plot without bars stays at 0
    // instead of -1.
    GetHostPane().SetScrollInfo(
        {.most = std::max(plot_.GetTotal() - 1, 0), .page = plot_.GetPlaces(), .position = plot_.GetFirst()});
    GetHostPane().RefreshInspector();
}

void CTAChartWnd::OnShownBarChanged()
{
    CTAChartOf::OnShownBarChanged();
    // The title quotes the shown bar, so its strip has to be painted again too.
    InvalidateRect(title_.GetRect());
    GetHostPane().RefreshInspector();
}

void CTAChartWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, GetColors().GetColor(color::Ground));
    if (!GetHostPane().IsReady()) return;
    // Drawn before the messages, so the symbol's name stays visible when one of them takes the
    // place of the charts.
    title_.Draw(*this, dc, GetColors(), GetColors().GetColor(GetNameColor()), analysis_, GetTitleBar());
    if (DrawAccessMessage(dc, client)) return;
    if (const CString notice = GetBarsNotice(analysis_); !notice.empty()) return DrawMessage(dc, client, notice);

    DrawCharts(dc);
    // FindTip asks this layer whatever the setting says, so marks that are switched off are
    // cleared and not merely left undrawn.
    if (GetHostModeData().GetShowDRForFreq(analysis_.GetFrequency())) rights_.DrawChartMarks(dc, GetColors(), plot_);
    else rights_.Clear();
    news_.DrawChartMarks(dc, GetColors(), plot_);
    DrawBeside(dc);
    DrawActiveTool(dc);
}

// --- Zooming and scrolling

void CTAChartWnd::OnZoomCommand(Zoom zoom)
{
    CKChartModeData& settings = GetHostModeData();
    if (zoom == Zoom::Wider) settings.ZoomIn();
    // Bars get no narrower once all of them fit: with 80 bars in 100 places the zoom stays as it
    // is.
    if (zoom == Zoom::Narrower && plot_.GetTotal() > plot_.GetPlaces()) settings.ZoomOut();
    if (zoom == Zoom::Usual) {
        settings.ResetZoom();
        plot_.ShowNewest();
    }
    RecalcLayout();
}

bool CTAChartWnd::ScrollBars(int bars)
{
    // Without movement there is nothing to refresh, and the caller learns it from the false.
    if (!plot_.ScrollBy(bars)) return false;
    OnPlotChanged();
    return true;
}

void CTAChartWnd::OnHScroll(ScrollCode code, int position)
{
    // A page is one bar less than the places, 49 for 50, so a step of one page leaves a bar of
    // overlap. It is at least 1, or a very narrow plot could not page at all.
    ScrollBars(GetScrollStep(code,
                             position,
                             {.most = std::max(plot_.GetTotal() - 1, 0),
                              .page = std::max(plot_.GetPlaces() - 1, 1),
                              .position = plot_.GetFirst()}));
}

// At an edge the bars move under the tool.
std::optional<SubChartPoint> CTAChartWnd::NudgeChartPoint(const SubChartPoint& from, int bars, int steps)
{
    if (bars == 0) return CTAChartOf::NudgeChartPoint(from, bars, steps);
    // The point counts its bar from the first one shown, while this index counts from the start of
    // the history. With bars 100 to 149 shown, a point at 0 moved by -3 gives 97 and scrolls by
    // -3; one at 49 moved by 1 gives 150, and 150 - 150 + 1 scrolls by 1.
    const int bar = std::clamp(plot_.GetFirst() + from.point.bar + bars, 0, std::max(analysis_.GetBarCount() - 1, 0));
    if (bar < plot_.GetFirst()) ScrollBars(bar - plot_.GetFirst());
    if (bar >= plot_.GetEnd()) ScrollBars(bar - plot_.GetEnd() + 1);
    // Asked only after the scrolling, as the place of the bar depends on what is shown now.
    const std::optional<ChartPoint> point = plot_.GetToolPoint(from.subChart, bar);
    return point ? std::optional(SubChartPoint{from.subChart, *point}) : std::nullopt;
}

bool CTAChartWnd::OnKey(Key key)
{
    // Tested before the switch, where Enter alone would select the next chart.
    if (key.held.control && (key.code == VK_RETURN || key.code == VK_DOWN)) {
        GetHostPane().ToggleEnlarged();
        return true;
    }
    switch (key.code) {
    case VK_LEFT: OnHScroll(SB_LINEUP, 0); break;
    case VK_RIGHT: OnHScroll(SB_LINEDOWN, 0); break;
    case VK_PRIOR: OnHScroll(SB_PAGEUP, 0); break;
    case VK_NEXT: OnHScroll(SB_PAGEDOWN, 0); break;
    case VK_END: OnHScroll(SB_BOTTOM, 0); break;
    case VK_RETURN:
    case VK_SPACE: SelectNextChart(); break;
    default: return false;
    }
    return true;
}

// --- The selected chart

std::optional<int> CTAChartWnd::HitChart(CPoint at) const
{
    const CTAPlot::Area* const area = plot_.FindAreaAt(at);
    // A plot whose options have no selected chart offers none to select, as with the line break
    // chart, so a click there changes nothing.
    return area && plot_.GetOptions().selected ? std::optional(area->chart) : std::nullopt;
}

void CTAChartWnd::SelectChart(int chart)
{
    if (chart == GetHostModeData().GetSelectedChart()) return;
    GetHostModeData().SetSelectedChart(chart);
    RecalcLayout();
}

void CTAChartWnd::SelectNextChart()
{
    const std::vector<int>& charts = plot_.GetOptions().charts;
    if (!plot_.GetOptions().selected) return;
    // Relies on the charts being in ascending order. With 0, 2 and 4, chart 2 leads to 4, and 4
    // wraps round to 0.
    const auto next = std::ranges::upper_bound(charts, *plot_.GetOptions().selected);
    SelectChart(next == charts.end() ? charts.front() : *next);
}

void CTAChartWnd::OnLButtonDown(Keys keys, CPoint at)
{
    // Selecting lays the charts out anew, so it comes before the base class handles the click, and
    // never in the middle of dragging a tool.
    if (const std::optional<int> chart = HitChart(at); chart && !IsToolDragging()) SelectChart(*chart);
    CTAChartOf::OnLButtonDown(keys, at);
}

void CTAChartWnd::OnLButtonDblClk(Keys keys, CPoint at)
{
    const CTAPlot::Area* const area = plot_.FindAreaAt(at);
    const bool isOnTitle = area && area->title.Contains(at);
    OnChartDblClk(
        keys, at, area ? std::optional(isOnTitle ? cmd::EditChartIndicator : cmd::InspectChart) : std::nullopt);
}

std::optional<ToolTip> CTAChartWnd::FindTip(CPoint at) const
{
    const std::optional<ToolTip> tip = rights_.ShowTipAt(at);
    return tip ? tip : news_.ShowTipAt(at);
}

std::optional<ToolTip> CTAChartWnd::OnToolHitTest(CPoint at)
{
    const std::optional<ToolTip> mark = FindTip(at);
    return mark ? mark : CTABaseWnd::OnToolHitTest(at);
}

// --- Export

std::vector<std::vector<CString>> CTAChartWnd::GetExportTable() const
{
    std::vector<const CTAIndicator*> indicators;
    for (const CTAIndicator& overlay : analysis_.GetOverlays())
        indicators.push_back(&overlay);
    // Copied before the sub-charts join the list, so that the titles can tell an overlay's line
    // from a sub-chart's.
    const std::vector<const CTAIndicator*> overlays = indicators;
    for (int slot = 0; slot < kSubChartCount; ++slot) {
        if (analysis_.GetSubChart(slot)) indicators.push_back(analysis_.GetSubChart(slot));
    }
    // Titles and cells both go through this walk, which keeps each value under its title. Lines in
    // the Legs style are left out of both.
    const auto forEachLine = [&](auto take) {
        for (const CTAIndicator* const indicator : indicators) {
            for (const CTAIndicator::Line& line : indicator->GetLines()) {
                if (line.style != LineStyle::Legs) take(*indicator, line);
            }
        }
    };

    if (analysis_.GetBarCount() == 0) return {};
    std::vector<std::vector<CString>> table = {CTAObj::GetBarTitles()};
    forEachLine([&](const CTAIndicator& indicator, const CTAIndicator::Line& line) {
        std::vector<CString>& titles = table.front();
        // "MA20" alone is the average of prices, and a sign in front would begin a formula.
        const bool isAverage = line.name.starts_with("MA") && line.name.find_first_of("0123456789") == 2;
        const bool isOverlay = std::ranges::count(overlays, &indicator) > 0;
        // The second of two equal titles gets its indicator's name in front, while the first stays
        // short. The titles of the bars count as taken too.
        const bool needsMore = (isAverage && !isOverlay) || std::ranges::count(titles, line.name) > 0 ||
                               line.name.find_first_of("+-") == 0;
        titles.push_back(needsMore ? CString(indicator.GetEntry().name) + " " + line.name : line.name);
    });
    for (int i = 0; i < analysis_.GetBarCount(); ++i) {
        std::vector<CString>& row = table.emplace_back(analysis_.GetBarCells(analysis_.GetBars()[i]));
        forEachLine([&](const CTAIndicator& indicator, const CTAIndicator::Line& line) {
            const double value = indicator.GetLineValue(line, i);
            // A missing value still gets a cell, or the later columns of the row would slip to the
            // left.
            row.push_back(value == kNoReal ? CString() : FormatRounded(value, indicator.GetDecimals()));
        });
    }
    return table;
}
