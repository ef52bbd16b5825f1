// The commands of a K chart pane that need no dialog.
#include "ta/pane/KChartPaneWnd.h"

#include "kyDDE/QuoteLink.h"
#include "panes/PaneFrame.h"
#include "panes/ToolMgr.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tools.h"
#include "resources/texts/Kchart.h"
#include "ta/charts/TABaseWnd.h"
#include "ta/indicators/IndicatorCatalog.h"
#include "ui/MessageBox.h"

namespace
{
using enum ChartType;
// The place of a command within cmd::SetChartType is the index here, so the order must be that of
// the commands.
constexpr ChartType kTypesOfCommands[] = {Line, Candles, Sticks, OX, Duel, LineBreak, NoMainChart};

int GetPeriodAt(int place) { return CFrequencyUtility::GetAll()[place]; }
const IndicatorEntry* FindIndicatorAt(int place)
{
    // Null when no indicator belongs to the command, which CanChooseIndicator tests before the
    // others use the result.
    return CIndicatorCatalog::FindByCommand({cmd::ChooseIndicator.first + place});
}
bool IsSubChart(int chart) { return chart != kMainChart && chart != kNewsRow; }
} // namespace

// When tells whether a command can be given now, Checked whether it bears a mark. The handler of a
// range gets the place of the command counted from the first of the range, so several handlers
// rely on their When for a valid state.
void CKChartPaneWnd::HandleCommands()
{
    using Me = CKChartPaneWnd;
    // The place is cast to CTABaseWnd::Zoom, so these commands must stand in the order of that
    // enum.
    On(CommandRange{cmd::NarrowerBars.value, cmd::UsualBars.value}, &Me::Zoom);
    On(cmd::SetPeriod, &Me::ChoosePeriod).When(&Me::CanChoosePeriod).Checked(&Me::IsPeriodChosen);
    On(cmd::SetChartType, &Me::ChooseChartType).When(&Me::CanSetChartType).Checked(&Me::IsChartTypeChosen);
    On(cmd::ToggleOverlay, &Me::ToggleOverlay).When(&Me::HasIndicators).Checked(&Me::IsOverlayOn);
    On(cmd::ChooseIndicator, &Me::ChooseIndicator).When(&Me::CanChooseIndicator).Checked(&Me::IsIndicatorChosen);
    On(cmd::RemoveChart, &Me::RemoveChart).When(&Me::HasIndicators);
    On(cmd::EnlargeChart, &Me::ToggleEnlarged).When(&Me::HasIndicators);
    On(cmd::ExportChart, &Me::Export).When(&Me::CanExport);
    On(cmd::ShowPaneTitle, [this] { Toggle(&CKChartModeData::showTitle); }).Checked([this] {
        return GetKChartModeData().showTitle;
    });
    On(cmd::ShowHighLowPrices, [this] {
        Toggle(&CKChartModeData::showHighLowPrice);
    }).When([this] {
          return HasIndicators() || GetKChartModeData().GetChartType() == Duel;
      }).Checked([this] { return GetKChartModeData().showHighLowPrice; });
    On(cmd::InspectChart, [this] { SelectTool(cmd::Inspector); }).Checked([this] {
        return GetToolMgr() && GetToolMgr()->GetActiveToolKind() == kInspectorTool;
    });
}

// --- Period, type and looks

void CKChartPaneWnd::Zoom(int place)
{
    // There may be no chart, and this command has no When to rule that out.
    if (!chart_) return;
    chart_->OnZoomCommand(static_cast<CTABaseWnd::Zoom>(place));
    chart_->SetFocus();
    SetPageModified(PageChange::View);
}

bool CKChartPaneWnd::CanChoosePeriod(int place) const
{
    const int frequency = GetPeriodAt(place);
    // Ticks cannot be chosen here, and adjusted periods just where the symbol has the data for
    // them.
    return frequency != kTick && (!CFrequencyUtility::IsAdjustDWM(frequency) || key_.IsAdjustDataAvailable());
}

