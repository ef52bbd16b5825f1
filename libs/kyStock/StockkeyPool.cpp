/*
 * Keeps one key per id for as long as somebody claims it, either by the count in its entry or by a
 * list that names it. AddKeys makes and subscribes keys but claims nothing; DropUnnamed removes
 * each entry without a claim. So a claim has to be recorded before DropUnnamed runs next.
 */
#include "kyStock/StockkeyPool.h"

namespace
{
// Keeps the order of first appearance: "2330, 2317,2330" gives 2330 and 2317.
std::vector<CString> SplitIDs(const CString& ids)
{
    std::vector<CString> each;
    SymbolMap<bool> seen;
    for (const CString& part : Split(ids, ",")) {
        CString id = Trim(part);
        if (!id.empty() && seen.emplace(id, true).second) each.push_back(std::move(id));
    }
    return each;
}
} // namespace

CStockkeyPoolMgr::CStockkeyPoolMgr() = default;
CStockkeyPoolMgr::~CStockkeyPoolMgr() = default;
CStockkeyPoolMgr::CStockkeyPoolMgr(const CStockkeyPoolMgr&) = default;
CStockkeyPoolMgr& CStockkeyPoolMgr::operator=(const CStockkeyPoolMgr&) = default;

// False when no new one is known.
bool CStockkeyPoolMgr::AddKeys(const std::vector<CString>& ids)
{
    std::vector<CStockKey*> added;
    for (const CString& id : ids) {
        if (entries_.contains(id)) continue;
        auto key = std::make_shared<CTAStockKey>();
        if (!key->Setup(id)) continue;
        added.push_back(key.get());
        // Read before the key is moved into its entry. The flag is never taken back; when it
        // outlives its symbol, notifications merely take the longer way.
        hasReadIDs_ |= key->GetReadID() != key->GetID();
        entries_.emplace(id, Entry{.key = std::move(key)});
    }
    // One request for all new keys; the plain pointers hold because the entries own the keys.
    CStockKey::UpdateQuotes(added);
    return !added.empty();
}

void CStockkeyPoolMgr::DropUnnamed()
{
    SymbolMap<bool> named;
    for (const auto& [handle, ids] : lists_) {
        for (const CString& id : ids)
            named.emplace(id, true);
    }
    std::erase_if(entries_,
                  [&](const auto& entry) { return entry.second.singles == 0 && !named.contains(entry.first); });
}

bool CStockkeyPoolMgr::AddPoolStockKey(const CString& id)
{
    // The result is of no use here, as it is also false for an id that is already in the pool.
    AddKeys({id});
    const auto entry = entries_.find(id);
    if (entry == entries_.end()) return false;
    ++entry->second.singles;
    return true;
}

void CStockkeyPoolMgr::DelPoolStockKey(const CString& id)
{
    const auto entry = entries_.find(id);
    if (entry == entries_.end() || entry->second.singles == 0) return;
    if (--entry->second.singles == 0) DropUnnamed();
}

void CStockkeyPoolMgr::ClearPoolStockKey()
{
    for (auto& [id, entry] : entries_)
        entry.singles = 0;
    DropUnnamed();
}

int CStockkeyPoolMgr::AddQuoteListWithData(const CString& ids)
{
    // The list must exist before it is updated. Handles only count up, so a removed one does not
    // come back.
    lists_[++lastHandle_];
    UpdateQuoteListWithData(lastHandle_, ids);
    return lastHandle_;
}

// The new symbols come before the old ones go, so that nothing they share is asked for anew.
bool CStockkeyPoolMgr::UpdateQuoteListWithData(int handle, const CString& ids)
{
    const auto list = lists_.find(handle);
    if (list == lists_.end()) return false;
    // Unknown ids stay in the list, so that DoRvSDataNotify can try them again.
    list->second = SplitIDs(ids);
    AddKeys(list->second);
    DropUnnamed();
    return true;
}

void CStockkeyPoolMgr::RemoveQuoteListWithData(int handle)
{
    if (lists_.erase(handle) > 0) DropUnnamed();
}

CTAStockKey* CStockkeyPoolMgr::GetPoolStockKey(std::string_view id) const
{
    const auto entry = entries_.find(id);
    return entry == entries_.end() ? nullptr : entry->second.key.get();
}

bool CStockkeyPoolMgr::DoRvSDataNotify(const RvNotify& notify)
{
    bool isChanged = false;
    if (notify.ConcernsSymbols()) {
        for (const auto& [handle, ids] : lists_)
            isChanged |= AddKeys(ids);
    } else if (CTAStockKey* const key = GetPoolStockKey(notify.GetSymbol())) {
        // A direct hit by id spares asking all the others.
        return key->OnRvSDataNotify(notify);
    } else if (!hasReadIDs_) {
        // Without second ids no key can answer to a name that the lookup missed; with them each
        // key must be asked.
        return false;
    }
    // The |= does not stop at the first true, so every key gets the notification.
    for (const auto& [id, entry] : entries_)
        isChanged |= entry.key->OnRvSDataNotify(notify);
    return isChanged;
}
