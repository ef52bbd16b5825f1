// The four lists: who names their products, and their columns.
#include "RvProxy/Attributes.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "RvProxy/SymbolGroups.h"
#include "draw/QuoteFields.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Products.h"
#include "tick/lists/TickProductsWnd.h"

#include <algorithm>

namespace
{
using namespace field;

const RuntimeClass<CTickDerivedWnd> derivedRecord;
const RuntimeClass<CTickCompareWnd> comparedRecord;
const RuntimeClass<CTickRelatedFuture> futuresRecord;
const RuntimeClass<CTickRelatedWarrant> warrantsRecord;
const RuntimeClass<CTickHKModuleDerivedWnd> derivedHKRecord;
const RuntimeClass<CTickHKModuleCompareWnd> comparedHKRecord;

// Matching ignores case, and the first match wins. One level is searched: the groups directly
// under the parent. The group is returned by value, so it outlives the list it was found in; no
// match gives nullopt.
std::optional<GroupInfo> FindGroup(const CString& parent, const CString& name)
{
    for (const GroupInfo& group : RvGetSubGroup(kSystemGroups, parent)) {
        if (CompareNoCase(group.name, name) == 0) return group;
    }
    return std::nullopt;
}
} // namespace

// --- Of a data set

std::vector<CString> CTickDataSetProductsWnd::FindProducts(const CStockKey& key) const
{
    std::vector<CString> products;
    const CStockKey::Table table = key.GetDBData(GetDataSet());
    for (const DataRow& row : table->rows) {
        // The first text tells the kind of row and the last holds the names, so a row needs at
        // least two texts. A later row of the same kind replaces the names of an earlier one
        // instead of adding to them.
        if (row.texts.size() > 1 && row.texts.front() == GetRecordKind()) products = Split(row.texts.back(), ",");
    }
    // A doubled or trailing comma would otherwise leave a blank name, and so a row without a
    // symbol.
    std::erase(products, CString());
    return products;
}

bool CTickDataSetProductsWnd::HasNewProducts(const RvNotify& notify) const
{
    const CStockKey* const key = GetCurrentStockAttr();
    // A change in the database counts if it is in this window's data set and for its current
    // stock; while there is no current stock it is ignored. Other codes are left to the
    // notification's own test.
    if (notify.code == RvCode::DBDataChange)
        return notify.GetDataSet() == GetDataSet() && key && key->IsMyID(notify.GetSymbol());
    return notify.ConcernsSymbols();
}

// --- Derived and compared products

const CTickProductsWnd::Columns& CTickDerivedWnd::GetColumns() const
{
    // Built on the first call and kept, so the returned reference stays valid. When room is short
    // the highest rank yields first: Time at 5, then Change at 4, down to ChangeRatio at 1. Name
    // and Price have no rank and stay.
    static const Columns columns = {
        {.field = Name, .title = text::ProductName},
        {.field = Price, .title = text::ProductPrice},
        {.field = Change, .title = text::ProductChange, .dispensable = 4},
        {.field = ChangeRatio, .title = text::ProductChangeRatio, .dispensable = 1},
        {.field = Volume, .title = text::ProductVolume, .dispensable = 3},
        {.field = TotalVolume, .title = text::ProductTotalVolume, .dispensable = 2},
        {.field = Time, .title = text::ProductTime, .dispensable = 5},
    };
    return columns;
}

int CTickDerivedWnd::GetDataSet() const { return dataset::Products; }

std::vector<CString> CTickCompareWnd::FindProducts(const CStockKey& key) const
{
    std::vector<CString> products;
    // The qualified call runs the base class's lookup; an unqualified one would call this method
    // again without end. The names found go out as one comma-separated request, and the rows
    // follow the order of the answer. Entries that come back without an id are left out.
    for (const BaseAttr& product : RvGetBaseAttrs(Join(CTickDerivedWnd::FindProducts(key), ",")))
        if (!product.id.empty()) products.push_back(product.id);
    return products;
}

// --- Futures

