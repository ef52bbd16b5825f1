/*
 * Keeps the settings of a pane that shows alerts or trades, and carries them to and from the
 * attributes of a stored page. Save leaves out a number of values that stand at their usual
 * setting and Load puts the same defaults back, so the two must change together. Load then mends
 * what it read: negative column codes leave the trade columns, impossible widths are reset and an
 * empty choice of sources becomes the full one. The list ID has a life of its own: a parameter can
 * replace it, and resetting the fonts or turning off the user list clears it.
 */
#include "alerts/pane/DUDModeData.h"

#include "alerts/list/AlertKinds.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<DUDModeData> record;

// These two lists are for settings made anew. A stored page that names no columns gets those of
// ListAllFields instead.
const std::vector<CString> kTradeFields = {"2", "3", "4", "5", "6", "7", "8", "9", "11"};
const std::vector<CString> kAlertFields = {"2", "3", "4", "6", "-1", "-8", "-3"};
const std::vector<int> kAllSources = {kStrategyAlerts, kOrdinaryAlerts};
constexpr int kStoredSpeed = 4; // of pages that name none
constexpr int kWidestColumn = 4'000;

// What a page without a choice of its own offers: every column that there is.
std::vector<CString> ListAllFields()
{
    // Nine trade columns and the codes -1 to -9 make 18 entries. The sign tells the two kinds
    // apart, and EraseAlertColumns relies on it.
    std::vector<CString> fields = kTradeFields;
    for (int code = -1; code >= -9; --code)
        fields.push_back(std::to_string(code));
    return fields;
}

void EraseAlertColumns(std::vector<CString>& fields)
{
    std::erase_if(fields, [](const CString& field) { return ToInt(field) < 0; });
}

// T is deduced from the value alone, so that a plain 1 or false can stand as the usual value of a
// member of another type.
template <class T>
void SetUnlessUsual(CAttrSet& element, const char* name, const T& value, const std::type_identity_t<T>& usual)
{
    if (value != usual) element.SetAttr(name, value);
}
} // namespace

// The round brackets matter: they make kMostColumns entries, while braces would make a list of the
// numbers named.
DUDModeData::DUDModeData()
    : showField(kMostColumns, 1), selectField(kTradeFields), checkField(kTradeFields), alertSelectField(kAlertFields),
      alertCheckField(kAlertFields), columnWidth(kMostColumns), triggerSource(kAllSources)
{
}

bool DUDModeData::Save(CAttrSet& element, int) const
{
    // Without init no ListID is written, and Load then falls back to an empty one.
    if (init) element.SetAttr("ListID", listID);
    SaveChoices(element);
    SetUnlessUsual(element, "ShowTitle", showTitle, true);
    SetUnlessUsual(element, "LockSymbol", lockSymbol, false);
    SetUnlessUsual(element, "Column", column, 1);
    SetUnlessUsual(element, "Type", type, kTable);
    SetUnlessUsual(element, "UIType", uiType, kAlerts);
    element.SetAttr("SortField", sortField);
    SetUnlessUsual(element, "StockList", stockList, 0);
    SetUnlessUsual(element, "TitleList", titleList, 0);
    element.SetAttr("MarqueeData", marquee.GetSpeed());

    element.SetAttr("ShowMsg", showMsg);
    element.SetAttr("ShowField", showField);
    SetUnlessUsual(element, "ShowHeader", showHeader, true);
    SetUnlessUsual(element, "ShowUpDownSymbol", showUpDownSymbol, true);
    SetUnlessUsual(element, "ShowSymbolIDField", showSymbolIDField, true);
    // Load asks for this key by the same spelling, so pages already stored depend on it.
    SetUnlessUsual(element, "ShowSymbolnNameField", showSymbolNameField, true);
    element.SetAttr("SelectField", selectField);
    element.SetAttr("CheckField", checkField);
    element.SetAttr("AlertSelectField", alertSelectField);
    element.SetAttr("AlertCheckField", alertCheckField);
    element.SetAttr("NameField", nameField);

    SetUnlessUsual(element, "FilterProd", filterProd, false);
    element.SetAttr("FirstCol", firstCol);
    element.SetAttr("ColumnWidth", columnWidth);
    element.SetAttr("AutoCol", autoCol);
    element.SetAttr("TriggerSource", triggerSource);
    element.SetAttr("SortColumn", sortColumn);
    element.SetAttr("Ascending", static_cast<int>(sortState));
    return true;
}

