/*
 * Holds a quote table's settings in memory and carries them to and from a page's attributes. Save
 * and Load mirror each other through pairs of helpers, and many values at their default are left
 * out when saving and filled in again when loading. Load passes numbers through the same limits as
 * the setters, so that a damaged page still gives a table that can be drawn. Lists, titles and
 * symbol types are looked up in the stock manager, which is asked for at each use and may be null;
 * the settings then stay as they are or the symbol counts as unknown.
 */
#include "quote/QuoteModeData.h"

#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CQuoteModeData> record;

// Symbols of this type are refused by SetSymbol and AcceptsSymbol. AcceptsSymbol also uses the
// number in place of an unknown type, so that both cases fail in one comparison.
constexpr int kTypeWithoutQuote = 5;

// Empty means that the type is unknown, either because there is no stock manager or because the
// lookup failed. Callers can't tell these apart, and each decides for itself what unknown means.
std::optional<int> FindSymbolType(const CString& symbol)
{
    int type = 0;
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks || !stocks->LookUpSymbolGetInt(symbolfield::Type, symbol, {}, type)) return {};
    return type;
}

// An unknown number is the usual value.
template <class Enum>
Enum ToEnum(int number, Enum usual, Enum last)
{
    // The usual value is also the lower bound, so it must be the smallest enumerator, and the
    // numbers up to the last must have no gaps. For GridAlign, 1 to 2, a stored 0 or 7 becomes
    // Left and 2 stays Right.
    return number >= static_cast<int>(usual) && number <= static_cast<int>(last) ? static_cast<Enum>(number) : usual;
}

// The type follows from the default: -1 reads an int. A default written as {} tells the compiler
// nothing, so such calls must name the type themselves.
template <class T>
T GetOptional(const CAttrSet& element, const CString& name, const T& missing)
{
    T value{};
    element.GetOptionalAttr(name, value, missing);
    return value;
}

// What is left out here comes back as the loader's default, so the usual value must equal the one
// that the matching Load function gives for a missing attribute. Change one without the other and
// old settings silently turn into something else.
template <class T>
void SetUnlessUsual(CAttrSet& element, const CString& name, const T& value, const T& usual = {})
{
    if (value != usual) element.SetAttr(name, value);
}

void SaveSignals(CAttrSet& element, const CQuoteModeData::Signals& signals)
{
    SetUnlessUsual(element, "CheckedAlertID", signals.checkedAlertID);
    SetUnlessUsual(element, "SelectAlertID", signals.selectAlertID);
    SetUnlessUsual(element, "AlertCondition", FormatFieldListSpecs(signals.alertCondition));
    SetUnlessUsual(element, "ShowMessageField", signals.showMessageField);
}

void LoadSignals(const CAttrSet& element, CQuoteModeData::Signals& signals)
{
    element.GetOptionalAttr("SignalCue", signals.cue, false);
    element.GetOptionalAttr("CheckedAlertID", signals.checkedAlertID, {});
    element.GetOptionalAttr("SelectAlertID", signals.selectAlertID, {});
    // The conditions are stored as one text, which SaveSignals makes with FormatFieldListSpecs. A
    // page without it is parsed as an empty text.
    signals.alertCondition = ParseFieldListSpecs(GetOptional<CString>(element, "AlertCondition", {}));
    element.GetOptionalAttr("ShowMessageField", signals.showMessageField, false);
}

