// The sheet, and its pages about the pane as a whole.
#include "ta/dialogs/KChartSettingSheet.h"

#include "draw/Fonts.h"
#include "model/PaneDescriptor.h"
#include "model/Rotation.h"
#include "resources/dialogs/Kchart.h"
#include "resources/dialogs/Panes.h"
#include "resources/texts/Kchart.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CKChartSettingSheet> record;

using General = dialog::KChartGeneralPage;
using Main = dialog::KChartMainPage;
using enum CKChartModeData::Page;

// Of the box of an O/X chart: as a price, or in percent.
constexpr std::pair<CDataExchange::Range, int> kBoxSizes[] = {{{1, 327'670'000}, 4}, {{1, 10'000}, 2}};
} // namespace

CKChartSettingSheet::CKChartSettingSheet()
    : CKChartSettingSheet({GeneralPage, MainChartPage, OverlayPages, SubChartPage})
{
}

CKChartSettingSheet::CKChartSettingSheet(const std::vector<CKChartModeData::Page>& pages)
    : CModePropertySheet(pane::KChart)
{
    // Pages appear in the order of the list, and OverlayPages stands for two of them, the averages
    // and the other overlays.
    for (const CKChartModeData::Page page : pages) {
        if (page == GeneralPage) AddPage(general_);
        if (page == MainChartPage) AddPage(mainChart_);
        if (page == OverlayPages) AddPage(averages_);
        if (page == OverlayPages) AddPage(overlays_);
        if (page == SubChartPage) AddPage(subCharts_);
    }
}

bool CKChartSettingSheet::OnInitDialog()
{
    // The buttons for the defaults are shown only when the sheet begins with the general page, so
    // one opened for other pages alone does not offer them.
    for (const auto button : {dialog::PaneSettings::UseDefaults, dialog::PaneSettings::SetAsDefaults})
        GetDlgItem(button)->ShowWindow(GetPages().front() == &general_);
    return CModePropertySheet::OnInitDialog();
}

// A new pane starts with bars of the usual width.
void CKChartSettingSheet::SetAsDefaults()
{
    // The base class takes over the settings first, and the width is put right in the defaults
    // afterwards. That needs a save of its own, which is left out when the width is already the
    // usual one.
    CModePropertySheet::SetAsDefaults();
    auto* const defaults = static_cast<CKChartModeData*>(GetDefaultModes().GetModeData(pane::KChart));
    if (!defaults || defaults->GetBarWidth() == CKChartModeData().GetBarWidth()) return;
    defaults->ResetZoom();
    SaveDefaultModes();
}

// The frequency goes along as item data, because the index in the box says nothing reliable about
// it once the tick period is left out.
void CKChartSettingPage::FillPeriods(CComboBox& box)
{
    for (const int frequency : CFrequencyUtility::GetAll()) {
        if (frequency != kTick) box.AddString(CFrequencyUtility::GetDlgString(frequency), frequency);
    }
}

// A period missing from the box, such as the tick period, leaves it without a selection.
// TakeSettings relies on that.
void CKChartSettingPage::SelectPeriod(CComboBox& box, int frequency) { box.SetCurSel(box.FindItemData(frequency)); }

// A pane must have something to draw: without a main chart, at least one sub-chart has to be
// shown. Callers store their own changes first and name the control that the refusal points to.
void CKChartSettingPage::RefuseEmptyChart(CDataExchange& dx, int control)
{
    const KChartPeriod& period = settings_.GetPeriod();
    if (period.main.type == ChartType::NoMainChart && !period.HasSubChart()) dx.Refuse(control, text::SubChartNeeded);
}

// --- Symbol, period and looks

CKChartGeneralPage::CKChartGeneralPage()
    : CKChartSettingPage(General::Id), symbolEdit_(this, General::Symbol), search_(this, General::Search),
      periods_(this, General::Period), sizes_(this, General::FontSize), textFaces_(this, General::TextFace),
      digitFaces_(this, General::DigitFace)
{
    On(General::Search, [this] { symbol_.Search(); });
    On(General::ChooseList, &CKChartGeneralPage::ChooseList);
    for (const auto button : {General::MayChange, General::Locked, General::Rotate})
        On(button, &CKChartGeneralPage::EnableRotation);
}

void CKChartGeneralPage::InitControls()
{
    FillPeriods(periods_);
    sizes_.Fill();
    textFaces_.Fill();
    digitFaces_.Fill();
}

void CKChartGeneralPage::DoDataExchange(CDataExchange& dx)
{
    // The controls count from 0, the settings do not: a line width of 3 is exchanged as 2 and
    // stored as 3 again, and a locked symbol is choice 1.
    int locked = settings_.lockSymbol;
    int lineWidth = settings_.lineWidth - 1;
    dx(General::MayChange, locked);
    dx(General::LineWidth, lineWidth);
    settings_.lockSymbol = locked == 1;
    settings_.lineWidth = lineWidth + 1;
    dx(General::ShowSymbolID, settings_.showSymbolID);
    dx(General::Rotate, settings_.symbolRotate);
    // Has to follow the exchange of the rotation switch. When saving without rotation, the cycle
    // time is not read, so a bad number in the disabled field cannot hold up the dialog.
    if (!dx.IsSaving() || settings_.symbolRotate)
        dx(General::CycleTime, settings_.symbolCycleTime, {rotation::kShortest, rotation::kLongest});
    dx(General::Grid, settings_.showGrid);
    dx(General::HighLow, settings_.showHighLowPrice);
    dx(General::Rights, settings_.showDR);
    dx(General::Inspector, settings_.fixedInspector);
    if (dx.IsSaving()) TakeSettings(dx);
    else ShowSettings();
}

void CKChartGeneralPage::ShowSettings()
{
    // A copy, as the lookup takes a pointer to it.
    CListID list = *settings_.GetListID();
    // Without a symbol of its own, the page suggests the first one of the list. The settings take
    // it only when the page is saved.
    symbol_.Show(settings_.GetSymbolID().empty() ? GetStockMgr()->GetFirstSymbolOfList(&list)
                                                 : settings_.GetSymbolID());
    SelectPeriod(periods_, settings_.GetFreq());
    sizes_.SelectSize(settings_.fontSize);
    textFaces_.SelectFace(settings_.textFont);
    digitFaces_.SelectFace(settings_.digitFont);
    ShowListName();
    // Reads the check boxes, so it has to wait until the exchange has set them.
    EnableRotation();
}

void CKChartGeneralPage::TakeSettings(CDataExchange& dx)
{
    const std::optional<CString> symbol = symbol_.Read();
    // An unreadable symbol is refused before any of the settings below are taken.
    if (!symbol) dx.Refuse(General::Symbol.value, text::ChartSymbolNeeded);
    settings_.SetSymbol(*symbol, CModeData::Symbol::TakeAsIs);
    // The list lacks the chart of single trades, which stays one as long as he chooses nothing else.
    if (periods_.GetCurSel() >= 0) settings_.SetFreq(static_cast<int>(periods_.GetItemData(periods_.GetCurSel())));
    settings_.fontSize = sizes_.GetSelectedSize();
    settings_.textFont = textFaces_.GetFace();
    settings_.digitFont = digitFaces_.GetFace();
}

void CKChartGeneralPage::EnableRotation()
{
    // Rotation needs a symbol that may change, and the cycle time needs rotation as well. Only the
    // enabling changes here; the check marks stay, so unlocking brings back the earlier choice.
    const bool mayChange = !GetDlgItem(General::Locked)->GetCheck();
    GetDlgItem(General::Rotate)->EnableWindow(mayChange);
    GetDlgItem(General::CycleTime)->EnableWindow(mayChange && GetDlgItem(General::Rotate)->GetCheck());
}

void CKChartGeneralPage::ChooseList()
{
    // The selection works on a copy, so a cancelled choice leaves the settings as they were.
    CListID list = *settings_.GetListID();
    if (!GetStockMgr()->GetSymbolListMgr()->DoSelectUI(GetTopLevel(), list)) return;
    settings_.SetListID(list);
    ShowListName();
}

void CKChartGeneralPage::ShowListName()
{
    CListID list = *settings_.GetListID();
    const std::shared_ptr<CStockList> found = GetStockMgr()->CreateList(list);
    // A list that is not found shows an empty name.
    GetDlgItem(General::List)->SetWindowText(found ? found->GetName() : CString());
}

// --- The main chart

CKChartMainChartPage::CKChartMainChartPage()
    : CKChartSettingPage(Main::Id), comparedEdit_(this, Main::Compared), search_(this, Main::Search),
      boxSize_(this, Main::BoxSize)
{
    On(Main::Search, [this] { compared_.Search(); });
    On(Main::BoxUnit, CBN_SELCHANGE, &CKChartMainChartPage::OnBoxUnitChosen);
}

// The values of a type count only while it is chosen.
void CKChartMainChartPage::DoDataExchange(CDataExchange& dx)
{
    // The number of the chosen button is used as the ChartType itself, so the buttons have to keep
    // the order of its values.
    int type = static_cast<int>(settings_.GetChartType());
    int isLogarithmic = settings_.GetCoord() == ChartCoord::Logarithmic;
    dx(Main::Line, type);
    dx(Main::Linear, isLogarithmic);
    // Everything counts while showing, but only the chosen type while saving. It reads type by
    // reference, so the chosen type must be exchanged before the first call.
    const auto counts = [&](ChartType of) { return !dx.IsSaving() || type == static_cast<int>(of); };
    // Brought into the range that the exchange accepts, so a stored 0 appears as 1.
    int lineBreaks = std::clamp(settings_.GetTLBCount(), 1, 1000);
    if (counts(ChartType::LineBreak)) dx(Main::LineBreaks, lineBreaks, {1, 1000});
    if (counts(ChartType::OX)) ExchangeOX(dx);
    if (!dx.IsSaving()) return compared_.Show(settings_.GetCompareSymbol());

    const std::optional<CString> compared = compared_.Read();
    // An empty symbol is a valid answer, except for the duel chart, which cannot do without a
    // second one.
    if (!compared || (compared->empty() && counts(ChartType::Duel)))
        dx.Refuse(Main::Compared.value, text::ChartSymbolNeeded);
    if (*compared != settings_.GetCompareSymbol()) settings_.SetCompareSymbolAll(*compared);
    settings_.SetTLB(lineBreaks);
    settings_.SetChartType(static_cast<ChartType>(type));
    settings_.SetCoord(isLogarithmic ? ChartCoord::Logarithmic : ChartCoord::Linear);
    // Comes last, since it judges by the chart type stored above.
    RefuseEmptyChart(dx, Main::NoMainChart.value);
}

void CKChartMainChartPage::ExchangeOX(CDataExchange& dx)
{
    // The first value becomes 0 or 1, because it serves as an index into kBoxSizes.
    std::array<int, 3> values = {settings_.GetOXParam(0) != 0, settings_.GetOXParam(1), settings_.GetOXParam(2)};
    // The unit has to be read before the size, whose range and decimals depend on it. In percent,
    // 1 to 10'000 with two decimals means 0.01 to 100.00.
    dx(Main::BoxUnit, values[0]);
    DDX_SpinBox(dx, boxSize_, values[1], kBoxSizes[values[0]].first, kBoxSizes[values[0]].second);
    dx(Main::Reversal, values[2], {1, 10});
    // The test for saving is part of the loop's condition, so showing the page writes nothing
    // back.
    for (int i = 0; dx.IsSaving() && i < std::ssize(values); ++i)
        settings_.SetOXParam(i, values[i]);
}

void CKChartMainChartPage::OnBoxUnitChosen()
{
    // Uses the same table as ExchangeOX, so the field already follows the limits that will apply
    // when the page is saved.
    const auto& [range, decimals] = kBoxSizes[GetDlgItem(Main::BoxUnit)->GetCurSel()];
    boxSize_.SetRange(range, decimals);
}
