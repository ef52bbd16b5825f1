/*
 * Keeps one statistic's curves, its tabs and the layout of the chart in step with the pane that
 * holds the rows and settings. Changed settings, a new statistic and new rows each lead to
 * Recompute, which works out the curves and the time axis, sets the tabs and ends in Layout, where
 * the plots are placed and a repaint is asked for. A chosen tab and the timer both go through the
 * pane's ShowStatistic. The inspector reads the same curves and plots, and an empty plot tells it
 * that there is nothing to inspect.
 */
#include "market/bidask/BidAskChart.h"

#include "core/ClockTime.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"
#include "market/bidask/BidAskPaneWnd.h"
#include "panes/OwnerColors.h"
#include "panes/Turning.h"
#include "resources/texts/Market.h"

#include <algorithm>

namespace
{
constexpr int kSmaller = -1;
} // namespace

CBidAskChart::CBidAskChart(CBidAskPaneWnd& pane) : pane_(pane)
{
    On(kTabs, KTN_SELCHANGE, &CBidAskChart::OnTabChosen);
    On(kTabs, KTN_ROTATE, &CBidAskChart::OnRotate);
}

// Closes the window while tabs_ and the other members still exist, since they are destroyed only
// after this body has run.
CBidAskChart::~CBidAskChart() { DestroyWindow(); }

bool CBidAskChart::OnCreate()
{
    // The tabs need this window as their parent, so they are created only after the base has
    // succeeded.
    tabs_.SetShowRotationBtn(true);
    return CToolPaneBase::OnCreate() && tabs_.Create(*this, kTabs.value);
}

// --- Its statistics

void CBidAskChart::FollowSettings()
{
    constexpr int kSecond = 1000;
    const CBidAskModeData& settings = pane_.GetBidAskModeData();
    if (offered_ != settings.GetOfferedChartIds()) {
        offered_ = settings.GetOfferedChartIds();
        tabs_.RemoveAllTabs();
        // Chart ids count from 0 and statistics from 1, hence the 1 added here and taken off in
        // UpdateTabs.
        for (const unsigned chart : offered_)
            tabs_.InsertTab(-1, pane_.GetStatisticName(static_cast<int>(chart) + 1));
    }
    const CColorSet& colors = GetOwnerColorSet(*this);
    tabs_.SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
    tabs_.SetTabFont(pane_.GetFontRef(FontKind::Text).GetFont());
    tabs_.SetTabRotate(settings.rotate);
    // A cycle time of 0 or less becomes one second.
    if (settings.rotate) turn_.Start(std::max(settings.cycleTime, 1) * kSecond);
    else turn_.Stop();
    Recompute();
}

// Another market may count in other units.
void CBidAskChart::UpdateTabs()
{
    for (int tab = 0; tab < tabs_.GetTabCount(); ++tab)
        tabs_.SetTabText(tab, pane_.GetStatisticName(static_cast<int>(offered_[tab]) + 1));
    const auto shown = std::ranges::find(offered_, static_cast<unsigned>(pane_.GetBidAskModeData().type - 1));
    // A statistic that is not offered selects the first tab, though the curves remain those of the
    // type in the settings.
    tabs_.SetCurSel(shown == offered_.end() ? 0 : static_cast<int>(shown - offered_.begin()));
}

void CBidAskChart::OnTabChosen(int tab)
{
    pane_.ActivateFrame();
    const int chosen = static_cast<int>(offered_[static_cast<std::size_t>(tab)]) + 1;
    if (pane_.ShowStatistic(chosen)) pane_.SetPageModified(PageChange::View);
}

void CBidAskChart::OnRotate(bool rotates)
{
    // The setting is written first, as FollowSettings reads it to start or stop the timer.
    pane_.GetBidAskModeData().rotate = rotates;
    pane_.SetPageModified(PageChange::Content);
    FollowSettings();
}

// What turns by itself is no change of the page.
void CBidAskChart::ShowNext()
{
    if (MayChangeByItself(*this))
        pane_.ShowStatistic(static_cast<int>(pane_.GetBidAskModeData().GetNextChartId(1)) + 1);
}

void CBidAskChart::ShowStatistic()
{
    StopTool();
    Recompute();
    if (IsInspecting()) InspectNewestBar();
}

void CBidAskChart::OnRowsChanged()
{
    Recompute();
    // An inspector that stands on an older bar is left there.
    if (IsAtLatest() && IsInspecting()) InspectNewestBar();
}

