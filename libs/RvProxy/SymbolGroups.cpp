/*
 * Finds a symbol's groups by walking all groups and pairing each holder with its parent.
 */
#include "RvProxy/SymbolGroups.h"

#include "RvProxy/Market.h"

#include <algorithm>

std::vector<SymbolGroup> RvFindSymbolGroup(const CString& id)
{
    const auto groups = CMarket::Get().GetGroups();
    std::vector<SymbolGroup> found;
    for (const FeedGroup& holder : *groups) {
        // Top rows have no parent to pair with.
        if (holder.parent.empty() || std::ranges::find(holder.symbols, id) == holder.symbols.end()) continue;
        const auto parent = std::ranges::find_if(*groups, [&](const FeedGroup& each) {
            // Keys are matched within one type only; a holder whose parent is not found is left
            // out.
            return each.info.id == holder.info.id && each.info.key == holder.parent;
        });
        if (parent != groups->end()) found.push_back({parent->info, holder.info});
    }
    return found;
}