void SaveWarrants(CAttrSet& element, const CQuoteModeData::Warrants& warrants)
{
    const CQuoteModeData::Warrants usual;
    // Case doesn't count here: "tse.tw" equals the default, isn't written, and is "TSE.TW" after
    // loading. The defaults come from a fresh Warrants, as in LoadWarrants, so both sides change
    // together.
    if (CompareNoCase(warrants.baseSymbol, usual.baseSymbol) != 0) element.SetAttr("BaseSymbol", warrants.baseSymbol);
    SetUnlessUsual(element, "BasePrice", warrants.basePrice, usual.basePrice);
    SetUnlessUsual(element, "Volatility", warrants.volatility, usual.volatility);
    SetUnlessUsual(element, "HoldDays", warrants.holdDays, usual.holdDays);
    SetUnlessUsual(element, "WrtChartType", warrants.chartType);
    SetUnlessUsual(element, "WrtActiveID", warrants.activeID);
    SetUnlessUsual(element, "SWWarrantSymbolID", warrants.searchSymbolID);
    SetUnlessUsual(element, "SWWarrantSymbolListID", warrants.searchListID);
    SetUnlessUsual(element, "SWWarrantTab", warrants.searchTab);
    SetUnlessUsual(element, "SSWarrantUpdateType", warrants.searchUpdateType);
}

void LoadWarrants(const CAttrSet& element, CQuoteModeData::Warrants& warrants)
{
    const CQuoteModeData::Warrants usual;
    element.GetOptionalAttr("BaseSymbol", warrants.baseSymbol, usual.baseSymbol);
    element.GetOptionalAttr("BasePrice", warrants.basePrice, usual.basePrice);
    element.GetOptionalAttr("Volatility", warrants.volatility, usual.volatility);
    element.GetOptionalAttr("HoldDays", warrants.holdDays, usual.holdDays);
    element.GetOptionalAttr("WrtChartType", warrants.chartType, 0);
    element.GetOptionalAttr("WrtActiveID", warrants.activeID, {});
    element.GetOptionalAttr("SWWarrantSymbolID", warrants.searchSymbolID, {});
    element.GetOptionalAttr("SWWarrantSymbolListID", warrants.searchListID, {});
    element.GetOptionalAttr("SWWarrantTab", warrants.searchTab, 0);
    element.GetOptionalAttr("SSWarrantUpdateType", warrants.searchUpdateType, 0);
}

void SaveFilter(CAttrSet& element, const CQuoteModeData::Filter& filter)
{
    // These are written even at their defaults, unlike the warrants' settings.
    element.SetAttr("TFXCustShowType", filter.showType);
    element.SetAttr("TFXCust_Filter_ContractDate", filter.contractDate);
    element.SetAttr("TFXCust_Filter_BuySell", filter.buySell);
    element.SetAttr("TFXCust_Filter_Broker", filter.broker);
}

void LoadFilter(const CAttrSet& element, CQuoteModeData::Filter& filter)
{
    // The default is -1 rather than 0, because FindsItsList takes 0 and 1 for a filter that
    // supplies the list.
    element.GetOptionalAttr("TFXCustShowType", filter.showType, CQuoteModeData::Filter().showType);
    element.GetOptionalAttr("TFXCust_Filter_ContractDate", filter.contractDate, 0);
    element.GetOptionalAttr("TFXCust_Filter_BuySell", filter.buySell, 0);
    element.GetOptionalAttr("TFXCust_Filter_Broker", filter.broker, 0);
}
} // namespace

CQuoteModeData::CQuoteModeData() = default;
CQuoteModeData::~CQuoteModeData() = default;
CQuoteModeData::CQuoteModeData(const CQuoteModeData&) = default;
CQuoteModeData& CQuoteModeData::operator=(const CQuoteModeData&) = default;

// The cast is unchecked, so the source must really be a CQuoteModeData. The whole state is copied,
// including what pages don't store, such as the symbol remembered for CheckSymbol.
void CQuoteModeData::CopyFrom(const CModeData& source) { *this = static_cast<const CQuoteModeData&>(source); }

// --- In pages

