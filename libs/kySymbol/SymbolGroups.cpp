/*
 * Answers questions about the market's groups from a copy kept in inside_->groups. UpdateGroups
 * fetches the copy, filters it and puts it in place under the exclusive lock, while lookups read
 * it under the shared one. Groups are stored flat, each naming its parent by key, so the tree is
 * worked out at each question. FindGroup turns a text into a group for handles, names and symbols
 * alike.
 */
#include "RvProxy/SymbolGroups.h"
#include "kySymbol/Inside.h"

namespace
{
constexpr const char* kExtraFeature = "BRUX01";
constexpr int kExtraGroups = 101; // for customers with that feature

// The pointers lead into the vector given, so callers hold the lock until they are done with them.
// An empty parent key gives the top groups.
std::vector<const FeedGroup*> GetGroupsBelow(const std::vector<FeedGroup>& groups, int type, const HKYGROUP& parent)
{
    std::vector<const FeedGroup*> below;
    for (const FeedGroup& group : groups) {
        if (group.info.id == type && CompareNoCase(group.parent, parent.key) == 0) below.push_back(&group);
    }
    return below;
}

// "group,sub-group" or one of both, each by its key or else its name.
const FeedGroup* FindGroup(const std::vector<FeedGroup>& groups, int type, const CString& text)
{
    if (text.empty()) return nullptr;
    // Cut at the last comma, and what stands before it is resolved first: for "T,C" the group T is
    // found, then C among those whose parent is T. An unknown parent ends the search.
    const auto comma = text.rfind(',');
    const FeedGroup* const parent = comma == CString::npos ? nullptr : FindGroup(groups, type, text.substr(0, comma));
    if (comma != CString::npos && !parent) return nullptr;
    // Without a comma this is the whole text, as npos + 1 wraps to 0.
    const CString key = text.substr(comma + 1);
    const FeedGroup* byName = nullptr;
    for (const FeedGroup& group : groups) {
        if (group.info.id != type || (parent && CompareNoCase(group.parent, parent->info.key) != 0)) continue;
        if (CompareNoCase(group.info.key, key) == 0) return &group;
        // A name is only remembered, because a later group may still match by key, which counts
        // more. Keys are compared without regard to case, names exactly.
        if (!byName && group.info.name == key) byName = &group;
    }
    return byName;
}
} // namespace

void CKYSymbolListMgr::UpdateGroups()
{
    // Fetched and filtered before locking, so that readers do not wait for it.
    auto groups = inside_->source.GetGroups();
    if (!inside_->hasExtraGroups)
        std::erase_if(groups, [](const FeedGroup& group) { return group.info.id == kExtraGroups; });
    const std::scoped_lock guard(inside_->lock);
    inside_->groups = std::move(groups);
}

void CKYSymbolListMgr::AddExtraKYInfo(const CString& features)
{
    // Has to be set before UpdateGroups, which filters by it.
    inside_->hasExtraGroups = features.find(kExtraFeature) != CString::npos;
    UpdateGroups();
}

// Without features the extra groups are dropped at the next fetch, which follows at once.
void CKYSymbolListMgr::RemoveExtraKYInfo() { AddExtraKYInfo({}); }

int CKYSymbolListMgr::GetGroupCount(int type, const HKYGROUP& parent) const
{
    const std::shared_lock guard(inside_->lock);
    return static_cast<int>(GetGroupsBelow(inside_->groups, type, parent).size());
}

bool CKYSymbolListMgr::GetGroupInfo(int type, const HKYGROUP& parent, int index, GroupInfo& info) const
{
    const std::shared_lock guard(inside_->lock);
    const auto groups = GetGroupsBelow(inside_->groups, type, parent);
    // The index counts only the groups below this parent, in the order of the feed.
    if (index < 0 || index >= static_cast<int>(groups.size())) return false;
    info = groups[static_cast<std::size_t>(index)]->info;
    return true;
}

bool CKYSymbolListMgr::GetGroupHandle(int type, const CString& key, HKYGROUP& group) const
{
    const std::shared_lock guard(inside_->lock);
    const FeedGroup* const found = FindGroup(inside_->groups, type, key);
    // The handle holds the full path of keys even if the text gave a name or only the sub-group:
    // "C" below T becomes "T,C".
    if (found) group = {type, found->parent.empty() ? found->info.key : found->parent + "," + found->info.key};
    return found != nullptr;
}

bool CKYSymbolListMgr::GetGroupName(int type, const CString& key, CString& name) const
{
    const std::shared_lock guard(inside_->lock);
    const FeedGroup* const found = FindGroup(inside_->groups, type, key);
    if (found) name = found->info.name;
    return found != nullptr;
}

std::vector<SymbolInfo> CKYSymbolListMgr::GetGroupSymbols(const HKYGROUP& group) const
{
    std::vector<CString> ids;
    {
        // Only the ids are copied under the lock; the facts about each symbol are looked up after
        // it is released.
        const std::shared_lock guard(inside_->lock);
        if (const FeedGroup* const found = FindGroup(inside_->groups, group.type, group.key)) ids = found->symbols;
    }
    std::vector<SymbolInfo> symbols;
    for (const CString& id : ids)
        symbols.push_back(inside_->GetInfo(id));
    return symbols;
}

bool CKYSymbolListMgr::FindSymoblInGroupList(const CString& symbol, const CListID& list) const
{
    HKYGROUP group;
    // Any kind other than the extra groups is looked up among the system groups.
    const int type = list.GetType() == kListExtraGroup ? kExtraGroups : kSystemGroups;
    return GetGroupHandle(type, list.GetID(), group) &&
           std::ranges::any_of(GetGroupSymbols(group),
                               [&](const SymbolInfo& info) { return CompareNoCase(info.id, symbol) == 0; });
}
