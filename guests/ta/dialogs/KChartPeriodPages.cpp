// The pages of what each period has for itself: averages, other overlays, sub-charts.
#include "ta/dialogs/KChartSettingSheet.h"

#include "resources/dialogs/Kchart.h"
#include "resources/texts/Controls.h"
#include "resources/texts/Kchart.h"

namespace
{
using Averages = dialog::KChartAveragePage;
using Overlays = dialog::KChartOverlayPage;
using Subs = dialog::KChartSubChartPage;

// Relies on the controls of successive rows having successive ids: with a first id of 1200, row 2
// is 1202.
template <class Control>
constexpr ControlId<Control> InRow(ControlId<Control> first, int row)
{
    return {first.value + row};
}
} // namespace

// All three have these two controls under the same ids.
CKChartPeriodPage::CKChartPeriodPage(DialogId id) : CKChartSettingPage(id), periods_(this, Averages::Period)
{
    On(Averages::Period, CBN_SELCHANGE, &CKChartPeriodPage::OnPeriodChosen);
    On(Averages::ApplyToAll, &CKChartPeriodPage::OnApplyToAllFrequencies);
}

void CKChartPeriodPage::ReadFrom(const CModeData& settings)
{
    CKChartSettingPage::ReadFrom(settings);
    // The list of periods leaves out the tick chart, so its page starts with the one-minute
    // period.
    shown_ = settings_.GetFreq() == kTick ? kMinute1 : settings_.GetFreq();
    SelectPeriod(periods_, shown_);
}

void CKChartPeriodPage::OnPeriodChosen()
{
    // The controls still hold the values of the old period, and shown_ still names it, so they are
    // saved there. If they are refused, the list goes back to that period and keeps matching the
    // controls.
    if (!FromControls()) return SelectPeriod(periods_, shown_);
    // Changed only after the saving above; otherwise the old values would end up in the newly
    // chosen period.
    shown_ = static_cast<int>(periods_.GetItemData(periods_.GetCurSel()));
    ToControls();
}

void CKChartPeriodPage::OnApplyToAllFrequencies()
{
    // Takes what was just typed, so that the copies carry it as well.
    if (!FromControls()) return;
    // The shown period is among the targets, so CopyPeriod has to bear the same period as source
    // and target.
    for (const int frequency : CFrequencyUtility::GetAll())
        CopyPeriod(settings_.GetPeriod(shown_), settings_.GetPeriod(frequency));
}

// --- Overlays

CKChartOverlaysPage::CKChartOverlaysPage(DialogId id, std::vector<Overlay> overlays)
    : CKChartPeriodPage(id), overlays_(std::move(overlays))
{
    for (const Overlay& overlay : overlays_) {
        for (const ControlId<CEdit> number : overlay.numbers)
            numbers_[number.value] = std::make_unique<CKYSpinBox>(this, number);
    }
}

// One that is switched off keeps its parameters, whatever its controls say.
void CKChartOverlaysPage::Exchange(CDataExchange& dx, KChartPeriod& period)
{
    for (const auto& [id, check, numbers, lists] : overlays_) {
        dx(check, period.main.IsOn(id));
        if (dx.IsSaving() && !period.main.IsOn(id)) continue;
        // A copy, mended for the shown period. It goes back only when saving, so merely showing
        // the page does not alter the parameters.
        IndicatorSetting overlay = MendIndicatorSetting(period.main.GetOverlay(id), GetShownPeriod());
        // Parameters are matched by place, the numbers first and then the lists. For the zigzag,
        // the turn is parameter 0, its kind 1 and its basis 2, so the order in the overlay's
        // description must follow that of the catalogue.
        std::size_t place = 0;
        for (const ControlId<CEdit> number : numbers) {
            // Bound before place moves on in the next line, so range and value belong to the same
            // parameter.
            const IndicatorParam& param = CIndicatorCatalog::Find(id)->params[place];
            DDX_SpinBox(dx, GetNumber(number), overlay.params[place++], {param.least, param.most}, param.decimals);
        }
        for (const ControlId<CComboBox> list : lists)
            dx(list, overlay.params[place++]);
        if (!dx.IsSaving()) continue;
        // Rules between several parameters can be tested only now that all of them have been read.
        Check(dx, overlay);
        period.main.SetOverlay(overlay);
    }
}

