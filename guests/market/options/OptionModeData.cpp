/*
 * Stores and loads the settings of an option chain and decides what they mean. Save and Load both
 * run through Exchange, so a setting has one name and one default for both directions. Most
 * numbers stay in their fields as the page gave them, and getters such as GetView or GetFields
 * replace impossible ones on reading; code that reads the fields directly has to expect such
 * values. An empty symbolID is valid and means the first product that the market lists.
 */
#include "market/options/OptionModeData.h"

#include "RvProxy/RvProxy.h"
#include "market/options/OptionProducts.h"
#include "menus/ModuleTypes.h"
#include "model/Rotation.h"
#include "model/StoredValues.h"

namespace
{
const RuntimeClass<COptionModeData> record;

// The first symbol of "group kind,group,sub-group", by their names; empty when there is none.
CString FindFirstOfGroup(const CString& text)
{
    const std::vector<CString> names = Split(text, ",");
    // Fewer than three names, or an empty kind, give no symbol. "3,A,B" looks for group A of kind
    // 3, then for sub-group B within it.
    if (names.size() < 3 || names[0].empty()) return {};
    const int kind = ToInt(names[0]);
    // Returns the key of the first group with that name, whatever its case. An empty parent asks
    // for the topmost groups.
    const auto findKey = [&](const CString& parent, const CString& name) {
        for (const GroupInfo& group : RvGetSubGroup(kind, parent))
            if (CompareNoCase(group.name, name) == 0) return group.key;
        return CString();
    };
    const CString group = findKey({}, names[1]);
    // An empty key stands for the topmost level, so a group that wasn't found must not be used as
    // a parent: its sub-group would be sought among the groups themselves.
    const CString subGroup = group.empty() ? CString() : findKey(group, names[2]);
    const std::vector<SymbolInfo> symbols =
        subGroup.empty() ? std::vector<SymbolInfo>() : RvGetGroupSymbol(kind, subGroup);
    return symbols.empty() ? CString() : symbols.front().id;
}

// Settings is const when saving and not when loading, so one list serves both. The defaults here
// equal the initial values in the header; change both together, or a new chain and a page that
// lacks the entry will differ.
template <class Settings, class Way>
void Exchange(Settings& settings, const Way& way)
{
    const Way view = way.OfView();
    view.Needed("SymbolID", settings.symbolID);
    way.Choice("Type", settings.type, COptionModeData::ByMonth);
    way.Choice("CycleMode", settings.cycleMode, true);
    way.Choice("CycleSec", settings.cycleSec, 5);
    way.Value("TitleID", settings.titleID, COptionModeData::GetDefaultTitleIDs());
    view.Value("CallGridColWidth", settings.callGridColWidth, {});
    view.Value("PutGridColWidth", settings.putGridColWidth, {});
    view.Value("SpreadQuoteGridColWidth", settings.spreadQuoteGridColWidth, {});
    view.Choice("ActiveItem", settings.activeItem, {});
    view.Choice("ScrollPosInfo", settings.scrollPosInfo, {});
    view.Choice("SortColumn", settings.sortColumn, COptionModeData::kNoField);
    view.Choice("Call", settings.call, true);
    view.Choice("Ascending", settings.ascending, COptionModeData::Unsorted);
    view.Choice("FirstCol", settings.firstCol, -1);
    view.Choice("GridAlign", settings.gridAlign, COptionModeData::AlignedLeft);
    view.Choice("FitColumnWidth", settings.fitColumnWidth, true);
    way.Choice("ShowType", settings.showType, COptionModeData::TForm);
    view.Choice("SpreadQuoteType", settings.spreadQuoteType, COptionModeData::BullCalls);
    way.Choice("PriceSortType", settings.priceSortType, COptionModeData::Rising);
    way.Choice("FieldType", settings.fieldType, COptionModeData::Fields);
    way.Choice("ShowQuote", settings.showQuote, false);
    way.Choice("ShowArbitrage", settings.showArbitrage, false);
    view.Choice("CallProdID", settings.callProdID, {});
    view.Choice("PutProdID", settings.putProdID, {});
    // An empty separator is not written, but loading still asks for it.
    if (Way::kLoads || !settings.separator.IsEmpty()) view.Value("Separator", settings.separator, {});
    view.Choice("SymbolGroupInfo", settings.symbolGroupInfo, {});
    view.Value("PriceGapInfo", settings.priceGapInfo, {});
    view.Choice("SubGroupSel", settings.subGroupSel, 0);
}
} // namespace

const std::vector<int>& COptionModeData::GetDefaultTitleIDs()
{
    static const std::vector<int> kUsual = {
        field::BestBid, field::BestAsk, field::Price, field::Change, field::Volume, field::TotalVolume};
    return kUsual;
}

