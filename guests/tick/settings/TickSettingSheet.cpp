/*
 * Three pages edit the settings of one tick page, each on its own state: ReadFrom fills that state
 * and the controls, DoDataExchange moves values between the two, and WriteTo hands the result
 * over. The general page passes on its whole working copy, while the chart page replaces just the
 * chart options and the last page just the two lists of tabs. Handlers in between change the
 * pages' state or controls, not the caller's settings.
 */
#include "tick/settings/TickSettingSheet.h"

#include "base/AppSettings.h"
#include "kyStock/StockAttr.h"
#include "kyStock/ValidValues.h"
#include "model/Rotation.h"
#include "resources/dialogs/Tick.h"
#include "resources/pictures/Strips.h"
#include "resources/pictures/Tick.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockList.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/Bitmap.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickSettingSheet> record;

using General = dialog::TickGeneralPage;
using Chart = dialog::TickChartPage;
using Advanced = dialog::TickAdvancedPage;

// The ids have to run without gaps in the order of the layouts, because first + place finds the
// button, its picture and, through SelectLayout, the layout ticklayout::Single + place.
constexpr CommandRange kLayoutButtons{General::Single.value, General::Row.value};
constexpr int kSearchPicture = 2, kUpPicture = 3, kDownPicture = 4;

// The cast is unchecked, so these pages may be given settings of type CTickModeData only.
const CTickModeData& AsTick(const CModeData& settings) { return static_cast<const CTickModeData&>(settings); }
CTickModeData& AsTick(CModeData& settings) { return static_cast<CTickModeData&>(settings); }

// Radio buttons or the items of a box, for a value that counts from 1.
template <class Control>
void ExchangeChoice(CDataExchange& dx, ControlId<Control> id, int& value)
{
    // A value of 3 is shown as place 2. If nothing is chosen, the place is -1 and the value stays
    // as it was.
    int place = value - 1;
    dx(id, place);
    if (place >= 0) value = place + 1;
}

CString GetListName(const CListID& list)
{
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    CString name;
    // A list type that belongs to a group gets its name from the group; a group type of 0 means an
    // ordinary list.
    if (const int group = GetGroupTypeOfList(list.GetType())) lists.GetGroupName(group, list.GetID(), name);
    else lists.GetKYSymbolListName(list.GetID(), name, list.GetType());
    return name;
}
} // namespace

CTickSettingSheet::CTickSettingSheet() : CModePropertySheet(pane::Tick)
{
    AddPage(general_);
    AddPage(chart_);
    AddPage(advanced_);
}

// --- Symbol, layout and fonts

CTickGeneralPage::CTickGeneralPage()
    : CModePropertyPage(General::Id), symbol_(this, General::Symbol), views_(this, General::View),
      sizes_(this, General::FontSize), textFaces_(this, General::TextFace), digitFaces_(this, General::DigitFace)
{
    using Me = CTickGeneralPage;
    On(General::Search, &Me::OnSearch);
    On(General::ChooseList, &Me::OnChooseList);
    On(kLayoutButtons, &Me::SelectLayout);
    for (const auto box : {General::RotateSymbols, General::RotateViews, General::ShowTabs})
        On(box, &Me::EnableControls);
}

CTickGeneralPage::~CTickGeneralPage() = default;

void CTickGeneralPage::InitControls()
{
    const CImageList layouts(bitmap::TickLayouts);
    for (int place = 0; place < layouts.GetImageCount(); ++place)
        GetDlgItem(ControlId<CButton>{kLayoutButtons.first + place})->SetBitmap(layouts.GetImage(place));
    GetDlgItem(General::Search)->SetBitmap(CImageList(bitmap::ListButtons).GetImage(kSearchPicture));
    sizes_.Fill();
    textFaces_.Fill();
    digitFaces_.Fill();
}

void CTickGeneralPage::ReadFrom(const CModeData& settings)
{
    // Comes first, since the calls below read the symbol, list, layout and view from this copy.
    edited_ = AsTick(settings);
    CListID list = edited_.watchListID;
    // Without a symbol of its own the page shows the first one of its list. The call gets the
    // address of a local copy, so edited_.watchListID cannot change through it.
    ShowSymbol(edited_.symbolID.empty() ? GetStockMgr()->GetFirstSymbolOfList(&list) : edited_.symbolID);
    ShowList();
    // Emptied before SelectLayout, which would otherwise keep the view chosen under the previous
    // settings instead of taking edited_.subchart.
    views_.ResetContent();
    SelectLayout(edited_.layout - ticklayout::Single);
    sizes_.SelectSize(settings.fontSize);
    textFaces_.SelectFace(settings.useDefaultFaces ? CString() : settings.textFont);
    digitFaces_.SelectFace(settings.useDefaultFaces ? CString() : settings.digitFont);
}