// Touches only the overlays of this page, so applying the averages to all periods leaves their
// other overlays and sub-charts alone.
void CKChartOverlaysPage::CopyPeriod(const KChartPeriod& from, KChartPeriod& to) const
{
    for (const Overlay& overlay : overlays_) {
        to.main.IsOn(overlay.id) = from.main.IsOn(overlay.id);
        to.main.SetOverlay(from.main.GetOverlay(overlay.id));
    }
}

CKChartMAPage::CKChartMAPage() : CKChartOverlaysPage(Averages::Id, ListAverages()) {}

// Each row is one average with its own indicator id: row 2 is FirstAverage + 2 and uses the third
// control of each kind. Its parameters are the days, then the kind, then the basis.
std::vector<CKChartOverlaysPage::Overlay> CKChartMAPage::ListAverages()
{
    std::vector<Overlay> averages;
    for (int row = 0; row < kAverageCount; ++row) {
        averages.push_back({indicator::FirstAverage + row,
                            InRow(Averages::On1, row),
                            {InRow(Averages::Days1, row)},
                            {InRow(Averages::Kind1, row), InRow(Averages::Basis1, row)}});
    }
    return averages;
}

// Each entry names the indicator, its check box, its number fields and its lists, in the order of
// the parameters. Alligator and CDP have no fields here and can only be switched on or off.
CKChartMainIndicatorPage::CKChartMainIndicatorPage()
    : CKChartOverlaysPage(
          Overlays::Id,
          {{indicator::Alligator, Overlays::Alligator, {}},
           {indicator::Channel,
            Overlays::Channel,
            {Overlays::ChannelDays, Overlays::ChannelAbove, Overlays::ChannelBelow, Overlays::ChannelLines}},
           {indicator::Bands,
            Overlays::Bands,
            {Overlays::BandDays, Overlays::BandAbove, Overlays::BandBelow, Overlays::BandLines}},
           {indicator::SAR, Overlays::SAR, {Overlays::SARStart, Overlays::SARStep, Overlays::SARLimit}},
           {indicator::CDP, Overlays::CDP, {}},
           {indicator::Ichimoku, Overlays::Ichimoku, {Overlays::ShortDays, Overlays::MiddleDays, Overlays::LongDays}},
           {indicator::PriceVolumes, Overlays::PriceVolumes, {Overlays::Ranges}, {Overlays::RangeTexts}},
           {indicator::Zigzag, Overlays::Zigzag, {Overlays::Turn}, {Overlays::TurnKind, Overlays::TurnBasis}}})
{
    On(Overlays::TurnKind, CBN_SELCHANGE, &CKChartMainIndicatorPage::OnTurnKindChosen);
}

void CKChartMainIndicatorPage::Check(CDataExchange& dx, const IndicatorSetting& overlay)
{
    constexpr int kMostPercent = 99;
    const auto& params = overlay.params;
    // A limit of 2 tenths is 20 hundredths, so a start of 19 passes, while 20 is refused because
    // it already equals the limit.
    const bool startsAtLimit = params[0] >= 10 * params[2]; // hundredths against tenths
    if (overlay.id == indicator::SAR && startsAtLimit) dx.Refuse(Overlays::SARStart.value, text::StartAboveLimit);
    // The limit of 99 holds only for kind 0; for the others the range of the catalogue is enough.
    if (overlay.id == indicator::Zigzag && params[1] == 0 && params[0] > kMostPercent)
        dx.Refuse(Overlays::Turn.value, Format(text::DecimalOutOfRange, 1, kMostPercent));
}

void CKChartMainIndicatorPage::OnTurnKindChosen()
{
    // A number entered for one kind need not make sense for another, so the field returns to the
    // default of the shown period.
    GetNumber(Overlays::Turn).SetValue(GetIndicatorDefault(indicator::Zigzag, GetShownPeriod()).params[0]);
}

// --- Sub-charts

