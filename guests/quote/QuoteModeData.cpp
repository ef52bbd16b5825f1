/*
 * Loads, stores and repairs the settings of a quote table. The Exchange templates name each stored
 * value once and serve both directions: the way object passed in decides whether a value is read
 * or written. Load ends with Mend, which brings numbers from a page into range before the table
 * uses them, and the setters clamp in the same manner. Lists, title sets and symbol types are
 * looked up in the stock manager; where there is none, those steps are skipped or the type counts
 * as unknown.
 */
#include "quote/QuoteModeData.h"

#include "model/StoredValues.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CQuoteModeData> record;

constexpr int kTypeWithoutQuote = 5;

// Empty means that the type is unknown, which is not the same as type 0. SetSymbol lets such a
// symbol pass unless it is told to check, while AcceptsSymbol refuses it.
std::optional<int> FindSymbolType(const CString& symbol)
{
    int type = 0;
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks || !stocks->LookUpSymbolGetInt(field::Type, symbol, {}, type)) return {};
    return type;
}

// What is none of the choices becomes the first.
template <class Enum>
Enum OrUsual(Enum value, Enum usual, Enum last)
{
    // The test relies on enumerators that follow each other without gaps. A stored GridAlign of 0
    // or 3 becomes Left, and 2 stays Right.
    return value >= usual && value <= last ? value : usual;
}

// --- The values of these in pages, for both ways

template <class Settings, class Way>
void ExchangeSignals(Settings& signals, const Way& way)
{
    if constexpr (Way::kLoads) way.Value("SignalCue", signals.cue, false);
    way.Choice("CheckedAlertID", signals.checkedAlertID, {});
    way.Choice("SelectAlertID", signals.selectAlertID, {});
    // The conditions travel as text. Storing needs only the formatted copy; loading parses back
    // what the way has put into it. The assignment must stay behind kLoads, because Save passes
    // const settings and it would not compile for them.
    CString conditions = FormatFieldListSpecs(signals.alertCondition);
    way.Choice("AlertCondition", conditions, {});
    if constexpr (Way::kLoads) signals.alertCondition = ParseFieldListSpecs(conditions);
    way.Choice("ShowMessageField", signals.showMessageField, false);
}

template <class Settings, class Way>
void ExchangeWarrants(Settings& warrants, const Way& way)
{
    // The defaults are read from a fresh object, so that they stand only in the class.
    const CQuoteModeData::Warrants usual;
    const Way view = way.OfView();
    way.Choice("BaseSymbol", warrants.baseSymbol, usual.baseSymbol);
    way.Choice("BasePrice", warrants.basePrice, usual.basePrice);
    way.Choice("Volatility", warrants.volatility, usual.volatility);
    way.Choice("HoldDays", warrants.holdDays, usual.holdDays);
    view.Choice("WrtChartType", warrants.chartType, 0);
    view.Choice("WrtActiveID", warrants.activeID, {});
    view.Choice("SWWarrantSymbolID", warrants.searchSymbolID, {});
    view.Choice("SWWarrantSymbolListID", warrants.searchListID, {});
    view.Choice("SWWarrantTab", warrants.searchTab, 0);
    view.Choice("SSWarrantUpdateType", warrants.searchUpdateType, 0);
}

template <class Settings, class Way>
void ExchangeFilter(Settings& filter, const Way& way)
{
    const Way view = way.OfView();
    // The default is -1, which FindsItsList does not count as a filter; 0 and 1 it does.
    way.Value("TFXCustShowType", filter.showType, CQuoteModeData::Filter().showType);
    view.Value("TFXCust_Filter_ContractDate", filter.contractDate, 0);
    view.Value("TFXCust_Filter_BuySell", filter.buySell, 0);
    view.Value("TFXCust_Filter_Broker", filter.broker, 0);
}
} // namespace

CQuoteModeData::CQuoteModeData() = default;
CQuoteModeData::~CQuoteModeData() = default;
CQuoteModeData::CQuoteModeData(const CQuoteModeData&) = default;
CQuoteModeData& CQuoteModeData::operator=(const CQuoteModeData&) = default;

// The cast is not checked: the source has to be a CQuoteModeData.
void CQuoteModeData::CopyFrom(const CModeData& source) { *this = static_cast<const CQuoteModeData&>(source); }

// --- In pages

template <class Settings, class Way>
void CQuoteModeData::Exchange(Settings& settings, const Way& way)
{
    const Way view = way.OfView();
    // Loading always reads these three. Storing leaves them out while init is false, so that a
    // table which has not got its list yet does not write an empty one.
    if (Way::kLoads || settings.init) {
        view.Value("ListID", settings.listID_, {});
        way.Value("TitleListID", settings.titleListID, {});
        view.Value("ActiveSymbolID", settings.activeSymbolID_, {});
    }
    ExchangeTable(settings, way);
    way.Choice("GroupType", settings.groupType_, {});
    way.Choice("GroupID", settings.groupID_, {});
    way.Choice("SelectedGroup", settings.selectedGroup_, {});
    ExchangeSignals(settings.signals, way);
    ExchangeWarrants(settings.warrants, way);
    ExchangeFilter(settings.filter, way);
}