void CTickGeneralPage::DoDataExchange(CDataExchange& dx)
{
    constexpr CDataExchange::Range kCycle{rotation::kShortest, rotation::kLongest};
    // A symbol typed but not yet searched for is settled while saving. ShowSymbol then makes the
    // text the known one, so it no longer counts as typed.
    if (dx.IsSaving() && HasTypedSymbol()) {
        const CString typed = Trim(symbol_.GetWindowText());
        const std::optional<CString> symbol = LookUpTypedSymbol(typed);
        // Refuse is relied on not to return, as *symbol is read below without another test.
        if (!symbol || !edited_.SetSymbol(*symbol, CModeData::Symbol::Check))
            dx.Refuse(General::Symbol.value, Format(text::SymbolUnknown, typed));
        ShowSymbol(*symbol);
    }
    // The first of the two radio buttons means locked, so true becomes place 0 and false place 1.
    int lock = edited_.lockSymbol ? 0 : 1;
    dx(General::Locked, lock);
    edited_.lockSymbol = lock == 0;
    dx(General::ShowSymbolID, edited_.showSymbolID);
    dx(General::RotateSymbols, edited_.symbolRotate);
    // When saving, the range is checked only if rotation is ticked, so a bad number in a disabled
    // field does not hold up the sheet. The box has to be exchanged before its cycle for this; the
    // views below follow the same order.
    if (!dx.IsSaving() || edited_.symbolRotate) dx(General::SymbolCycle, edited_.symbolCycleTime, kCycle);
    dx(General::ShowTabs, edited_.showTab);
    ExchangeChoice(dx, General::TabsAtTop, edited_.tabAlignType);
    dx(General::RotateViews, edited_.rotate);
    if (!dx.IsSaving() || edited_.rotate) dx(General::ViewCycle, edited_.cycleTime, kCycle);
    dx(General::ShowTitle, edited_.showTitle);
    dx(General::ShowGroups, edited_.showGroupInfo);
    EnableControls();
}

// No other page has changed the settings since this one read them.
void CTickGeneralPage::WriteTo(CModeData& settings)
{
    // With no view selected the former subchart stays.
    if (views_.GetCurSel() >= 0) edited_.subchart = static_cast<int>(views_.GetItemData(views_.GetCurSel()));
    edited_.fontSize = sizes_.GetSelectedSize();
    edited_.textFont = textFaces_.GetFace();
    edited_.digitFont = digitFaces_.GetFace();
    // The faces now stand in the settings by name; with the flag still set, ReadFrom would ignore
    // them and select an empty name.
    edited_.useDefaultFaces = false;
    // edited_ still holds the chart options and tab lists as ReadFrom found them, so the other
    // pages need to write after this one.
    settings.CopyFrom(edited_);
}

void CTickGeneralPage::EnableControls()
{
    const auto follow = [this](ControlId<CButton> box, CWnd* control) {
        control->EnableWindow(GetDlgItem(box)->GetCheck());
    };
    follow(General::RotateSymbols, GetDlgItem(General::SymbolCycle));
    follow(General::RotateViews, GetDlgItem(General::ViewCycle));
    follow(General::ShowTabs, GetDlgItem(General::TabsAtTop));
    follow(General::ShowTabs, GetDlgItem(General::TabsAtBottom));
}

void CTickGeneralPage::ShowSymbol(const CString& symbol)
{
    edited_.symbolID = symbol;
    // Remembers exactly what the field shows, because HasTypedSymbol recognizes an entry by its
    // difference from this text. A symbol without an info text is shown by its id.
    symbolText_ = GetSymbolInfoText(symbol).value_or(symbol);
    symbol_.SetWindowText(symbolText_);
}

bool CTickGeneralPage::HasTypedSymbol() const
{
    const CString typed = Trim(symbol_.GetWindowText());
    return !typed.empty() && CompareNoCase(typed, symbolText_) != 0;
}