CKChartSubChartPage::CKChartSubChartPage() : CKChartPeriodPage(Subs::Id)
{
    // The handlers have their slot as a template argument, which a loop at run time could not
    // supply. The fold calls HandleRow for 0, 1 and so on up to kSubChartCount - 1.
    [this]<int... slots>(std::integer_sequence<int, slots...>) { (HandleRow<slots>(), ...); }
    (std::make_integer_sequence<int, kSubChartCount>());
}

template <int slot>
void CKChartSubChartPage::HandleRow()
{
    On(InRow(Subs::Group1, slot), CBN_SELCHANGE, &CKChartSubChartPage::OnGroupChosen<slot>);
    On(InRow(Subs::Indicator1, slot), CBN_SELCHANGE, &CKChartSubChartPage::OnIndicatorChosen<slot>);
}

void CKChartSubChartPage::InitControls()
{
    CKChartPeriodPage::InitControls();
    for (int slot = 0; slot < kSubChartCount; ++slot) {
        parameters_[slot].Create(*GetDlgItem(InRow(Subs::Parameters1, slot)));
        // Added in the order of the catalogue, for ShowIndicator and OnGroupChosen use the index
        // in the box as the index of the group.
        for (const IndicatorGroup& group : CIndicatorCatalog::GetGroups())
            GetDlgItem(InRow(Subs::Group1, slot))->AddString(group.name);
    }
}

// A sub-chart that is not shown keeps what it had.
void CKChartSubChartPage::Exchange(CDataExchange& dx, KChartPeriod& period)
{
    for (int slot = 0; slot < kSubChartCount; ++slot) {
        CKChartSubSetting& sub = period.subs[slot];
        dx(InRow(Subs::On1, slot), sub.isShown);
        // The mended setting is only shown. It reaches the period when saving, and then only
        // through the fields of a sub-chart that is switched on.
        if (!dx.IsSaving()) ShowIndicator(slot, MendSubChartSetting(sub.indicator, GetShownPeriod()));
        else if (sub.isShown) sub.indicator = parameters_[slot].Read(dx);
    }
    // The news row has a switch but no indicator to choose, so it stands outside the loop.
    dx(Subs::News, period.subs[kNewsRow].isShown);
    // Comes after all the switches, as it judges by the settings they have just changed.
    if (dx.IsSaving()) RefuseEmptyChart(dx, Subs::On1.value);
}

void CKChartSubChartPage::ShowIndicator(int slot, const IndicatorSetting& setting)
{
    const IndicatorGroup* const group = CIndicatorCatalog::FindGroup(setting.id);
    // The group lies within the catalogue's own array, so the distance from its start is the
    // index: the third group gives 2. Setting a selection by code sends no CBN_SELCHANGE, so
    // OnGroupChosen does not run from here.
    GetDlgItem(InRow(Subs::Group1, slot))->SetCurSel(static_cast<int>(group - CIndicatorCatalog::GetGroups().data()));
    CComboBox& indicators = *GetDlgItem(InRow(Subs::Indicator1, slot));
    indicators.ResetContent();
    // The id goes along with each name, so selecting below and reading in OnIndicatorChosen do not
    // depend on the position in the list.
    for (const IndicatorEntry& entry : group->entries)
        indicators.AddString(entry.name, entry.id);
    indicators.SetCurSel(indicators.FindItemData(setting.id));
    parameters_[slot].Show(setting);
}

template <int slot>
void CKChartSubChartPage::OnGroupChosen()
{
    const IndicatorGroup& group = CIndicatorCatalog::GetGroups()[GetDlgItem(InRow(Subs::Group1, slot))->GetCurSel()];
    // A new group starts with its first indicator, and ShowIndicator then refills the list and the
    // parameters to match.
    ShowIndicator(slot, settings_.GetIndicatorSetting(GetShownPeriod(), group.entries.front().id));
}

template <int slot>
void CKChartSubChartPage::OnIndicatorChosen()
{
    const CComboBox& indicators = *GetDlgItem(InRow(Subs::Indicator1, slot));
    // Only the parameter fields change, since group and list already fit the choice.
    parameters_[slot].Show(settings_.GetIndicatorSetting(
        GetShownPeriod(), static_cast<int>(indicators.GetItemData(indicators.GetCurSel()))));
}
