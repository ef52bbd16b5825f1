/*
 * Shows the bars of one fixed index and lets him pick their period from a menu on a small button.
 * LoadChartData rebuilds everything from frequency_: the history, the indicators and the layout.
 * It runs at creation and whenever ChoosePeriod takes another period. In between, notifications
 * from the stock manager go to TakeNotification, from the end of OnCreate until OnDestroy signs
 * the window off.
 */
#include "trade/strategies/analysis/StrategyKChart.h"

#include "kyTrade/StockMgr2.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tools.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Periods.h"
#include "ta/charts/ChartNotices.h"
#include "ta/pane/PeriodMenu.h"

namespace
{
constexpr const char* kIndex = "TSE.TW";
constexpr int kButton = 16, kMenuImage = 10;
} // namespace

CStrategyKChart::CStrategyKChart()
{
    using Me = CStrategyKChart;
    On(cmd::ChartPeriodMenu, &Me::ShowPeriodMenu);
    On(cmd::SetPeriod, &Me::ChoosePeriod).Checked(&Me::IsPeriodChosen);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
}

CStrategyKChart::~CStrategyKChart() { DestroyWindow(); }

bool CStrategyKChart::OnCreate()
{
    if (!CTAChartOf::OnCreate() || !button_.Create(*this, cmd::ChartPeriodMenu.value)) return false;
    button_.SetBitmap(bitmap::ViewButtons, kMenuImage);
    button_.SetToolTip(text::ChartPeriod);
    OnColorsChanged();
    LoadChartData();
    // Signs on last, when history and indicators are there for a notification to work on. If this
    // fails, so does the creation.
    return StockMgr()->AddNotifyWnd(GetSafeHwnd());
}

void CStrategyKChart::OnDestroy()
{
    // The manager may be gone already when the program ends. The handle must still be valid here,
    // so this comes before the base class.
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CTAChartOf::OnDestroy();
}

void CStrategyKChart::OnColorsChanged()
{
    button_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
    Invalidate();
}

void CStrategyKChart::LoadChartData()
{
    KChartPeriod period = GetDefaultPeriod(frequency_);
    // The other indicators of the default period stay in the list but are hidden.
    for (CKChartSubSetting& sub : period.subs)
        sub.isShown = sub.indicator.id == indicator::Volume;
    // The indicators belong to the old bars, so they go before the new history comes and are made
    // again from it.
    analysis_.RemoveAllIndicators();
    analysis_.LoadHistory(kIndex, frequency_);
    analysis_.CreateIndicators(period);
    // The window keeps its size, but the layout depends on the period, so it is done again by
    // hand.
    OnSize(GetClientRect().Size());
}

int CStrategyKChart::OnRvNotify(const RvNotify& notify)
{
    TakeNotification(notify);
    return 1;
}

// Trades come so fast that they get more room ahead.
void CStrategyKChart::OnSize(CSize)
{
    constexpr int kMargin = 2, kShareOfTicks = 5;
    const CRect room = GetClientRect().Inflate(-kMargin, -kMargin);
    TAPlotOptions options{.titleIndent = kButton};
    // A fifth of the bars that fit stays free: a room of 600 with bars of 6 holds 100, so 20 are
    // left blank.
    if (frequency_ == kTick) options.blanks = room.Width() / options.barWidth / kShareOfTicks;
    plot_.Layout(room, CModeFontSet(), options);
    // Lies over the plot's corner, where titleIndent keeps the title clear of it.
    button_.MoveWindow(CRect{0, 0, kButton, kButton}.Offset(room.TopLeft() + CPoint{1, 1}));
    OnPlotChanged();
}

void CStrategyKChart::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::Ground));
    const CString notice = GetBarsNotice(analysis_);
    // A notice takes the place of the charts.
    if (notice.empty()) return DrawCharts(dc);
    const CBkMode clear(dc, TRANSPARENT);
    const CColorText color(dc, colors.GetColor(color::Text));
    dc.SelectObject(GetFont());
    dc.DrawText(notice, GetClientRect(), DT_CENTER | DT_VCENTER | DT_WORDBREAK | DT_NOPREFIX);
}

// --- Its period

// Here also each trade can be a bar.
void CStrategyKChart::ShowPeriodMenu()
{
    CMenu periods = MakePeriodMenu(analysis_.GetKey());
    periods.GetItems().insert(periods.GetItems().begin(), {.caption = text::PeriodTick, .command = cmd::EachTick});
    periods.TrackPopupMenu(button_.GetWindowRect().TopLeft(), *this);
}

// The place is an index into GetAll and is not checked, so the command must stay within that list.
bool CStrategyKChart::IsPeriodChosen(int place) const { return CFrequencyUtility::GetAll()[place] == frequency_; }

void CStrategyKChart::ChoosePeriod(int place)
{
    // Choosing the same period again would load the whole history for nothing.
    if (IsPeriodChosen(place)) return;
    frequency_ = CFrequencyUtility::GetAll()[place];
    LoadChartData();
}