bool CQuoteModeData::Save(CAttrSet& element, int) const
{
    // Without init the page gets neither the choices nor the list, title and symbol; Load then
    // reads these three as empty. The table's own settings below are written either way.
    if (init) {
        SaveChoices(element);
        element.SetAttr("ListID", listID_);
        element.SetAttr("TitleListID", titleListID_);
        element.SetAttr("ActiveSymbolID", activeSymbolID_);
    }
    SaveTable(element);
    SetUnlessUsual(element, "GroupType", groupType_);
    SetUnlessUsual(element, "GroupID", groupID_);
    SetUnlessUsual(element, "SelectedGroup", selectedGroup_);
    SaveSignals(element, signals);
    SaveWarrants(element, warrants);
    SaveFilter(element, filter);
    return true;
}

void CQuoteModeData::SaveTable(CAttrSet& element) const
{
    element.SetAttr("ShowTitle", showTitle_);
    element.SetAttr("ShowSubTitle", showSubTitle_);
    element.SetAttr("SubTitleCnt", subTitleCnt_);
    element.SetAttr("LockSymbol", lockSymbol_);
    element.SetAttr("LockGroup", lockGroup_);
    element.SetAttr("Row", row_);
    element.SetAttr("Column", column_);
    element.SetAttr("CycleMode", cycleMode_);
    element.SetAttr("PartialSort", partialSort_);
    // While the flag is set the attribute is missing, and LoadTable then keeps the widths that the
    // loading object already has.
    if (!autoWidthPending_) element.SetAttr("ColumnWidth", columnWidths_);
    element.SetAttr("SortColumn", sortColumn_);
    element.SetAttr("Ascending", static_cast<int>(sortState_));
    element.SetAttr("CycleTime", cycleTime_);
    element.SetAttr("SortIdxInList", sortIdxInList_);
    element.SetAttr("SortIdx", sortIdx_);
    element.SetAttr("FirstCol", firstCol_);
    element.SetAttr("ScreenStart", screenStart_);
    element.SetAttr("GridAlign", static_cast<int>(gridAlign_));
    element.SetAttr("ShowHeader", showHeader_);
    element.SetAttr("ShowUpDownSymbol", showUpDownSymbol_);
    element.SetAttr("ShowSuttle", showSuttle_);
    element.SetAttr("ShowCursor", isCursorHidden_); // stored pages mean the opposite of the name
    SetUnlessUsual(element, "BkCue", bkCue_);
    SetUnlessUsual(element, "ShowType", static_cast<int>(showType_), static_cast<int>(ShowType::Table));
}

bool CQuoteModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    element.GetOptionalAttr("ListID", listID_, {});
    element.GetOptionalAttr("TitleListID", titleListID_, {});
    element.GetOptionalAttr("ActiveSymbolID", activeSymbolID_, {});
    // Remembers whether the page had a symbol. SetSymbol changes only the active one, so
    // CheckSymbol can still tell later what was stored.
    loadedSymbolID_ = activeSymbolID_;
    LoadTable(element);
    SetGroups(GetOptional<std::vector<CString>>(element, "GroupID", {}),
              GetOptional<std::vector<int>>(element, "GroupType", {}),
              GetOptional<std::vector<int>>(element, "SelectedGroup", {}));
    LoadSignals(element, signals);
    LoadWarrants(element, warrants);
    LoadFilter(element, filter);
    return element.IsComplete();
}