void CBidAskChart::Recompute()
{
    // Curves and axis come first, as Layout measures its labels by the curves' scales.
    curves_ = CalcBidAskCurves(pane_.GetRows().GetRows(), pane_.GetBidAskModeData().type, pane_.CountsSingly());
    const CStockKey* const key = pane_.GetStockKey();
    axis_ = key ? CTimeAxis(BuildTradeSessions(*key)) : CTimeAxis();
    UpdateTabs();
    Layout();
}

// --- Places

void CBidAskChart::Layout()
{
    constexpr int kMargin = 6, kRight = 18, kLeastHeight = 11, kBandShare = 10;
    const CRect client = GetClientRect();
    const CFontRef& labels = pane_.GetFontRef(FontKind::Digits, kSmaller);
    const bool hasTabs = pane_.GetBidAskModeData().showTab && client.bottom > 2 * CPaneTabCtrl::kHeight &&
                         !GetOwnerColorSet(*this).IsMainFrameStyle2();
    const int bottom = client.bottom - (hasTabs ? CPaneTabCtrl::kHeight : 0);
    tabs_.MoveWindow({0, bottom, client.right, client.bottom});
    tabs_.ShowWindow(hasTabs);

    // At least two digits wide, and wider where an end of a scale needs it.
    int labelWidth = labels.GetTextExtent("00").cx;
    for (const double end : {curves_.scale.low, curves_.scale.high, curves_.opening ? curves_.opening->high : 0})
        labelWidth = std::max(labelWidth, labels.GetTextExtent(WriteValue(end, 1)).cx);
    timeRow_ = {0, bottom - 3 * labels.GetHeight() / 2, client.right, bottom};
    const CRect chart{client.left + labelWidth + kMargin,
                      pane_.GetFontRef(FontKind::Text).GetHeight() / 2,
                      client.right - kRight,
                      timeRow_.top};
    // Plots stay empty when there is no room, and the tests in GetSubChartInfo and OnPaint rely on
    // that.
    plots_ = {};
    if (chart.Height() >= kLeastHeight && chart.Width() >= kLeastHeight) {
        // The opening takes a tenth of the height: a chart 200 high gives it 20 and the main plot
        // 180. Without an opening the main plot has the whole.
        const int split = chart.top + (curves_.opening ? chart.Height() / kBandShare : 0);
        const auto place = [](const CRect& area, const BidAskRange& range) {
            return Plot{area, {.low = range.low, .high = range.high, .top = area.top + 1, .bottom = area.bottom - 1}};
        };
        plots_[kMain] = place({chart.left, split, chart.right, chart.bottom}, curves_.scale);
        if (curves_.opening) plots_[kOpening] = place({chart.left, chart.top, chart.right, split}, *curves_.opening);
    }
    Invalidate();
}

int CBidAskChart::BarToX(int row) const
{
    return axis_.TimeToX(plots_[kMain].area.Inflate(-1, 0),
                         pane_.GetRows().GetRows()[static_cast<std::size_t>(row)].time);
}

// --- The inspector

std::optional<SubChartInfo> CBidAskChart::GetSubChartInfo(int subChart) const
{
    if (subChart < 0 || subChart >= kSubCharts || plots_[subChart].area.IsEmpty() || curves_.values[0].empty())
        return {};
    return SubChartInfo{plots_[subChart].area, plots_[subChart].area, kTick};
}

std::optional<ChartPoint> CBidAskChart::AnchorOfBar(int subChart, int row) const
{
    const std::vector<BidAskRow>& rows = pane_.GetRows().GetRows();
    if (!GetSubChartInfo(subChart) || row < 0 || row >= std::ssize(rows) || !pane_.GetStockKey()) return {};
    const int time = rows[static_cast<std::size_t>(row)].time;
    // The third curve where it is shown, otherwise the first, so that the anchor has a curve to
    // sit on.
    const std::size_t line = curves_.isShown[2] ? 2 : 0;
    return ChartPoint{.bar = row,
                      .price = curves_.values[line][static_cast<std::size_t>(row)],
                      .date = pane_.GetStockKey()->GetTradingDate(),
                      .barField = ToClock(time),
                      .time = time};
}

void CBidAskChart::OnInspectMode(bool on)
{
    if (!on) return ShowToolValue({});
    if (!CanInspect()) return;
    CancelToolAction();
    BindTool();
    InspectNewestBar();
}

void CBidAskChart::OnLButtonDown(Keys keys, CPoint at)
{
    pane_.ActivateFrame();
    CToolPaneBase::OnLButtonDown(keys, at);
}

void CBidAskChart::OnLButtonDblClk(Keys, CPoint at)
{
    if (GetChartRect().Contains(at)) SwitchInspector();
}