const CTickProductsWnd::Columns& CTickRelatedFuture::GetColumns() const
{
    // Name alone is unranked and stays in any width. ID stands to its left but has the highest
    // rank, 11, so it is the first to go, and Price at 1 the last.
    static const Columns columns = {
        {.field = ID, .title = text::ProductCode, .dispensable = 11},
        {.field = Name, .title = text::ProductName},
        {.field = Price, .title = text::ProductPrice, .dispensable = 1},
        {.field = BestBid, .title = text::ProductBid, .dispensable = 3},
        {.field = BestAsk, .title = text::ProductAsk, .dispensable = 2},
        {.field = Change, .title = text::ProductChange, .dispensable = 7},
        {.field = ChangeRatio, .title = text::ProductChangeRatio, .dispensable = 8},
        {.field = TotalVolume, .title = text::ProductTotalVolume, .dispensable = 4},
        {.field = BestBidVolume, .title = text::ProductBidVolume, .dispensable = 6},
        {.field = BestAskVolume, .title = text::ProductAskVolume, .dispensable = 5},
        {.field = OpenInterest, .title = text::ProductOpenInterest, .dispensable = 9},
        {.field = OpenInterestChange, .title = text::ProductInterestChange, .dispensable = 10},
    };
    return columns;
}

int CTickRelatedFuture::GetDataSet() const { return dataset::RelatedFutures; }

CString CTickRelatedFuture::GetNotice(const CStockKey& key) const
{
    // The string starts empty, so a field that yields nothing brings up the notice just as an
    // empty one does. An empty result means there is nothing to tell.
    CString futures;
    key.GetExtAttrField(attribute::Futures, "V1", futures);
    return futures.empty() ? CString(text::NoRelatedFutures) : CString();
}

// --- Warrants

const CTickProductsWnd::Columns& CTickRelatedWarrant::GetColumns() const
{
    static const Columns columns = {
        {.field = ID, .title = text::ProductCode, .dispensable = 14},
        {.field = Name, .title = text::ProductName},
        {.field = WarrantKind, .title = text::ProductWarrantKind, .dispensable = 1},
        {.field = BestBid, .title = text::ProductBid, .dispensable = 10},
        {.field = BestAsk, .title = text::ProductAsk, .dispensable = 9},
        {.field = Price, .title = text::ProductPrice, .dispensable = 2},
        {.field = Change, .title = text::ProductChange, .dispensable = 3},
        {.field = ChangeRatio, .title = text::ProductChangeRatio, .dispensable = 11},
        {.field = Volume, .title = text::ProductVolume, .dispensable = 12},
        {.field = TotalVolume, .title = text::ProductTotalVolume, .dispensable = 4},
        {.field = ExerciseRatio, .title = text::ProductExerciseRatio, .dispensable = 6},
        {.field = StrikePrice, .title = text::ProductStrike, .dispensable = 5},
        {.field = field::InTheMoney, .title = text::ProductInTheMoney, .dispensable = 13},
        {.field = field::DaysLeft, .title = text::ProductDaysLeft, .dispensable = 7},
        {.field = field::ExerciseDate, .title = text::ProductExpiry, .dispensable = 8},
    };
    return columns;
}

// The symbol names a group and one below it: "group.sub-group".
std::vector<CString> CTickRelatedWarrant::FindProducts(const CStockKey& key) const
{
    CString names;
    key.GetExtAttrField(attribute::Warrants, "V1", names);
    std::vector<CString> path = Split(names, ".");
    // Blank parts go before the count is checked, so a stray dot does not pass for a group name.
    std::erase(path, CString());
    // The size is tested before path[0] and path[1] are touched. "A.B" finds A at the top level,
    // then B under A's key; "A" alone finds nothing, and in "A.B.C" the third part is ignored.
    const std::optional<GroupInfo> group = path.size() < 2 ? std::nullopt : FindGroup({}, path[0]);
    const std::optional<GroupInfo> subGroup = group ? FindGroup(group->key, path[1]) : std::nullopt;
    std::vector<CString> warrants;
    // Either level may be missing, and the list is then empty.
    if (!subGroup) return warrants;
    for (const SymbolInfo& warrant : RvGetGroupSymbol(kSystemGroups, subGroup->key))
        warrants.push_back(warrant.id);
    return warrants;
}

bool CTickRelatedWarrant::HasNewProducts(const RvNotify& notify) const
{
    // Any change of groups counts, without a look at which group it was, because the warrants come
    // from group membership and not from a data set.
    return notify.code == RvCode::GroupTypeChange || notify.code == RvCode::GroupChange || notify.ConcernsSymbols();
}
