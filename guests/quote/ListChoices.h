// The lists among which the two boxes above a quote table let the customer choose.
#pragma once

#include "RvProxy/Notify.h"
#include "kySymbol/ListID.h"

#include <vector>

class CKYSymbolListMgr;

// All watch lists, all holdings, or the sub-groups of one of the market's groups.
struct ListGroup {
    int kind = kListUser;
    CString id; // of a group of the market

    static ListGroup Of(const CListID& list);
    bool Holds(const CListID& list) const;
    friend bool operator==(const ListGroup&, const ListGroup&) = default;
};

struct ListChoice {
    CString name;
    CListID list;
};

bool MayChangeLists(RvCode news); // other symbols in the market's groups, or other groups

CString GetListName(const CKYSymbolListMgr& lists, const CListID& list); // empty: it has none

// Each leads to its first list. A group without one, or which the customer may not see, is left out.
std::vector<ListChoice> GetGroupChoices(const CKYSymbolListMgr& lists, const std::vector<ListGroup>& groups);
std::vector<ListChoice> GetListChoices(const CKYSymbolListMgr& lists, const ListGroup& group);
