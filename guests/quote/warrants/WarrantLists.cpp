/*
 * Looks up the group of warrants that belongs to an underlying, finds the underlying of such a
 * group, and parts symbols by kind. The way back from group to underlying is checked by going
 * forth again with FindWarrantList.
 */
#include "quote/warrants/WarrantLists.h"

#include "RvProxy/Attributes.h"
#include "kyStock/StockKey.h"
#include "kySymbol/SymbolList.h"
#include "symbols/StockList.h"

namespace
{
// The value of a warrant's attribute that puts it on a tab.
struct Kind {
    const char* name;
    const char* value;
};
// In the order of the tabs after the first: entry 0 fills tab 1, entry 3 fills tab 4.
constexpr Kind kKinds[kWarrantTabs - 1] = {{"V4", "C"}, {"V4", "P"}, {"V6", "U"}, {"V6", "B"}};
} // namespace

// It names them by group and sub-group: "group.sub-group".
std::optional<CListID> FindWarrantList(const CKYSymbolListMgr& lists, const CStaticKey& underlying)
{
    CString names;
    underlying.GetExtAttrField(attribute::Warrants, "V1", names);
    HKYGROUP group;
    // The manager wants a comma between group and sub-group: "a.b" is looked up as "a,b".
    if (!lists.GetGroupHandle(GetGroupTypeOfList(kListGroup), Replace(names, ".", ","), group)) return {};
    return CListID(kListGroup, group.key);
}

CString FindUnderlyingOfList(const CKYSymbolListMgr& lists, const CListID& list)
{
    if (list.GetType() != kListGroup) return {};
    const auto members = lists.GetGroupSymbols({GetGroupTypeOfList(kListGroup), list.GetID()});
    const CString underlying = members.empty() ? CString() : CStaticKey(members.front().id).GetSpotID();
    // The first member just suggests an underlying. The list counts as its list of warrants if
    // looking that up leads back to the same list.
    return !underlying.empty() && FindWarrantList(lists, CStaticKey(underlying)) == list ? underlying : CString();
}

WarrantTabs SortWarrants(const std::vector<CString>& symbols)
{
    std::array<std::vector<CString>, kWarrantTabs> tabs;
    for (const CString& symbol : symbols) {
        const CStaticKey key(symbol);
        if (!CWarrantCalcEngine::IsWarrantSymbol(key.GetSymbolType(), key.GetSubType())) continue;
        tabs[0].push_back(symbol);
        for (int kind = 0; kind < kWarrantTabs - 1; ++kind) {
            CString value;
            key.GetExtAttrField(attribute::Warrant, kKinds[kind].name, value);
            // The kinds are tested one by one, so a warrant that matches none is still on tab 0.
            if (value == kKinds[kind].value) tabs[kind + 1].push_back(symbol);
        }
    }
    WarrantTabs joined;
    std::ranges::transform(tabs, joined.begin(), [](const auto& ids) { return Join(ids, ","); });
    return joined;
}