template <class Settings, class Way>
void CQuoteModeData::ExchangeTable(Settings& settings, const Way& way)
{
    const Way view = way.OfView();
    way.Needed("ShowTitle", settings.showTitle);
    way.Value("ShowSubTitle", settings.showSubTitle, true);
    view.Value("SubTitleCnt", settings.subTitleCnt, 0);
    way.Needed("LockSymbol", settings.lockSymbol);
    way.Value("LockGroup", settings.lockGroup, true);
    way.Value("Row", settings.row_, 1);
    way.Needed("Column", settings.column_);
    way.Needed("CycleMode", settings.cycleMode);
    way.Value("PartialSort", settings.partialSort, true);
    if (Way::kLoads || !settings.autoWidthPending) view.Choice("ColumnWidth", settings.columnWidths_, {});
    way.Needed("SortColumn", settings.sortColumn);
    way.Needed("Ascending", settings.sortState);
    way.Needed("CycleTime", settings.cycleTime_);
    view.Value("SortIdxInList", settings.sortIdxInList, {});
    view.Value("SortIdx", settings.sortIdx, {});
    view.Value("SortedSymbols", settings.sortedSymbols, {});
    view.Value("FirstCol", settings.firstCol, -1);
    view.Value("ScreenStart", settings.screenStart, 0);
    view.Value("GridAlign", settings.gridAlign, GridAlign::Left);
    way.Value("ShowHeader", settings.showHeader, true);
    way.Value("ShowUpDownSymbol", settings.showUpDownSymbol, true);
    way.Value("ShowSuttle", settings.showSuttle, true);
    way.Value("ShowCursor", settings.isCursorHidden, false); // stored pages mean the opposite of the name
    way.Choice("BkCue", settings.bkCue, false);
    way.Choice("ShowType", settings.showType, ShowType::Table);
}

bool CQuoteModeData::Save(CAttrSet& element, int) const
{
    if (init) SaveChoices(element);
    Exchange(*this, CStoringWay(element));
    return true;
}

bool CQuoteModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    Exchange(*this, CLoadingWay(element));
    // Kept apart from the active symbol, which may change later, so that CheckSymbol can still
    // tell whether the page had one.
    loadedSymbolID_ = activeSymbolID_;
    // Runs before the result is known, so the numbers are in range even when Load returns false.
    Mend();
    return element.IsComplete();
}

void CQuoteModeData::Mend()
{
    // A group is a pair from two arrays that may differ in length in a page, so only the common
    // part counts. With 3 IDs and 2 types, a selection of 0, 2 and -1 shrinks to 0. GetGroups
    // indexes both arrays without a check and depends on this.
    const auto groupCount = std::min(std::ssize(groupID_), std::ssize(groupType_));
    std::erase_if(selectedGroup_, [groupCount](int group) { return group < 0 || group >= groupCount; });
    // Passing a value through its own setter clamps it: 0 rows become 1, and 9 become 5.
    SetRow(row_);
    SetColumn(column_);
    SetCycleTime(cycleTime_);
    firstCol = std::max(firstCol, -1);
    screenStart = std::max(screenStart, 0);
    sortState = OrUsual(sortState, SortState::None, SortState::Ascending);
    gridAlign = OrUsual(gridAlign, GridAlign::Left, GridAlign::Right);
    showType = OrUsual(showType, ShowType::Table, ShowType::WarrantSearch);
    // One impossible width discards them all, since a table without widths measures every column
    // itself.
    const auto isImpossible = [](int width) { return width < 0 || width > kWidestColumn; };
    if (std::ranges::any_of(columnWidths_, isImpossible)) columnWidths_.clear();
}

bool CQuoteModeData::FindsItsList() const
{
    // Both warrant types lie above Table and always find their list. A plain table does so only
    // with filter type 0 or 1.
    return showType > ShowType::Table || filter.showType == 0 || filter.showType == 1;
}

// Defaults are for all tables, whatever stands around that from which they come.
void CQuoteModeData::KeepKind(const CQuoteModeData& former)
{
    showType = former.showType;
    warrants = former.warrants;
    filter = former.filter;
}

// --- Defaults

void CQuoteModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks) return;
    // Registering comes first, because ResolveListID may point listID_ at another list.
    stocks->GetSymbolListMgr()->AddSymbolList(listID_, CKYSymbolListMgr::Add::Register);
    stocks->ResolveListID(listID_);
    if (!stocks->HasTitle(titleListID)) stocks->GetDefaultTitleID(titleListID);
}