bool DUDModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    element.GetOptionalAttr("ListID", listID, {});
    element.GetOptionalAttr("UIType", uiType, kAlerts);
    element.GetOptionalAttr("ShowTitle", showTitle, true);
    element.GetOptionalAttr("LockSymbol", lockSymbol, false);
    element.GetOptionalAttr("Column", column, 1);
    element.GetOptionalAttr("Type", type, kTable);
    element.GetOptionalAttr("SortField", sortField, kByTime);
    element.GetOptionalAttr("StockList", stockList, 0);
    element.GetOptionalAttr("TitleList", titleList, 0);
    int speed = kStoredSpeed;
    element.GetOptionalAttr("MarqueeData", speed, kStoredSpeed);
    SetSpeed(speed);

    element.GetOptionalAttr("ShowMsg", showMsg, {1, 1, 1});
    element.GetOptionalAttr("ShowField", showField, std::vector<int>(kMostColumns, 1));
    element.GetOptionalAttr("ShowHeader", showHeader, true);
    element.GetOptionalAttr("ShowUpDownSymbol", showUpDownSymbol, true);
    element.GetOptionalAttr("ShowSymbolIDField", showSymbolIDField, true);
    element.GetOptionalAttr("ShowSymbolnNameField", showSymbolNameField, true);
    // The order counts here: each choice read serves as the default of the next one. A page that
    // names only SelectField thus has the same columns ticked and offered for alerts.
    element.GetOptionalAttr("SelectField", selectField, ListAllFields());
    element.GetOptionalAttr("CheckField", checkField, selectField);
    element.GetOptionalAttr("AlertSelectField", alertSelectField, selectField);
    element.GetOptionalAttr("AlertCheckField", alertCheckField, alertSelectField);
    // This comes after the alert columns have taken their defaults from selectField. Done sooner,
    // it would take the negative codes from them too.
    EraseAlertColumns(selectField);
    EraseAlertColumns(checkField);

    element.GetOptionalAttr("NameField", nameField, 0);
    element.GetOptionalAttr("FirstCol", firstCol, -1);
    // The present widths are their own default, so a page that names none keeps what the object
    // had.
    element.GetOptionalAttr("ColumnWidth", columnWidth, columnWidth);
    element.GetOptionalAttr("FilterProd", filterProd, false);
    element.GetOptionalAttr("AutoCol", autoCol, true);
    ResetColumnWidths();

    element.GetOptionalAttr("TriggerSource", triggerSource, {});
    if (triggerSource.empty()) triggerSource = kAllSources;

    int state = 0;
    element.GetOptionalAttr("SortColumn", sortColumn, kNoColumn);
    element.GetOptionalAttr("Ascending", state, 0);
    // In spite of the attribute's name, 1 reads as descending and 2 as ascending. Any other number
    // means no sorting.
    sortState = state == 1 ? SortState::Descending : state == 2 ? SortState::Ascending : SortState::None;
    return true;
}

void DUDModeData::ResetColumnWidths()
{
    const auto isImpossible = [](int width) { return width < 0 || width > kWidestColumn; };
    // One bad entry resets the whole row: a single width of 4001 or -1, or a missing column, sets
    // every width to 0.
    if (std::ssize(columnWidth) != kMostColumns || std::ranges::any_of(columnWidth, isImpossible))
        columnWidth.assign(kMostColumns, 0);
}

void DUDModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks) return;
    // The list is registered before its ID is resolved. Without a stock manager both steps are
    // left out.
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
    // Only what follows the bar is parsed, and into a local ID, so that text which can't be read
    // leaves the present list as it was.
    if (wanted.FromString(Mid(list, Find(list, "|") + 1))) listID = wanted;
}

bool DUDModeData::HasSameColumns(const DUDModeData& other) const
{
    return GetColumnList() == other.GetColumnList() && nameField == other.nameField &&
           showSymbolIDField == other.showSymbolIDField && showSymbolNameField == other.showSymbolNameField;
}

std::vector<int> DUDModeData::GetAvailableSources() const
{
    std::vector<int> sources;
    // The stored choice isn't touched, so a source that is unavailable now comes back when it is
    // available again. The result can be empty.
    std::ranges::copy_if(triggerSource, std::back_inserter(sources), IsAlertKindAvailable);
    return sources;
}
