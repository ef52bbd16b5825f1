// The groups of the market in which a symbol stands.
#pragma once

#include "RvProxy/RvTypes.h"

struct SymbolGroup {
    GroupInfo group;
    GroupInfo subGroup; // holds the symbol
};

// In the feed's order.
std::vector<SymbolGroup> RvFindSymbolGroup(const CString& id);
