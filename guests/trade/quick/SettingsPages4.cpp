/*
 * Extends the shared pages with the controls of version 4: several prices and split orders beside
 * the volumes, and two boxes beside the colours. Each exchange and each reset runs the base's part
 * first and then its own. SpreadControls does the work for several prices, here with this
 * version's ids.
 */
#include "trade/quick/SettingsPages4.h"

#include "kyTrade/OrderFields.h"
#include "resources/dialogs/QuickTrade.h"

namespace
{
using General = dialog::QuickGeneral4;
using Colors = dialog::QuickColors4;

constexpr SpreadControls kSpread{General::Spread, General::Step, General::Count};
} // namespace

CQTModePP4_1::CQTModePP4_1(CQTModeData& settings) : CQTModePage(General::Id, settings, 9'999) {}

bool CQTModePP4_1::OnInitDialog()
{
    kSpread.Fill(*this);
    return CQTModePage::OnInitDialog();
}

void CQTModePP4_1::EnableRows()
{
    kSpread.Enable(*this, settings_);
    GetDlgItem(General::SplitVolume)->EnableWindow(GetDlgItem(General::Splits)->GetCheck());
}

void CQTModePP4_1::DoDataExchange(CDataExchange& dx)
{
    CQTModePage::DoDataExchange(dx);
    kSpread.Exchange(dx, settings_);
    dx(General::TimerHolding, settings_.timerHolding);
    dx(General::MatchReport, settings_.matchRpt);
    dx(General::Splits, settings_.enableSplit);
    // The default of 0 lies outside the field's range and is shown as 1.
    int volume = std::clamp(settings_.splitVol, 1, kMostLots);
    // enableSplit has been exchanged just before, so a disabled field is neither read nor checked
    // when saving.
    if (!dx.IsSaving() || settings_.enableSplit) dx(General::SplitVolume, volume, {1, kMostLots});
    // Without splitting the former number stays stored, even if the field shows another.
    if (dx.IsSaving() && settings_.enableSplit) settings_.splitVol = volume;
}

void CQTModePP4_1::SetDefaultSetting()
{
    CQTModePage::SetDefaultSetting();
    SpreadControls::SetDefaults(settings_);
    settings_.timerHolding = settings_.matchRpt = settings_.enableSplit = false;
    settings_.splitVol = 0;
}

CQTModePP4_3::CQTModePP4_3(CQTModeData& settings) : CQTColorPP5(Colors::Id, settings) {}

void CQTModePP4_3::DoDataExchange(CDataExchange& dx)
{
    CQTColorPP5::DoDataExchange(dx);
    dx(Colors::Bold, settings_.fontStyle);
    dx(Colors::WhiteQuotes, settings_.quotWhite);
}

void CQTModePP4_3::SetDefaultSetting()
{
    CQTColorPP5::SetDefaultSetting();
    settings_.fontStyle = settings_.quotWhite = false;
}