// Asks him when the text names no single symbol.
bool CTickGeneralPage::ValidateSymbol(const CString& text)
{
    // The search may ask the customer, and the page can be gone when it returns. Therefore self
    // and the window handle are tested before edited_ is touched, and SetSymbol comes last, when a
    // symbol is known to exist.
    const WndPtr<CTickGeneralPage> self(this);
    const std::optional<CString> symbol = FindSymbolInList(GetTopLevel(), text);
    if (!self || !GetSafeHwnd() || !symbol || !edited_.SetSymbol(*symbol, CModeData::Symbol::Check)) return false;
    ShowSymbol(*symbol);
    return true;
}

// The text of the present symbol is not searched for; without a new entry the search gets an empty
// string.
void CTickGeneralPage::OnSearch() { ValidateSymbol(HasTypedSymbol() ? Trim(symbol_.GetWindowText()) : CString()); }

// Enter takes a typed symbol, and does not end the sheet with it.
bool CTickGeneralPage::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key key = std::get<Key>(*pressed);
    // Alt+X searches in any case, Enter only from the symbol field with a new entry. After a
    // successful search the entry counts as known, so the next Enter passes on to the sheet.
    const bool searches =
        key.held.alt ? key.code == 'X' : key.code == VK_RETURN && symbol_.HasFocus() && HasTypedSymbol();
    if (searches) OnSearch();
    return searches;
}

void CTickGeneralPage::OnChooseList()
{
    CListID list = edited_.watchListID;
    if (!GetStockMgr()->GetSymbolListMgr()->DoSelectUI(GetTopLevel(), list)) return;
    edited_.watchListID = list;
    ShowList();
}

void CTickGeneralPage::ShowList() { GetDlgItem(General::List)->SetWindowText(GetListName(edited_.watchListID)); }

void CTickGeneralPage::SelectLayout(int place)
{
    edited_.layout = ticklayout::Single + place;
    for (int id = kLayoutButtons.first; id <= kLayoutButtons.last; ++id)
        GetDlgItem(ControlId<CButton>{id})->SetCheck(id == kLayoutButtons.first + place);
    // A view already chosen is carried over to the new layout; edited_.subchart counts only while
    // the box has no selection, as right after ReadFrom.
    const int chosen = views_.GetCurSel();
    FillRelatedViews(chosen < 0 ? edited_.subchart : static_cast<int>(views_.GetItemData(chosen)));
}

// Without those that the layout shows anyway.
void CTickGeneralPage::FillRelatedViews(int wanted)
{
    const std::vector<int> fixed = GetFixedKinds(edited_.layout);
    views_.ResetContent();
    for (const int kind : GetViewKindOrder()) {
        if (std::ranges::count(fixed, kind) == 0) views_.AddString(GetViewName(kind), kind);
    }
    const int found = views_.FindItemData(wanted);
    // If the new layout already shows the wanted view, the default of that layout is selected. If
    // that is not offered either, max turns -1 into 0, the first entry.
    views_.SetCurSel(found >= 0 ? found : std::max(views_.FindItemData(GetDefaultKind(edited_.layout)), 0));
}

// --- The chart

CTickChartPage::CTickChartPage() : CModePropertyPage(Chart::Id)
{
    On(Chart::Volume, &CTickChartPage::EnableVolumeOptions);
    On(Chart::Percent, EN_SETFOCUS, &CTickChartPage::ChooseFixedScale);
}

void CTickChartPage::ReadFrom(const CModeData& settings)
{
    options_ = AsTick(settings);
    // The one volume setting is split over two boxes: NoVolume gives false and false,
    // VolumeOverlaid true and true, VolumeBelow true and false. WriteTo joins them again.
    hasVolume_ = options_.volume != TickChartOptions::NoVolume;
    isOverlaid_ = options_.volume == TickChartOptions::VolumeOverlaid;

    const CStaticKey symbol(AsTick(settings).symbolID);
    const int type = symbol.GetSymbolType();
    const bool hasLevels = type != kTypeBondIndex && type != kTypeBond;
    // Bonds and bond indexes have no levels, so the option is cleared as well as its box disabled,
    // and WriteTo stores it as off.
    options_.showCDP = options_.showCDP && hasLevels;
    GetDlgItem(Chart::Levels)->EnableWindow(hasLevels);
    // The boxes hidden here still take part in the exchange, which carries their stored options
    // through unchanged.
    GetDlgItem(Chart::Difference)->ShowWindow(type == kTypeFuture && symbol.GetSubType() != kSubSpread);
    GetDlgItem(Chart::OddDifference)->ShowWindow(symbol.HasOddLotTradeTime());
    GetDlgItem(Chart::OddPrice)->ShowWindow(symbol.HasOddLotTradeTime());
}

