/*
 * Keeps the settings of an option chain as attributes of a page and answers questions about them.
 * Load takes the fields over much as the page has them, and getters such as GetView, GetStrikeGap
 * and GetFields bring odd values into range when asked, so callers that need a usable value go
 * through them. Save leaves out most attributes that have their usual value, and Load fills in the
 * same value for a missing one, so the two lists must change together. Load also remembers the
 * symbol of the page, on which CheckSymbol later decides.
 */
#include "market/options/OptionModeData.h"

#include "RvProxy/RvProxy.h"
#include "market/options/OptionProducts.h"
#include "menus/ModuleTypes.h"

namespace
{
const RuntimeClass<COptionModeData> record;

// The usual value takes no part in deducing T, so a caller may pass {} or an enumerator and it is
// converted to the type of the setting.
template <class T>
void SetUnless(CAttrSet& element, const char* name, const T& value, const std::type_identity_t<T>& usual)
{
    if (value != usual) element.SetAttr(name, value);
}

// The first symbol of "group kind,group,sub-group", by their names; empty when there is none.
CString FindFirstOfGroup(const CString& text)
{
    const std::vector<CString> names = Split(text, ",");
    // Without a kind or with fewer than three parts there is nothing to look up.
    if (names.size() < 3 || names[0].empty()) return {};
    const int kind = ToInt(names[0]);
    // Case does not count, and the first group of that name wins. An empty parent asks for the
    // groups at the top.
    const auto findKey = [&](const CString& parent, const CString& name) {
        for (const GroupInfo& group : RvGetSubGroup(kind, parent))
            if (CompareNoCase(group.name, name) == 0) return group.key;
        return CString();
    };
    const CString group = findKey({}, names[1]);
    // An unknown group must stop here: its empty key would search the top groups again and could
    // find a sub-group's name there.
    const CString subGroup = group.empty() ? CString() : findKey(group, names[2]);
    const std::vector<SymbolInfo> symbols =
        subGroup.empty() ? std::vector<SymbolInfo>() : RvGetGroupSymbol(kind, subGroup);
    return symbols.empty() ? CString() : symbols.front().id;
}
} // namespace

const std::vector<int>& COptionModeData::GetDefaultTitleIDs()
{
    // Static, because callers get a reference to it.
    static const std::vector<int> kUsual = {49, 50, 48, 78, 51, 52};
    return kUsual;
}

// The cast is unchecked, so the source must really be a COptionModeData.
void COptionModeData::CopyFrom(const CModeData& source) { *this = static_cast<const COptionModeData&>(source); }

// --- In pages

bool COptionModeData::Save(CAttrSet& element, int) const
{
    if (init) SaveChoices(element);
    // Written even when empty, because Load reads this one without a default.
    element.SetAttr("SymbolID", symbolID);
    SetUnless(element, "Type", type, ByMonth);
    SetUnless(element, "CycleMode", cycleMode, true);
    SetUnless(element, "CycleSec", cycleSec, 5);
    // The columns and widths are written whatever they hold; there is no comparison with the usual
    // ones.
    element.SetAttr("TitleID", titleID);
    element.SetAttr("CallGridColWidth", callGridColWidth);
    element.SetAttr("PutGridColWidth", putGridColWidth);
    element.SetAttr("SpreadQuoteGridColWidth", spreadQuoteGridColWidth);
    SetUnless(element, "ActiveItem", activeItem, {});
    SetUnless(element, "ScrollPosInfo", scrollPosInfo, {});
    SetUnless(element, "SortColumn", sortColumn, kNoField);
    SetUnless(element, "Call", call, true);
    SetUnless(element, "Ascending", ascending, Unsorted);
    SetUnless(element, "FirstCol", firstCol, -1);
    SetUnless(element, "GridAlign", gridAlign, AlignedLeft);
    SetUnless(element, "FitColumnWidth", fitColumnWidth, true);
    SetUnless(element, "ShowType", showType, TForm);
    SetUnless(element, "SpreadQuoteType", spreadQuoteType, BullCalls);
    SetUnless(element, "PriceSortType", priceSortType, Rising);
    SetUnless(element, "FieldType", fieldType, Fields);
    SetUnless(element, "ShowQuote", showQuote, false);
    SetUnless(element, "ShowArbitrage", showArbitrage, false);
    SetUnless(element, "CallProdID", callProdID, {});
    SetUnless(element, "PutProdID", putProdID, {});
    if (!separator.IsEmpty()) element.SetAttr("Separator", separator);
    SetUnless(element, "SymbolGroupInfo", symbolGroupInfo, {});
    element.SetAttr("PriceGapInfo", priceGapInfo);
    SetUnless(element, "SubGroupSel", subGroupSel, 0);
    return true;
}

