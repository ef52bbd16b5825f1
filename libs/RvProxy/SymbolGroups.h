// The groups of the market in which a symbol stands.
#pragma once

#include "RvProxy/RvTypes.h"

inline constexpr int kSystemGroups = 1; // type of those that the market's operator keeps

struct SymbolGroup {
    GroupInfo group;
    GroupInfo subGroup; // holds the symbol
};

// In the feed's order.
std::vector<SymbolGroup> RvFindSymbolGroup(const CString& id);
