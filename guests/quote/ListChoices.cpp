/*
 * Names lists and groups and gathers them as choices from CKYSymbolListMgr. The customer's own
 * lists are counted by their kind; all others are groups below a parent, and their id joins the
 * keys of both with a comma. ListGroup::Of takes that id apart again to get from a list to its
 * group.
 */
#include "quote/ListChoices.h"

#include "kySymbol/SymbolList.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockList.h"

namespace
{
bool IsOfCustomer(int kind) { return kind == kListUser || kind == kListHoldings; }

CString GetGroupName(const CKYSymbolListMgr& lists, const ListGroup& group)
{
    if (group.kind == kListUser) return text::MyLists;
    if (group.kind == kListHoldings) return text::MyHoldings;
    CString name;
    lists.GetGroupName(GetGroupTypeOfList(group.kind), group.id, name);
    return name;
}
} // namespace

ListGroup ListGroup::Of(const CListID& list)
{
    const int kind = list.GetType() == kListDefault ? kListUser : list.GetType();
    // An id "12,7" gives the group "12"; without a comma the whole id is kept. Kinds without a
    // group type have an empty id.
    return {.kind = kind, .id = GetGroupTypeOfList(kind) ? list.GetID().substr(0, list.GetID().find(',')) : CString()};
}

bool ListGroup::Holds(const CListID& list) const
{
    const ListGroup other = Of(list);
    // The customer's lists of one kind form a single group, so their ids do not count.
    return kind == other.kind && (IsOfCustomer(kind) || CompareNoCase(id, other.id) == 0);
}

bool MayChangeLists(RvCode news)
{
    return news == RvCode::ExchChange || news == RvCode::ExchSymbolChange || news == RvCode::GroupTypeChange ||
           news == RvCode::GroupChange;
}

CString GetListName(const CKYSymbolListMgr& lists, const CListID& list)
{
    const int kind = list.GetType();
    KYSymbolListInfo found;
    if (kind == kListAllSymbols) return text::AllSymbols;
    // The default list has no name of its own here: it is looked up by its index among the user's
    // lists.
    if (kind == kListDefault) lists.GetKYSymbolListInfo(lists.GetDefaultListIdx(), found, kListUser);
    else if (IsOfCustomer(kind)) lists.GetKYSymbolListName(list.GetID(), found.name, kind);
    else lists.GetGroupName(GetGroupTypeOfList(kind), list.GetID(), found.name);
    return found.name;
}

std::vector<ListChoice> GetGroupChoices(const CKYSymbolListMgr& lists, const std::vector<ListGroup>& groups)
{
    std::vector<ListChoice> choices;
    for (const ListGroup& group : groups) {
        const CString name = GetGroupName(lists, group);
        const std::vector<ListChoice> members = GetListChoices(lists, group);
        // A group stands for its first list. Groups without a name or without lists are left out,
        // which also keeps front() valid.
        if (!name.empty() && !members.empty()) choices.push_back({.name = name, .list = members.front().list});
    }
    return choices;
}

std::vector<ListChoice> GetListChoices(const CKYSymbolListMgr& lists, const ListGroup& group)
{
    std::vector<ListChoice> choices;
    if (IsOfCustomer(group.kind)) {
        KYSymbolListInfo list;
        // The number of lists is not asked for: the index rises until the manager has no more. A
        // group without a handle gives no choices.
        for (int index = 0; lists.GetKYSymbolListInfo(index, list, group.kind); ++index)
            choices.push_back({.name = list.name, .list = {group.kind, list.id}});
    } else if (HKYGROUP parent; lists.GetGroupHandle(GetGroupTypeOfList(group.kind), group.id, parent)) {
        GroupInfo below;
        for (int index = 0; lists.GetGroupInfo(parent.type, parent, index, below); ++index)
            choices.push_back({.name = below.name, .list = {group.kind, group.id + "," + below.key}});
    }
    return choices;
}