void CTickChartPage::DoDataExchange(CDataExchange& dx)
{
    ExchangeChoice(dx, Chart::Style, options_.chart);
    ExchangeChoice(dx, Chart::Scale, options_.yScale);
    // The scale is exchanged first, because when saving the percentage must lie within 1 to 100
    // only for a fixed scale.
    if (!dx.IsSaving() || options_.yScale == TickChartOptions::Fixed) dx(Chart::Percent, options_.percent, {1, 100});
    ExchangeChoice(dx, Chart::Labels, options_.yLabel);
    ExchangeChoice(dx, Chart::LineColor, options_.lineColor);
    ExchangeChoice(dx, Chart::LineWidth, options_.lineWidth);
    dx(Chart::Benchmarks, options_.showBenchmark);
    dx(Chart::HighLow, options_.showMaxMinPrice);
    dx(Chart::Levels, options_.showCDP);
    dx(Chart::Average, options_.showAvgLine);
    dx(Chart::Indicator, options_.showInd);
    dx(Chart::Orders, options_.showMOPrice);
    dx(Chart::Alerts, options_.showAlertPrice);
    dx(Chart::OddDifference, options_.oddPriceDif);
    dx(Chart::OddPrice, options_.oddPrice);
    dx(Chart::Difference, options_.showPriceDiff);
    dx(Chart::Volume, hasVolume_);
    dx(Chart::Overlay, isOverlaid_);
    dx(Chart::MostVolume, options_.showMaxMinuteVol);
    ExchangeChoice(dx, Chart::VolumeScale, options_.volumeScale);
    ExchangeChoice(dx, Chart::VolumeColor, options_.subLineColor);
    EnableVolumeOptions();
}

void CTickChartPage::WriteTo(CModeData& settings)
{
    using enum TickChartOptions::VolumePlace;
    // hasVolume_ decides first: with the volume off, a ticked overlay box still gives NoVolume.
    options_.volume = !hasVolume_ ? NoVolume : isOverlaid_ ? VolumeOverlaid : VolumeBelow;
    options_.showMaxMinuteVol = options_.showMaxMinuteVol && hasVolume_;
    // Assigning through the base replaces the chart options alone and leaves the symbol, layout
    // and tabs in the settings as they are.
    static_cast<TickChartOptions&>(AsTick(settings)) = options_;
}

void CTickChartPage::EnableVolumeOptions()
{
    // Each control is switched by itself, as disabling one radio button does not affect the others
    // of its group.
    for (const auto option : {Chart::Overlay,
                              Chart::MostVolume,
                              Chart::VolumeScale,
                              Chart::Logarithmic,
                              Chart::VolumeColor,
                              Chart::VolumeBySteps})
        GetDlgItem(option)->EnableWindow(GetDlgItem(Chart::Volume)->GetCheck());
}

void CTickChartPage::ChooseFixedScale()
{
    // Setting a check from code does not clear the other radio buttons, so each one is set.
    // Entering the percent field thus selects the scale it belongs to.
    for (const auto scale : {Chart::Fixed, Chart::Scale, Chart::Limits, Chart::Automatic, Chart::Symmetric})
        GetDlgItem(scale)->SetCheck(scale.value == Chart::Fixed.value);
}

// --- The tabs

CTickAdvancedPage::CTickAdvancedPage()
    : CModePropertyPage(Advanced::Id), available_(this, Advanced::Available), selected_(this, Advanced::Selected)
{
    using Me = CTickAdvancedPage;
    On(Advanced::Add, &Me::OnAdd);
    On(Advanced::Remove, &Me::OnRemove);
    On(Advanced::Up, [this] { Move(-1); });
    On(Advanced::Down, [this] { Move(1); });
    On(Advanced::Available, LBN_DBLCLK, &Me::OnRowOpened);
    On(Advanced::Available, LBN_SELCHANGE, &Me::OnRowChosen);
    On(Advanced::Selected, LBN_SELCHANGE, &Me::OnRowChosen);
}

CTickAdvancedPage::~CTickAdvancedPage() = default;

void CTickAdvancedPage::InitControls()
{
    const CImageList pictures(bitmap::ListButtons);
    GetDlgItem(Advanced::Up)->SetBitmap(pictures.GetImage(kUpPicture));
    GetDlgItem(Advanced::Down)->SetBitmap(pictures.GetImage(kDownPicture));
}