bool COptionModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    element.GetAttr("SymbolID", symbolID);
    // Kept apart from symbolID, which SetSymbol and SetParamHead may change afterwards.
    loadedSymbolID_ = symbolID;
    element.GetOptionalAttr("Type", type, ByMonth);
    element.GetOptionalAttr("CycleMode", cycleMode, true);
    element.GetOptionalAttr("CycleSec", cycleSec, 5);
    // The usual columns stand in only for a missing attribute. A list that is there but has no
    // usable field is dealt with in GetFields.
    element.GetOptionalAttr("TitleID", titleID, GetDefaultTitleIDs());
    element.GetOptionalAttr("CallGridColWidth", callGridColWidth, {});
    element.GetOptionalAttr("PutGridColWidth", putGridColWidth, {});
    element.GetOptionalAttr("SpreadQuoteGridColWidth", spreadQuoteGridColWidth, {});
    element.GetOptionalAttr("ActiveItem", activeItem, {});
    element.GetOptionalAttr("ScrollPosInfo", scrollPosInfo, {});
    element.GetOptionalAttr("Call", call, true);
    element.GetOptionalAttr("SortColumn", sortColumn, kNoField);
    element.GetOptionalAttr("Ascending", ascending, Unsorted);
    element.GetOptionalAttr("FirstCol", firstCol, -1);
    element.GetOptionalAttr("GridAlign", gridAlign, AlignedLeft);
    element.GetOptionalAttr("FitColumnWidth", fitColumnWidth, true);
    element.GetOptionalAttr("ShowType", showType, TForm);
    element.GetOptionalAttr("SpreadQuoteType", spreadQuoteType, BullCalls);
    element.GetOptionalAttr("PriceSortType", priceSortType, Rising);
    element.GetOptionalAttr("FieldType", fieldType, Fields);
    element.GetOptionalAttr("ShowQuote", showQuote, false);
    element.GetOptionalAttr("ShowArbitrage", showArbitrage, false);
    element.GetOptionalAttr("CallProdID", callProdID, {});
    element.GetOptionalAttr("PutProdID", putProdID, {});
    element.GetOptionalAttr("Separator", separator, {});
    element.GetOptionalAttr("SymbolGroupInfo", symbolGroupInfo, {});
    element.GetOptionalAttr("PriceGapInfo", priceGapInfo, {});
    element.GetOptionalAttr("SubGroupSel", subGroupSel, 0);
    return element.IsComplete();
}

void COptionModeData::ApplyDefaultFonts()
{
    // A time beyond either end becomes the shortest, not the nearest: one above kLongestCycle also
    // falls to kShortestCycle. Unlike the getters below, this corrects the stored setting itself.
    if (cycleSec < kShortestCycle || cycleSec > kLongestCycle) cycleSec = kShortestCycle;
    CModeData::ApplyDefaultFonts();
}

// Widths belong to the fonts.
void COptionModeData::ApplyUserFlags()
{
    // The base goes first, so that useUserFont is read after it has applied its flags.
    CModeData::ApplyUserFlags();
    if (!useUserFont) ClearColumnWidths();
}

void COptionModeData::ClearColumnWidths()
{
    for (std::vector<int>* const widths : {&callGridColWidth, &putGridColWidth, &spreadQuoteGridColWidth})
        widths->clear();
}