void CQuoteModeData::ResetFonts()
{
    CModeData::ResetFonts();
    // An object with nothing but defaults serves as the former one, which resets type, warrants
    // and filter together.
    KeepKind({});
    listID_ = {};
    if (CStockMgr* const stocks = GetStockMgr()) stocks->GetDefaultTitleID(titleListID);
}

void CQuoteModeData::ApplyUserFlags()
{
    CModeData::ApplyUserFlags();
    if (!useUserList) listID_ = {};
    if (!titleListID.starts_with('_')) titleListID.clear(); // a set of his own, which others lack
    // Without widths, LoadTitle starts all columns at 0 and has them measured again.
    columnWidths_.clear();
    firstCol = 1;
}

// Links may put a name and "|" before the list.
void CQuoteModeData::SetParamHead(const CString& list)
{
    CListID wanted;
    // Of "a|b" this parses "b". Without a bar the search gives -1, and adding 1 takes the text
    // from its start. If it is no list ID, the settings stay unchanged.
    if (!wanted.FromString(Mid(list, Find(list, "|") + 1))) return;
    listID_ = wanted;
    ResolveListID();
    // This looks like a round trip, but SetGroups adds the group of the new list when none of the
    // present ones holds it.
    SetGroups(GetGroups());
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
    if (!stocks || listID_.GetType() != kListUser) return;
    // A list that the manager does not find keeps the name and members it had.
    if (stocks->GetSymbolListMgr()->GetSymbolList(listID_.GetID(), list, kListUser))
        listID_.SetNameAndList(list.name, Join(list.lines, ","));
}

bool CQuoteModeData::GetTitleID(CString& title) const
{
    title = titleListID;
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
    // A known type is refused only if it is the one without quotes, whatever the caller asks. An
    // unknown type is refused only under Symbol::Check.
    if (type ? *type == kTypeWithoutQuote : how == Symbol::Check) return false;
    activeSymbolID_ = symbol;
    return true;
}

bool CQuoteModeData::AcceptsSymbol(const CString& symbol) const
{
    // An unknown type is replaced by the one without quotes, so it is refused too.
    return FindSymbolType(symbol).value_or(kTypeWithoutQuote) != kTypeWithoutQuote;
}

void CQuoteModeData::CheckSymbol()
{
    if (loadedSymbolID_.empty()) activeSymbolID_.clear();
}

std::vector<ListGroup> CQuoteModeData::GetGroups() const
{
    std::vector<ListGroup> groups;
    // The indexes are valid because Mend removes the others after loading and SetGroups writes
    // only matching ones.
    for (const int index : selectedGroup_)
        groups.push_back({.kind = groupType_[index], .id = groupID_[index]});
    return groups;
}

void CQuoteModeData::SetGroups(std::vector<ListGroup> groups)
{
    const ListGroup own = ListGroup::Of(listID_);
    const bool isOffered = own.kind == kListUser || own.kind == kListHoldings || GetGroupTypeOfList(own.kind) != 0;
    const auto holdsList = [this](const ListGroup& group) { return group.Holds(listID_); };
    // An empty choice stays empty, since it means that nothing is restricted. Adding the own group
    // to it would hide all other lists.
    if (isOffered && !groups.empty() && std::ranges::none_of(groups, holdsList)) groups.push_back(own);

    groupID_.clear();
    groupType_.clear();
    selectedGroup_.clear();
    // The arrays are rebuilt from the argument, which is a copy, so the caller may pass what
    // GetGroups returned. Groups that were not selected disappear, and every remaining one is
    // selected: three groups give the selection 0, 1, 2.
    for (int index = 0; const ListGroup& group : groups) {
        groupID_.push_back(group.id);
        groupType_.push_back(group.kind);
        selectedGroup_.push_back(index++);
    }
}

// --- Grids, columns and rows

void CQuoteModeData::SetRow(int rows) { row_ = std::clamp(rows, 1, kMostGrids); }
void CQuoteModeData::SetColumn(int columns) { column_ = std::clamp(columns, 1, kMostGrids); }
void CQuoteModeData::SetCycleTime(int seconds)
{
    cycleTime_ = std::clamp(seconds, rotation::kShortest, rotation::kLongest);
}

// A width of 0 stands for a column that is still to be measured. A negative count gives no widths.
void CQuoteModeData::ResetColumnWidths(int count) { columnWidths_.assign(std::max(count, 0), 0); }

void CQuoteModeData::SetColumnWidth(int column, int width)
{
    // A column that is not there is ignored, so the count must be set by ResetColumnWidths first.
    // A width of 5000 becomes 4000.
    if (column >= 0 && column < GetColumnWidthCount()) columnWidths_[column] = std::clamp(width, 0, kWidestColumn);
}

void CQuoteModeData::SyncBuiltInAlertIDs() { ApplyConditionAlertIDs(signals.checkedAlertID, signals.alertCondition); }