// The mark follows the period in effect, while ChoosePeriod compares with the one in the settings.
// The two can differ.
bool CKChartPaneWnd::IsPeriodChosen(int place) const { return GetPeriodAt(place) == GetEffectivePeriod(); }

void CKChartPaneWnd::ChoosePeriod(int place)
{
    CKChartModeData& settings = GetKChartModeData();
    if (GetPeriodAt(place) == settings.GetFreq()) return;
    settings.SetFreq(GetPeriodAt(place));
    // Ends an enlargement, so that the new period does not open with a single chart.
    settings.RestoreCharts();
    SetPageModified(PageChange::Content);
    Reload();
}

void CKChartPaneWnd::ToggleAdjusted()
{
    const int frequency = GetKChartModeData().GetFreq();
    // Day to month lie as far from each other as their adjusted counterparts: a month becomes
    // kAdjustedDay + (kMonth - kDay). This holds as long as both groups keep the same order. Other
    // periods are turned by beta_From.
    const int other =
        frequency >= kDay && frequency <= kMonth ? frequency + kAdjustedDay - kDay : CStockKey::beta_From(frequency);
    ExecuteCommand(CFrequencyUtility::SwitchKChartPopupID(other));
}

bool CKChartPaneWnd::CanSetChartType(int place) const
{
    const CKChartModeData& settings = GetKChartModeData();
    // The main chart can be taken away just while a sub-chart remains, or the pane would be empty.
    return settings.showPan[CKChartModeData::MainChartPage] &&
           (kTypesOfCommands[place] != NoMainChart || settings.GetPeriod().HasSubChart());
}

bool CKChartPaneWnd::IsChartTypeChosen(int place) const
{
    return kTypesOfCommands[place] == GetKChartModeData().GetChartType();
}

void CKChartPaneWnd::ChooseChartType(int place)
{
    CKChartModeData& settings = GetKChartModeData();
    // Choosing the same type again leaves an enlarged chart as it is.
    if (IsChartTypeChosen(place)) return;
    settings.RestoreCharts();
    settings.SetChartType(kTypesOfCommands[place]);
    SetPageModified(PageChange::Content);
    Reload();
}

// Takes the member to flip, so that one method serves the switches for looks. They change no data,
// and a new layout is enough.
void CKChartPaneWnd::Toggle(bool CKChartModeData::*look)
{
    GetKChartModeData().*look = !(GetKChartModeData().*look);
    SetPageModified(PageChange::Content);
    if (chart_) chart_->RecalcLayout();
}

void CKChartPaneWnd::ToggleCoord()
{
    CKChartModeData& settings = GetKChartModeData();
    // Whatever is not linear becomes linear.
    settings.SetCoord(settings.GetCoord() == ChartCoord::Linear ? ChartCoord::Logarithmic : ChartCoord::Linear);
    OnIndicatorsChanged();
}

void CKChartPaneWnd::ToggleEnlarged()
{
    CKChartModeData& settings = GetKChartModeData();
    if (settings.IsChartMaximized()) settings.RestoreCharts();
    else if (settings.GetSelectedChart() != kNewsRow) settings.MaximizeChart();
    if (chart_) chart_->RecalcLayout();
}

// --- Indicators

bool CKChartPaneWnd::HasIndicators() const { return ::HasIndicators(GetKChartModeData().GetChartType()); }

// The common end of changes to indicators and charts: the page is marked and the chart is told,
// without a Reload of the pane.
void CKChartPaneWnd::OnIndicatorsChanged()
{
    SetPageModified(PageChange::Content);
    if (chart_) chart_->OnIndicatorsChange();
}

bool CKChartPaneWnd::IsOverlayOn(int place) const
{
    // Overlays belong to the period, so the same one may be on for days and off for minutes.
    return HasIndicators() && GetKChartModeData().GetPeriod().main.isOn[place];
}