void CTickAdvancedPage::ReadFrom(const CModeData& settings)
{
    const CTickModeData& page = AsTick(settings);
    selected_.ResetContent();
    // rotatePaneID gives the rows and their order, selectRotatePaneID the ticks: {5, 2, 7} with
    // {2, 7} shows three rows, the first unticked. If the former is empty, the ticked kinds alone
    // make up the list. Kinds without a name are left out, and so are missing from what WriteTo
    // stores.
    for (const int kind : page.rotatePaneID.empty() ? page.selectRotatePaneID : page.rotatePaneID) {
        if (!GetViewName(kind).empty())
            Insert(selected_.GetCount(), kind, std::ranges::count(page.selectRotatePaneID, kind) > 0);
    }
    FillAvailable();
}

void CTickAdvancedPage::WriteTo(CModeData& settings)
{
    CTickModeData& page = AsTick(settings);
    page.rotatePaneID = GetSelectedKinds();
    page.selectRotatePaneID.clear();
    for (int row = 0; row < selected_.GetCount(); ++row) {
        // rotatePaneID was just built from the same rows, so one index fits both.
        if (selected_.GetCheck(row)) page.selectRotatePaneID.push_back(page.rotatePaneID[row]);
    }
}

std::vector<int> CTickAdvancedPage::GetSelectedKinds() const
{
    std::vector<int> kinds;
    for (int row = 0; row < selected_.GetCount(); ++row)
        kinds.push_back(static_cast<int>(selected_.GetItemData(row)));
    return kinds;
}

// The cursor stays on its row, or else goes to the last one.
void CTickAdvancedPage::FillAvailable()
{
    const std::vector<int> selected = GetSelectedKinds();
    // Read before the box is emptied, which loses the cursor. If row 4 of five is taken away,
    // min(4, 3) selects the new last row; an empty box gets -1, no selection.
    const int row = std::max(available_.GetCurSel(), 0);
    available_.ResetContent();
    for (const int kind : GetViewKindOrder()) {
        const bool hasOwnPage = kind == tickview::BlockTrades || kind == tickview::CombinedBlockTrades;
        // The two kinds with a page of their own are offered only if system pages may be edited.
        // One that is already selected stays in the other list.
        if (std::ranges::count(selected, kind) == 0 && (!hasOwnPage || GetAppSettings().editsSystemPages))
            available_.AddString(GetViewName(kind), kind);
    }
    available_.SetCurSel(std::min(row, available_.GetCount() - 1));
    UpdateButtons();
}

void CTickAdvancedPage::Insert(int row, int kind, bool isTicked)
{
    selected_.InsertString(row, GetViewName(kind), kind);
    selected_.SetCheck(row, isTicked);
    selected_.SetCurSel(row);
}

void CTickAdvancedPage::OnAdd()
{
    const int row = available_.GetCurSel();
    if (row < 0) return;
    // The new tab goes below the cursor, or to row 0 when the cursor is -1. Insert then moves the
    // cursor onto it, so several added in turn keep their order.
    Insert(selected_.GetCurSel() + 1, static_cast<int>(available_.GetItemData(row)), true);
    FillAvailable();
}

void CTickAdvancedPage::OnRemove()
{
    const int row = selected_.GetCurSel();
    if (row < 0) return;
    selected_.DeleteString(row);
    // Removing the last of four rows selects row 2; removing the only row gives -1 and so disables
    // the buttons that need one.
    selected_.SetCurSel(std::min(row, selected_.GetCount() - 1));
    FillAvailable();
}

void CTickAdvancedPage::Move(int step)
{
    const int row = selected_.GetCurSel();
    if (row < 0 || row + step < 0 || row + step >= selected_.GetCount()) return;
    // Kind and tick are read before the row is deleted, since Insert has to build it anew.
    const int kind = GetSelectedKinds()[row];
    const bool isTicked = selected_.GetCheck(row);
    selected_.DeleteString(row);
    // Still valid after the deletion: moving row 1 of three down leaves two rows, and inserting at
    // 2 appends.
    Insert(row + step, kind, isTicked);
    UpdateButtons();
}

void CTickAdvancedPage::UpdateButtons()
{
    const int row = selected_.GetCurSel();
    GetDlgItem(Advanced::Add)->EnableWindow(available_.GetCurSel() >= 0);
    GetDlgItem(Advanced::Remove)->EnableWindow(row >= 0);
    GetDlgItem(Advanced::Up)->EnableWindow(row > 0);
    // The same limits as in Move: no way up from the first row and none down from the last.
    GetDlgItem(Advanced::Down)->EnableWindow(row >= 0 && row + 1 < selected_.GetCount());
}