void CQuoteModeData::LoadTable(CAttrSet& element)
{
    int sortState = 0;
    element.GetAttr("ShowTitle", showTitle_);
    element.GetAttr("LockSymbol", lockSymbol_);
    element.GetAttr("Column", column_);
    element.GetAttr("CycleMode", cycleMode_);
    element.GetAttr("SortColumn", sortColumn_);
    element.GetAttr("Ascending", sortState);
    element.GetAttr("CycleTime", cycleTime_);

    element.GetOptionalAttr("ShowSubTitle", showSubTitle_, true);
    element.GetOptionalAttr("SubTitleCnt", subTitleCnt_, 0);
    // A page without this attribute loads as locked, although a newly made object starts unlocked.
    element.GetOptionalAttr("LockGroup", lockGroup_, true);
    element.GetOptionalAttr("PartialSort", partialSort_, true);
    element.GetOptionalAttr("SortIdxInList", sortIdxInList_, {});
    element.GetOptionalAttr("SortIdx", sortIdx_, {});
    element.GetOptionalAttr("ShowHeader", showHeader_, true);
    element.GetOptionalAttr("ShowUpDownSymbol", showUpDownSymbol_, true);
    element.GetOptionalAttr("ShowSuttle", showSuttle_, true);
    element.GetOptionalAttr("ShowCursor", isCursorHidden_, false);
    element.GetOptionalAttr("BkCue", bkCue_, false);

    // Numbers go through the setters to be brought into range: a stored Column of 9 becomes 5 and
    // 0 becomes 1. The column count and cycle time were read straight into their fields above, so
    // they are passed through once more.
    SetRow(GetOptional(element, "Row", 1));
    SetColumn(column_);
    SetCycleTime(cycleTime_);
    firstCol_ = std::max(GetOptional(element, "FirstCol", -1), -1);
    // Only the lower end can be checked here, as the number of rows isn't known while loading.
    screenStart_ = std::max(GetOptional(element, "ScreenStart", 0), 0);
    sortState_ = ToEnum(sortState, SortState::None, SortState::Ascending);
    gridAlign_ = ToEnum(GetOptional(element, "GridAlign", 0), GridAlign::Left, GridAlign::Right);
    showType_ = ToEnum(GetOptional(element, "ShowType", 0), ShowType::Table, ShowType::WarrantSearch);
    columnWidths_ = GetOptional(element, "ColumnWidth", columnWidths_);
    const auto isImpossible = [](int width) { return width < 0 || width > kWidestColumn; };
    // One bad width discards them all, as the table finds its widths itself when there are none.
    // {80, 5000, 60} becomes empty, while {80, 0, 60} stays, since 0 is allowed.
    if (std::ranges::any_of(columnWidths_, isImpossible)) columnWidths_.clear();
}

bool CQuoteModeData::FindsItsList() const
{
    // Both warrant kinds lie above Table in the enum, so a new kind placed after them would count
    // here too. The default filter of -1 leaves a plain table with the list that was chosen.
    return showType_ > ShowType::Table || filter.showType == 0 || filter.showType == 1;
}

// Defaults are for all tables, whatever stands around that from which they come.
void CQuoteModeData::KeepKind(const CQuoteModeData& former)
{
    showType_ = former.showType_;
    warrants = former.warrants;
    filter = former.filter;
}

// --- Defaults

void CQuoteModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks) return;
    // The list is registered before it is resolved. The title is replaced only when the stock
    // manager doesn't have it, so a valid choice survives.
    stocks->GetSymbolListMgr()->AddSymbolList(listID_, CKYSymbolListMgr::Add::Register);
    stocks->ResolveListID(listID_);
    if (!stocks->HasTitle(titleListID_)) stocks->GetDefaultTitleID(titleListID_);
}

void CQuoteModeData::ResetFonts()
{
    CModeData::ResetFonts();
    // An object with default values stands for the former one, which makes this a plain table with
    // no filter and the usual warrant settings.
    KeepKind({});
    listID_ = {};
    if (CStockMgr* const stocks = GetStockMgr()) stocks->GetDefaultTitleID(titleListID_);
}

void CQuoteModeData::ApplyUserFlags()
{
    CModeData::ApplyUserFlags();
    if (!useUserList) listID_ = {};
    if (!titleListID_.starts_with('_')) titleListID_.clear(); // a set of his own, which others lack
    // Without widths the table measures its columns anew, which it must do when the title set was
    // just dropped.
    columnWidths_.clear();
    firstCol_ = 1;
}

// Links may put a name and "|" before the list.
void CQuoteModeData::SetParamHead(const CString& list)
{
    // The + 1 skips the bar, and when there is none it makes the text start at 0, so a bare list
    // works too. Parsing goes into a local, so that a text that can't be read leaves the present
    // list alone.
    CListID wanted;
    if (wanted.FromString(Mid(list, Find(list, "|") + 1))) listID_ = wanted;
}

