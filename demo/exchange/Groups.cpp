/*
 * Builds the tree of symbol groups from two tables and the listing. ListGroups turns kTopGroups
 * into parents without symbols, then tests the whole listing against the condition of each row in
 * kGroups, and finally adds the groups that other modules make. A security can be in several
 * groups, as the conditions overlap. Symbols follow the order of the listing unless a row arranges
 * them itself.
 */
#include "exchange/Symbols.h"

#include "exchange/FixPages.h"
#include "exchange/Industries.h"
#include "exchange/Relatives.h"

#include "RvProxy/SymbolGroups.h"

namespace house
{
namespace
{
// A sub-group and what belongs to it.
struct Group {
    // Has to be the key of one of kTopGroups, where KindOf looks up the kind.
    const char* parent;
    const char* key;
    const char* name;
    // A plain function pointer, so the lambdas in the table cannot capture anything.
    bool (*isMember)(const Security& security);
    const char* last = "";                                // beside its members
    void (*arrange)(std::vector<CString>& ids) = nullptr; // null: they are listed as the market does
};
bool IsStock(const Security& security) { return security.type == kTypeStock && security.subType == kSubStock; }
bool IsOfIndustry(const Security& security, int number)
{
    // Null for a security without an industry, which then belongs to none of these groups.
    const Industry* const own = FindIndustry(security);
    return own && own->Number() == number;
}

// Two strips above Hong Kong's stocks begin with the first index and with the one at this place: those are the
// market's and the first of its sectors.
void ArrangeIndices(std::vector<CString>& ids)
{
    constexpr int kSectors = 19;
    // Brings the indices of Hong Kong to the front and keeps the order within both parts, so the
    // first of them stays at place 0.
    const auto others = std::ranges::stable_partition(ids, [](const CString& id) { return id.ends_with(".HK"); });
    // Moves 18 of the other indices in behind the first, to places 1 to 18, which puts the second
    // of Hong Kong at place 19. The list therefore needs at least one index of Hong Kong and 18
    // others.
    std::rotate(ids.begin() + 1, others.begin(), others.begin() + kSectors - 1);
}

constexpr int kMarketGroups = 4;
constexpr int kOptionGroups = 5;
constexpr int kAlertGroups = 12;

struct TopGroup {
    int kind;
    const char* key;
    const char* name;
};
// The order here is the order in which the groups are handed on. No row of kGroups names one of
// the alert lists as its parent, so those get no sub-groups from that table.
constexpr TopGroup kTopGroups[] = {
    {kSystemGroups, "G00010", "台股"},
    {kSystemGroups, "G01010", "期权"},
    {kSystemGroups, "G02040", "港股"},
    {kSystemGroups, "G03010", "指数"},
    {kMarketGroups, "M00010", "台股市场"},
    {kOptionGroups, "O00010", "指数选择权"},
    // Markets of alert lists: these three in this order.
    {kAlertGroups, "A00010", "台股"},
    {kAlertGroups, "A00070", "港股"},
    {kAlertGroups, "A00080", "陆股"},
};

// The empty text in the row with ArrangeIndices only fills the place of last, so that the function
// lands in arrange. Rows that need neither leave both out.
constexpr Group kGroups[] = {
    {"G00010", "G10010050", "全部股票", IsStock},
    {"G00010", "G10010010", "上市股票", [](const Security& s) { return IsStock(s) && s.board == 'T'; }},
    {"G00010", "G10010020", "上柜股票", [](const Security& s) { return IsStock(s) && s.board == 'O'; }},
    {"G00010", "G10010023", "电子股", [](const Security& s) { return IsOfIndustry(s, 23); }},
    {"G00010", "G10010028", "金融股", [](const Security& s) { return IsOfIndustry(s, 28); }},
    {"G00010", "G10010026", "航运股", [](const Security& s) { return IsOfIndustry(s, 26); }},
    {"G00010", "G10010060", "基金", IsFund},
    {"G00010", "G10010070", "认购权证", [](const Security& s) { return s.IsWarrant() && s.isCall; }},
    {"G00010", "G10010080", "认售权证", [](const Security& s) { return s.IsWarrant() && !s.isCall; }},
    {"G00010", "G10010090", "兴柜股票", [](const Security& s) { return s.type == kTypeEmergingStock; }},
    {"G01010",
     "G11010010",
     "台湾期货",
     [](const Security& s) { return s.type == kTypeFuture && s.id.find('*') != CString::npos; }},
    {"G01010", "G11010110", "台指选择权", [](const Security& s) { return s.product == "TXO"; }},
    {"G02040", "G12M20050", "全部港股", [](const Security& s) { return s.type == kTypeOtherStock; }},
    {"G03010",
     "G13010010",
     "指数",
     [](const Security& s) { return s.type == kTypeMarketIndex || s.type == kTypeSectorIndex || s.type == kTypeIndex; },
     "",
     ArrangeIndices},
    {"G03010",
     "G13010020",
     "台股指数",
     [](const Security& s) { return s.type == kTypeMarketIndex || s.type == kTypeSectorIndex; }},
    {"G03010", "G13010015", "指数期货", [](const Security& s) { return s.type == kTypeFuture && s.contract == 1; }},
    {"M00010", "M10010010", "上市", [](const Security& s) { return IsStock(s) && s.board == 'T'; }, "TSE.TW"},
    {"M00010", "M10010020", "上柜", [](const Security& s) { return IsStock(s) && s.board == 'O'; }, "OTC.TW"},
    {"M00010", "M10010030", "兴柜", [](const Security& s) { return s.type == kTypeEmergingStock; }, "EMG.TW"},
    {"O00010", "O10010010", "台指选择权", [](const Security& s) { return s.type == kTypeOptionSpot; }},
};

// The result of the search is used without a check, so a row of kGroups with an unknown parent
// would read past the end of kTopGroups.
int KindOf(std::string_view parent) { return std::ranges::find(kTopGroups, parent, &TopGroup::key)->kind; }
} // namespace

std::vector<FeedGroup> ListGroups(const Listing& listing)
{
    std::vector<FeedGroup> groups = ListTextPageGroups();
    // Parents are flagged true and carry no symbols; the groups made from kGroups are flagged
    // false and name their parent.
    for (const auto& [kind, key, name] : kTopGroups)
        groups.push_back({.info = {kind, key, name, true}});
    for (const auto& [parent, key, name, isMember, last, arrange] : kGroups) {
        FeedGroup group{.info = {KindOf(parent), key, name, false}, .parent = parent};
        for (const Security& security : listing.All()) {
            if (isMember(security)) group.symbols.push_back(security.id);
        }
        // Added before arranging, so that a function in arrange sees the complete list. The symbol
        // is added by its id alone, whether or not it is in the listing.
        if (*last) group.symbols.push_back(last);
        if (arrange) arrange(group.symbols);
        groups.push_back(std::move(group));
    }
    // These lists are temporary, so their groups are moved over instead of copied with all their
    // symbols.
    std::ranges::move(ListIndustryGroups(listing), std::back_inserter(groups));
    std::ranges::move(ListWarrantGroups(listing), std::back_inserter(groups));
    std::ranges::move(ListFuturesGroups(listing), std::back_inserter(groups));
    return groups;
}
} // namespace house