void COptionModeData::SetParamHead(const CString& text)
{
    // What follows the first "|" is ignored. A comma after at least one character marks a group:
    // "2,Index,Monthly|x" is looked up as kind 2, group Index, sub-group Monthly, while a part
    // without a comma is the symbol itself.
    const CString part = Split(text, "|").front();
    const CString symbol = Find(part, ",") > 0 ? FindFirstOfGroup(part) : part;
    // A group that leads to no symbol leaves the present one as it is.
    if (!symbol.empty()) symbolID = symbol;
}

// --- Its product

bool COptionModeData::GetSymbol(CString& symbol) const
{
    // Without a symbol of its own the chain shows the first option product, but symbolID stays
    // empty, so Save does not fix that choice. On false the caller's symbol is untouched.
    const CString found = symbolID.empty() ? GetFirstOptionProduct() : symbolID;
    if (found.empty()) return false;
    symbol = found;
    return true;
}

bool COptionModeData::GetLinkSymbol(CString& symbol) const
{
    // The first of the related products counts. The product that GetSymbol falls back on is not
    // used here: an empty symbolID has no link.
    const std::vector<CString> related =
        symbolID.empty() ? std::vector<CString>() : RvGetSymbolRelationID(symbolID, Relation::Products);
    if (related.empty()) return false;
    symbol = related.front();
    return true;
}

bool COptionModeData::SetSymbol(const CString& symbol, Symbol how)
{
    // The symbol is tested for Symbol::Check alone; with another value of how it is stored as it
    // comes, even if it is no option product.
    if (how == Symbol::Check && !AcceptsSymbol(symbol)) return false;
    symbolID = symbol;
    return true;
}

bool COptionModeData::AcceptsSymbol(const CString& symbol) const { return IsOptionProduct(symbol); }

void COptionModeData::CheckSymbol()
{
    // A page that was loaded without a symbol goes back to having none, even if one was set
    // meanwhile, and GetSymbol falls back on the first product again.
    if (loadedSymbolID_.empty()) symbolID.clear();
}

// --- What counts

COptionModeData::View COptionModeData::GetView() const
{
    // The number comes from the page and may be anything, so it is compared with the ends of the
    // enumeration before the cast. This needs the views from Calls to Spreads to stay without
    // gaps.
    return showType >= Calls && showType <= Spreads ? static_cast<View>(showType) : TForm;
}

COptionModeData::Strategy COptionModeData::GetStrategy() const
{
    // As with the views, the strategies must run without gaps from BullCalls to BearPuts.
    const bool isKnown = spreadQuoteType >= BullCalls && spreadQuoteType <= BearPuts;
    return isKnown ? static_cast<Strategy>(spreadQuoteType) : BullCalls;
}

int COptionModeData::GetStrikeGap() const
{
    // Gaps from 1 to 5 are taken as they are; 0 or 6 gives 1, not the nearest end.
    constexpr int kMost = 5;
    const int gap = ToInt(priceGapInfo);
    return gap >= 1 && gap <= kMost ? gap : 1;
}

// Those that can stand in a table, each once; numbers from 1000 on are the chain's own columns.
std::vector<int> COptionModeData::GetFields() const
{
    constexpr int kOwnColumns = 1000;
    std::vector<int> fields;
    for (const int field : titleID) {
        // From 49, 50, 49, 0, 1003 there remain 49 and 50: the second 49 is a repetition, 0 is no
        // field, and 1003 belongs to the chain's own columns, which the window adds itself.
        if (field <= 0 || field >= kOwnColumns || std::ranges::count(fields, field) > 0) continue;
        // Once the table is full, later fields are dropped and the earlier ones keep their order.
        if (std::ssize(fields) < kMostColumns) fields.push_back(field);
    }
    // Callers can count on at least one column.
    return fields.empty() ? GetDefaultTitleIDs() : fields;
}

bool COptionModeData::IsTFXCustGroup() const
{
    constexpr int kCustomGroup = 2;
    return subGroupSel == kCustomGroup && IsModuleTypeValid("TFXCust");
}

void COptionModeData::SetSort(bool isCall, int field, SortState state)
{
    call = isCall;
    // Without an order the column is forgotten too, so both settings are back at their usual
    // values and Save leaves them out. The side is kept in either case.
    sortColumn = state == Unsorted ? kNoField : field;
    ascending = state;
}