// --- List, columns and symbol

const CListID& CQuoteModeData::ResolveListID()
{
    if (CStockMgr* const stocks = GetStockMgr()) stocks->ResolveListID(listID_);
    return listID_;
}

void CQuoteModeData::RefreshListIDName()
{
    CKYSymbolList list;
    CStockMgr* const stocks = GetStockMgr();
    // Only the customer's own lists carry a name and members with them. If the list can't be
    // found, the name and members already held stay.
    if (!stocks || listID_.GetType() != kListUser) return;
    if (stocks->GetSymbolListMgr()->GetSymbolList(listID_.GetID(), list, kListUser))
        listID_.SetNameAndList(list.name, Join(list.lines, ","));
}

bool CQuoteModeData::GetTitleID(CString& title) const
{
    // The answer is true even when the title is empty, unlike GetSymbol, which refuses an empty
    // symbol.
    title = titleListID_;
    return true;
}

bool CQuoteModeData::GetSymbol(CString& symbol) const
{
    if (activeSymbolID_.empty()) return false;
    symbol = activeSymbolID_;
    return true;
}

bool CQuoteModeData::SetSymbol(const CString& symbol, Symbol how)
{
    const std::optional<int> type = FindSymbolType(symbol);
    // A known type decides alone: 5 is refused, any other taken. An unknown one is refused only
    // under Symbol::Check, so other callers can set a symbol before it can be looked up.
    if (type ? *type == kTypeWithoutQuote : how == Symbol::Check) return false;
    activeSymbolID_ = symbol;
    return true;
}

bool CQuoteModeData::AcceptsSymbol(const CString& symbol) const
{
    // Stricter than SetSymbol: an unknown symbol is turned down whatever the circumstances.
    return FindSymbolType(symbol).value_or(kTypeWithoutQuote) != kTypeWithoutQuote;
}

void CQuoteModeData::CheckSymbol()
{
    // Goes by what Load found, not by the present symbol, so one set since then is cleared too if
    // the page had none.
    if (loadedSymbolID_.empty()) activeSymbolID_.clear();
}

void CQuoteModeData::SetGroups(std::vector<CString> ids, std::vector<int> types, std::vector<int> selected)
{
    // A group needs both an id and a type, so the shorter vector sets the limit. With three ids
    // and two types, a selection of {-1, 0, 2} becomes {0}. It must be filtered before the vectors
    // are moved away only in that count is taken from them first.
    const auto count = std::min(std::ssize(ids), std::ssize(types));
    std::erase_if(selected, [count](int group) { return group < 0 || group >= count; });
    groupID_ = std::move(ids);
    groupType_ = std::move(types);
    selectedGroup_ = std::move(selected);
}

// --- Grids, columns and rows

void CQuoteModeData::SetRow(int rows) { row_ = std::clamp(rows, 1, kMostGrids); }
void CQuoteModeData::SetColumn(int columns) { column_ = std::clamp(columns, 1, kMostGrids); }
void CQuoteModeData::SetCycleTime(int seconds)
{
    cycleTime_ = std::clamp(seconds, rotation::kShortest, rotation::kLongest);
}

// Zeros leave the widths for the table to find, and the count makes room for SetColumnWidth, which
// never adds a column.
void CQuoteModeData::ResetColumnWidths(int count) { columnWidths_.assign(std::max(count, 0), 0); }

void CQuoteModeData::SetColumnWidth(int column, int width)
{
    if (column >= 0 && column < GetColumnWidthCount()) columnWidths_[column] = std::clamp(width, 0, kWidestColumn);
}

void CQuoteModeData::SetSort(int field, SortState state)
{
    sortColumn_ = field;
    sortState_ = state;
}

void CQuoteModeData::SyncBuiltInAlertIDs() { ApplyConditionAlertIDs(signals.checkedAlertID, signals.alertCondition); }
