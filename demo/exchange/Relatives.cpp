/*
 * Works out which products hang together with a symbol, from the underlying place and the members
 * that the listing keeps for each security. One half answers for a single symbol with tables of
 * comma-separated ids; the other builds whole groups of warrants and futures for the feed.
 * NameRelatives then writes the names of these groups into the symbols' attributes, so both must
 * make a name in the same way. Places are indices into the listing, and a negative one means none.
 */
#include "exchange/Relatives.h"

#include "exchange/Companies.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/RvTypes.h"
#include "RvProxy/SymbolGroups.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace house
{
namespace
{
constexpr const char* kWarrantGroup = "G00090";
constexpr const char* kWarrantGroupName = "相关权证";
constexpr const char* kFuturesGroup = "G01010"; // see ListGroups
constexpr const char* kFuturesGroupName = "期权";

// By its month's place, not by the month: the symbol stays the same when a contract ends.
bool IsNearFuture(const Security& security)
{
    // The star marks the ids that go by place; of these the first contracts up to number 2 count
    // as near.
    return security.type == kTypeFuture && security.contract <= 2 && security.id.find('*') != CString::npos;
}

// True for a product on the symbol itself and for one on an index or basket that has it as a
// member. A stock thus finds the futures of its market's index as well as its own warrants.
bool IsUnderlyingOf(const Listing& listing, int place, const Security& product)
{
    if (product.underlying < 0) return false;
    return product.underlying == place || std::ranges::count(listing[product.underlying].members, place) > 0;
}

// Goes through the whole listing and joins the ids with commas, in listing order; empty if nothing
// fits.
CString ListRelated(const Listing& listing, int place, bool (*isProduct)(const Security&))
{
    CString ids;
    for (const Security& product : listing.All()) {
        if (isProduct(product) && IsUnderlyingOf(listing, place, product)) ids += (ids.empty() ? "" : ",") + product.id;
    }
    return ids;
}

// At most the first 20 others whose kind is equal in every part.
CString ListAlike(const Listing& listing, int place)
{
    constexpr int kMost = 20;
    const auto getKind = [](const Security& each) {
        // Only warrants are told apart by what they are on: two on the same stock are alike, two
        // on different stocks are not. For all others -1 keeps this part equal.
        const int underlying = each.IsWarrant() ? each.underlying : -1;
        return std::tuple(each.exchange, each.type, each.subType, each.sector, each.product, underlying);
    };
    CString ids;
    int count = 0;
    for (const Security& other : listing.All()) {
        if (count >= kMost || &other == &listing[place] || getKind(other) != getKind(listing[place])) continue;
        ids += (ids.empty() ? "" : ",") + other.id;
        ++count;
    }
    return ids;
}

// Keyed by the underlying's place, with the ids in listing order.
std::map<int, std::vector<CString>> FindWarrants(const Listing& listing)
{
    std::map<int, std::vector<CString>> warrants;
    for (const Security& security : listing.All()) {
        if (security.IsWarrant()) warrants[security.underlying].push_back(security.id);
    }
    return warrants;
}

// Of each symbol that futures are on, or on an index that holds it: the index, and of several the narrowest.
std::map<int, int> FindIndices(const Listing& listing)
{
    std::map<int, int> indices;
    const auto take = [&](int place, int index) {
        // The first index found is kept unless a later one has fewer members: after one with 900,
        // one with 50 takes over. At equal size the earlier stays.
        int& found = indices.emplace(place, index).first->second;
        if (listing[index].members.size() < listing[found].members.size()) found = index;
    };
    for (const Security& future : listing.All()) {
        if (!IsNearFuture(future) || future.underlying < 0) continue;
        // The underlying is entered for itself too, so it can name its own group.
        take(future.underlying, future.underlying);
        for (const int member : listing[future.underlying].members)
            take(member, future.underlying);
    }
    return indices;
}

// Both the groups and the symbols' attributes take their names from here; if they differed, a
// symbol would point to a group that isn't there.
CString NameGroup(const Security& stock) { return CString(stock.Code()) + stock.name; }
CString NameFutures(const Security& index) { return index.name + "期货"; }
} // namespace

DataTable ListProducts(const Listing& listing, int security)
{
    CString derived = ListRelated(listing, security, [](const Security& product) {
        return product.IsWarrant() || IsFund(product) || IsNearFuture(product) || product.type == kTypeOptionSpot;
    });
    // A warrant shows what it is on instead of what is derived from it, and needs a valid
    // underlying for that.
    if (listing[security].IsWarrant()) derived = listing[listing[security].underlying].id;
    const CString alike = ListAlike(listing, security);
    DataTable table;
    // A row is left out when it has no ids; its first column tells which kind of list it is.
    if (!derived.empty()) table.rows.push_back({{"1", derived}, 0});
    if (!alike.empty()) table.rows.push_back({{"2", alike}, 0});
    return table;
}

DataTable ListRelatedFutures(const Listing& listing, int security)
{
    const CString futures = ListRelated(listing, security, IsNearFuture);
    return futures.empty() ? DataTable{} : DataTable{.rows = {{{"1", futures}, 0}}};
}

std::vector<FeedGroup> ListWarrantGroups(const Listing& listing)
{
    // The parent group comes first, and each stock's group refers to it.
    std::vector<FeedGroup> groups = {{.info = {kSystemGroups, kWarrantGroup, kWarrantGroupName, true}}};
    for (auto& [stock, warrants] : FindWarrants(listing)) {
        const Security& underlying = listing[stock];
        groups.push_back({.info = {kSystemGroups, "G1009" + CString(underlying.Code()), NameGroup(underlying)},
                          .parent = kWarrantGroup,
                          .symbols = warrants});
    }
    return groups;
}

std::vector<FeedGroup> ListFuturesGroups(const Listing& listing)
{
    std::map<int, FeedGroup> groups;
    for (const auto& [member, index] : FindIndices(listing)) {
        // One group for each index, made from the first member that belongs to it. An index that
        // stands only for itself gives none.
        if (member == index || groups.contains(index)) continue;
        const Security& underlying = listing[index];
        // The symbols are the near futures found from that member, so those of wider indices that
        // hold it are included. The parent isn't made here.
        groups[index] = {.info = {kSystemGroups, "G1101" + CString(underlying.Code()), NameFutures(underlying)},
                         .parent = kFuturesGroup,
                         .symbols = Split(ListRelated(listing, member, IsNearFuture), ",")};
    }
    const auto values = std::views::values(groups);
    return {values.begin(), values.end()};
}

void NameRelatives(const Listing& listing, std::vector<FeedSymbol>& symbols)
{
    // Both maps are made once, before the loop, since each needs a walk through the whole listing.
    const std::map<int, std::vector<CString>> warrants = FindWarrants(listing);
    const std::map<int, int> indices = FindIndices(listing);
    for (FeedSymbol& symbol : symbols) {
        const int place = listing.Find(symbol.id);
        // Symbols that the house market doesn't list stay as they are. One that is listed can get
        // both attributes.
        if (place < 0) continue;
        if (warrants.contains(place))
            symbol.attributes.push_back(
                {attribute::Warrants, Format(R"(V1="%s.%s")", kWarrantGroupName, NameGroup(listing[place]))});
        if (const auto index = indices.find(place); index != indices.end())
            symbol.attributes.push_back(
                {attribute::Futures, Format(R"(V1="%s.%s")", kFuturesGroupName, NameFutures(listing[index->second]))});
    }
}
} // namespace house