void CKChartPaneWnd::ToggleOverlay(int place)
{
    GetKChartModeData().GetPeriod().main.isOn[place] = !IsOverlayOn(place);
    OnIndicatorsChanged();
}

bool CKChartPaneWnd::CanChooseIndicator(int place) const
{
    // The main chart and the news row hold no indicator of this kind, so nothing can be chosen
    // while one of them is selected.
    return HasIndicators() && IsSubChart(GetKChartModeData().GetSelectedChart()) && FindIndicatorAt(place);
}

bool CKChartPaneWnd::IsIndicatorChosen(int place) const
{
    const CKChartModeData& settings = GetKChartModeData();
    // CanChooseIndicator must come first: it makes sure that the selected chart is an index into
    // subs and that the pointer is not null.
    return CanChooseIndicator(place) &&
           settings.GetPeriod().subs[settings.GetSelectedChart()].indicator.id == FindIndicatorAt(place)->id;
}

void CKChartPaneWnd::ChooseIndicator(int place)
{
    CKChartModeData& settings = GetKChartModeData();
    // Relies on CanChooseIndicator having been true, as the pointer is used without a test.
    settings.ApplyIndicatorSetting(settings.GetSelectedChart(), FindIndicatorAt(place)->id);
    OnIndicatorsChanged();
}

// The main chart among them, and the news row as the last.
void CKChartPaneWnd::ShowCharts(int count)
{
    // Works on a copy and applies it once, so the pane does not pass through the steps between.
    CKChartModeData changed = GetKChartModeData();
    changed.SetChartType(Candles);
    // The main chart takes one of the count. With 4, slots 0 to 2 are shown. The news row, as the
    // last slot, appears just when count reaches kNewsRow + 2.
    for (int slot = 0; slot <= kNewsRow; ++slot)
        changed.GetPeriod().subs[slot].isShown = slot < count - 1;
    changed.SetSelectedChart(kMainChart);
    changed.RestoreCharts();
    ApplySettings(changed);
}

void CKChartPaneWnd::RemoveChart()
{
    CKChartModeData& settings = GetKChartModeData();
    const int selected = settings.GetSelectedChart();
    // The news row does not count as a chart that can stand alone. With a main chart, one
    // sub-chart and the news row, 3 - 1 leaves 2, and one of them may go.
    const int charts = settings.CountCharts() - settings.GetPeriod().subs[kNewsRow].isShown;
    if (selected != kNewsRow && charts == 1) {
        ShowMessage(this, text::LastChart, MB_ICONEXCLAMATION);
        return;
    }
    // Comes before the removal, so that a chart does not vanish while it is still the enlarged
    // one.
    settings.RestoreCharts();
    // The main chart goes by its type, a sub-chart by its slot in the current period.
    if (selected == kMainChart) settings.SetChartType(NoMainChart);
    else settings.GetPeriod().subs[selected].isShown = false;
    OnIndicatorsChanged();
}

// --- Tools and export

void CKChartPaneWnd::SelectTool(CommandId tool)
{
    // The frame is activated first, since the tool is chosen by a command to the frame and not to
    // this pane.
    ActivateFrame();
    if (CPaneFrame* const frame = GetPaneFrame()) frame->ExecuteCommand(tool);
}

bool CKChartPaneWnd::CanExport() const
{
    constexpr int kExported[] = {kExchTW, kExchTE, kExchTF, kExchSG, kExchFX};
    return chart_ && HasIndicators() && !IsEODIntraday() && std::ranges::count(kExported, key_.GetExchID()) > 0;
}

void CKChartPaneWnd::Export()
{
    // Needs a chart, which CanExport has tested. An empty table counts as a failure and is told to
    // the user.
    const auto table = chart_->GetExportTable();
    if (table.empty()) ShowMessage(this, text::ChartExportFailed, MB_ICONEXCLAMATION);
    else DDETA(this, GetSymbolId(), table);
}