// The cast is unchecked: source must be an option chain's settings. The assignment takes
// loadedSymbolID_ along.
void COptionModeData::CopyFrom(const CModeData& source) { *this = static_cast<const COptionModeData&>(source); }

// --- In pages

bool COptionModeData::Save(CAttrSet& element, int) const
{
    if (init) SaveChoices(element);
    Exchange(*this, CStoringWay(element));
    return true;
}

bool COptionModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    Exchange(*this, CLoadingWay(element));
    // Taken after Exchange has filled symbolID, for CheckSymbol to tell later whether the page
    // named a product. The settings are already filled in when the result is false.
    loadedSymbolID_ = symbolID;
    return element.IsComplete();
}

void COptionModeData::ApplyDefaultFonts()
{
    // Any time out of range becomes the shortest, also one that is too long.
    if (cycleSec < rotation::kShortest || cycleSec > rotation::kLongest) cycleSec = rotation::kShortest;
    CModeData::ApplyDefaultFonts();
}

// Widths belong to the fonts.
void COptionModeData::ApplyUserFlags()
{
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
    // Only what stands before the first "|" counts. "ABC|x" names the symbol ABC, while a comma
    // behind at least one character marks a group. If the group yields nothing, the present symbol
    // stays.
    const CString part = Split(text, "|").front();
    const CString symbol = Find(part, ",") > 0 ? FindFirstOfGroup(part) : part;
    if (!symbol.empty()) symbolID = symbol;
}

// --- Its product

bool COptionModeData::GetSymbol(CString& symbol) const
{
    // Without any product the caller's symbol is left as it was.
    const CString found = symbolID.empty() ? GetFirstOptionProduct() : symbolID;
    if (found.empty()) return false;
    symbol = found;
    return true;
}

bool COptionModeData::GetLinkSymbol(CString& symbol) const
{
    // Unlike GetSymbol this doesn't fall back on the first product: without a symbol of its own
    // the chain has nothing to link.
    const std::vector<CString> related =
        symbolID.empty() ? std::vector<CString>() : RvGetSymbolRelationID(symbolID, Relation::Products);
    if (related.empty()) return false;
    symbol = related.front();
    return true;
}

// A page may name its product before the market does, but no other symbol takes a product's place.
bool COptionModeData::SetSymbol(const CString& symbol, Symbol how)
{
    // Only replacing one symbol by another is tested, or any call with Symbol::Check. Filling an
    // empty symbolID or clearing it otherwise passes untested.
    const bool replaces = !symbol.empty() && !symbolID.empty();
    if ((how == Symbol::Check || replaces) && !AcceptsSymbol(symbol)) return false;
    symbolID = symbol;
    return true;
}

bool COptionModeData::AcceptsSymbol(const CString& symbol) const { return IsOptionProduct(symbol); }

void COptionModeData::CheckSymbol()
{
    // If the page named no product, one that was set since is dropped, and GetSymbol falls back on
    // the first listed.
    if (loadedSymbolID_.empty()) symbolID.clear();
}

// --- What counts

COptionModeData::View COptionModeData::GetView() const
{
    // TForm needs no test, being the fallback: 1 gives it, and so do 0 or 7.
    return showType >= Calls && showType <= Spreads ? static_cast<View>(showType) : TForm;
}

COptionModeData::Strategy COptionModeData::GetStrategy() const
{
    const bool isKnown = spreadQuoteType >= BullCalls && spreadQuoteType <= BearPuts;
    return isKnown ? static_cast<Strategy>(spreadQuoteType) : BullCalls;
}

int COptionModeData::GetStrikeGap() const
{
    constexpr int kMost = 5;
    const int gap = ToInt(priceGapInfo);
    // Out of range means 1, not the nearest limit: "3" gives 3, but "6" gives 1.
    return gap >= 1 && gap <= kMost ? gap : 1;
}

// Those that can stand in a table, each once; numbers from 1000 on are the chain's own columns.
std::vector<int> COptionModeData::GetFields() const
{
    constexpr int kOwnColumns = 1000;
    std::vector<int> fields;
    for (const int field : titleID) {
        // The order of the rest is kept: {5, 5, 1003, 7} becomes {5, 7}.
        if (field <= 0 || field >= kOwnColumns || std::ranges::count(fields, field) > 0) continue;
        // Behind kMostColumns further fields are dropped.
        if (std::ssize(fields) < kMostColumns) fields.push_back(field);
    }
    // A table is never without columns: if nothing usable is left, the usual ones stand in.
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
    // Without an order no field is kept either, so that both conditions of IsSorted change
    // together.
    sortColumn = state == Unsorted ? kNoField : field;
    ascending = state;
}
