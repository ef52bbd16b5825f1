/*
 * Holds the pane's settings and moves them to and from the attributes of a page. Save and Load run
 * the same two Exchange templates, one with a storing and one with a loading way, so a name and
 * its default stand in one place for both directions. Load then repairs what it read: it takes
 * alert columns out of the trade lists, drops impossible widths and fills in missing sources. The
 * remaining methods keep listID in step with the user's choice and the stock manager.
 */
#include "alerts/pane/DUDModeData.h"

#include "alerts/list/AlertKinds.h"
#include "model/StoredValues.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<DUDModeData> record;

// Codes below 0 belong to alerts alone, which is how EraseAlertColumns tells them apart.
const std::vector<CString> kTradeFields = {"2", "3", "4", "5", "6", "7", "8", "9", "11"};
const std::vector<CString> kAlertFields = {"2", "3", "4", "6", "-1", "-8", "-3"};
const std::vector<int> kAllSources = {kStrategyAlerts, kOrdinaryAlerts};
constexpr int kStoredSpeed = 4; // of pages that name none
constexpr int kWidestColumn = 4'000;

// What a page without a choice of its own offers: every column that there is.
std::vector<CString> ListAllFields()
{
    std::vector<CString> fields = kTradeFields;
    for (int code = -1; code >= -9; --code)
        fields.push_back(std::to_string(code));
    return fields;
}

void EraseAlertColumns(std::vector<CString>& fields)
{
    std::erase_if(fields, [](const CString& field) { return ToInt(field) < 0; });
}

// Settings is a const DUDModeData when saving and a mutable one when loading, so a new setting
// needs one line here and not two.
template <class Settings, class Way>
void ExchangeContent(Settings& settings, const Way& way)
{
    way.Choice("ShowTitle", settings.showTitle, true);
    way.Choice("LockSymbol", settings.lockSymbol, false);
    way.Choice("Column", settings.column, 1);
    way.Choice("Type", settings.type, DUDModeData::kTable);
    way.Choice("UIType", settings.uiType, DUDModeData::kAlerts);
    way.Value("SortField", settings.sortField, DUDModeData::kByTime);
    way.Choice("StockList", settings.stockList, 0);
    way.Choice("TitleList", settings.titleList, 0);
}

template <class Settings, class Way>
void ExchangeColumns(Settings& settings, const Way& way)
{
    const Way view = way.OfView();
    way.Value("ShowMsg", settings.showMsg, {1, 1, 1});
    way.Value("ShowField", settings.showField, std::vector<int>(DUDModeData::kMostColumns, 1));
    way.Choice("ShowHeader", settings.showHeader, true);
    way.Choice("ShowUpDownSymbol", settings.showUpDownSymbol, true);
    way.Choice("ShowSymbolIDField", settings.showSymbolIDField, true);
    way.Choice("ShowSymbolnNameField", settings.showSymbolNameField, true);
    way.Value("SelectField", settings.selectField, ListAllFields());
    // While loading, each list falls back on one read just before it, so the order of these four
    // lines matters: a page with nothing but SelectField gets the same columns in all four.
    way.Value("CheckField", settings.checkField, settings.selectField);
    way.Value("AlertSelectField", settings.alertSelectField, settings.selectField);
    way.Value("AlertCheckField", settings.alertCheckField, settings.alertSelectField);
    way.Value("NameField", settings.nameField, 0);
    way.Choice("FilterProd", settings.filterProd, false);
    view.Value("FirstCol", settings.firstCol, -1);
    // The default is the present value, so a page without widths leaves them as they are.
    view.Value("ColumnWidth", settings.columnWidth, settings.columnWidth);
    way.Value("AutoCol", settings.autoCol, true);
    way.Value("TriggerSource", settings.triggerSource, {});
    view.Value("SortColumn", settings.sortColumn, DUDModeData::kNoColumn);
}
} // namespace

// columnWidth starts as 21 zeros, showField as 21 ones.
DUDModeData::DUDModeData()
    : showField(kMostColumns, 1), selectField(kTradeFields), checkField(kTradeFields), alertSelectField(kAlertFields),
      alertCheckField(kAlertFields), columnWidth(kMostColumns), triggerSource(kAllSources)
{
}

// The speed of the ticker stands between the two.
bool DUDModeData::Save(CAttrSet& element, int) const
{
    if (init) element.SetView("ListID", listID);
    SaveChoices(element);
    ExchangeContent(*this, CStoringWay(element));
    element.SetAttr("MarqueeData", marquee.GetSpeed());
    ExchangeColumns(*this, CStoringWay(element));
    element.SetView("Ascending", static_cast<int>(sortState));
    return true;
}

bool DUDModeData::Load(CAttrSet& element, int)
{
    int speed = kStoredSpeed, state = 0;
    LoadChoices(element);
    element.GetOptionalAttr("ListID", listID, {});
    ExchangeContent(*this, CLoadingWay(element));
    element.GetOptionalAttr("MarqueeData", speed, kStoredSpeed);
    ExchangeColumns(*this, CLoadingWay(element));
    element.GetOptionalAttr("Ascending", state, 0);

    SetSpeed(speed);
    // Not before ExchangeColumns is done: the alert lists may have been filled from selectField
    // and need its negative codes.
    EraseAlertColumns(selectField);
    EraseAlertColumns(checkField);
    ResetColumnWidths();
    // A page with no source at all is taken to mean every source.
    if (triggerSource.empty()) triggerSource = kAllSources;
    // Numbers other than 1 and 2 become None; a plain cast would let them through as states that
    // have no name.
    sortState = state == 1 ? SortState::Descending : state == 2 ? SortState::Ascending : SortState::None;
    return true;
}

void DUDModeData::ResetColumnWidths()
{
    const auto isImpossible = [](int width) { return width < 0 || width > kWidestColumn; };
    // One bad entry discards all widths, since they count by position: 20 entries, or a single
    // 4001 among 21, give 21 zeros.
    if (std::ssize(columnWidth) != kMostColumns || std::ranges::any_of(columnWidth, isImpossible))
        columnWidth.assign(kMostColumns, 0);
}

void DUDModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks) return;
    stocks->GetSymbolListMgr()->AddSymbolList(listID, CKYSymbolListMgr::Add::Register);
    stocks->ResolveListID(listID);
}

void DUDModeData::ResetFonts()
{
    CModeData::ResetFonts();
    listID = {};
}

void DUDModeData::ApplyUserFlags()
{
    CModeData::ApplyUserFlags();
    if (!useUserList) listID = {};
}

void DUDModeData::SetParamHead(const CString& list)
{
    CListID wanted;
    // For "name|id" only what follows the bar is read. A text that is no list ID leaves the
    // present list in place.
    if (wanted.FromString(Mid(list, Find(list, "|") + 1))) listID = wanted;
}

std::vector<int> DUDModeData::GetAvailableSources() const
{
    std::vector<int> sources;
    // Filtered at each call and not stored, so a chosen source that is unavailable now stays
    // chosen. The order is that of triggerSource.
    std::ranges::copy_if(triggerSource, std::back_inserter(sources), IsAlertKindAvailable);
    return sources;
}
