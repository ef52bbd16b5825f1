/*
 * Gives the symbol's day as a plain line and its history as daily candles. The day chart works on
 * settings of its own, which FollowSettings refreshes from the page before the base handles a
 * showing or a change. The candle chart loads its bars when shown, on another symbol or on a
 * reload, and lays them out with the page's fonts and line width.
 */
#include "tick/integrated/PaneCharts.h"

#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"
#include "ta/charts/ChartNotices.h"
#include "tick/intraday/OwnChartSettings.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/ViewKinds.h"

namespace
{
const RuntimeClass<CPaneChartWnd> chartRecord;
const RuntimeClass<CPaneKWnd> candleRecord;

constexpr int kMargin = 2;
} // namespace

// --- The day

CPaneChartWnd::CPaneChartWnd() : settings_(MakeChartSettings(tickview::Integrated)) {}

CPaneChartWnd::~CPaneChartWnd() { DestroyWindow(); }

void CPaneChartWnd::FollowSettings()
{
    // The base's version is named on purpose: the override here returns settings_, which would be
    // copied onto itself.
    const CTickModeData* const page = CTickChildWnd::GetPaneModeData();
    if (!page) return;
    constexpr int kByMinute = 2;
    TakeChartLook(*settings_, *page);
    settings_->chart = kByMinute;
    // Volume is taken over only if it stands below the chart; any other choice becomes none.
    settings_->volume = page->volume == CTickModeData::VolumeBelow ? page->volume : CTickModeData::NoVolume;
    // One thinner than on the page but at least one: 3 becomes 2, and 1 stays 1.
    settings_->lineWidth = std::max(page->lineWidth - 1, 1);
    settings_->lineColor = page->lineColor;
}

void CPaneChartWnd::OnShowView(bool shown)
{
    FollowSettings();
    CMQChartOf::OnShowView(shown);
}

void CPaneChartWnd::OnSettingsChanged()
{
    FollowSettings();
    CMQChartOf::OnSettingsChanged();
}

void CPaneChartWnd::OnChartOptionsChanged()
{
    FollowSettings();
    CMQChartOf::OnChartOptionsChanged();
}

void CPaneChartWnd::DoDrawMinutePriceData(CSketchLayer& layer) const
{
    // Only the line through the minutes' closing prices is drawn.
    DrawStrokes(layer, GetDay()->GetMinutes(), 1, {Joint::Close, GetBenchmarkColor(settings_->lineColor)});
}

// --- The days

void CPaneKWnd::OnShowView(bool shown)
{
    // Hiding gives up the bars, so each showing loads them anew.
    if (shown) LoadData();
    else analysis_.Clear();
}

void CPaneKWnd::LoadData()
{
    const CStockKey* const key = GetCurrentStockAttr();
    analysis_.RemoveAllIndicators();
    // Without a symbol an empty ID is passed.
    analysis_.LoadHistory(key ? key->GetID() : CString(), kDay);
    CalcLayout();
}

void CPaneKWnd::OnRvDataNotify(const RvNotify& notify, bool) { TakeNotification(notify); }

void CPaneKWnd::CalcLayout()
{
    const CTickModeData* const settings = GetPaneModeData();
    // Without settings the former layout stays.
    if (!settings) return;
    CModeFontSet fonts;
    fonts.SetFontSize(settings->fontSize);
    fonts.SetFontFaces(settings->textFont, settings->digitFont);
    plot_.Layout(GetClientRect().Inflate(-kMargin, -kMargin),
                 fonts,
                 {.charts = {kMainChart}, .lineWidth = settings->lineWidth, .titleValues = false});
    OnPlotChanged();
}

void CPaneKWnd::OnPaintDraw(CDC& dc)
{
    if (!GetCurrentStockAttr()) return;
    // A notice takes the place of the charts.
    if (const CString notice = GetBarsNotice(analysis_); !notice.empty()) return DrawNotice(dc, notice);
    DrawCharts(dc);
}
