/*
 * Stores the day's entries of followed lists by kind and finds out which of them are new.
 * CSignalStoreMgr::Route cuts the news into runs of one kind and hands each to its CSignalStore.
 * There Process first asks Classify where the batch lies, by trading day and serial number, then
 * drops repeats and puts the rest in place. The manager's lock covers each of its public methods;
 * a single store has none and relies on it.
 */
#include "alerts/signals/SignalStore.h"

#include "RvProxy/Fields.h"

namespace
{
// CreateStores makes a store for each of these kinds; Route passes over entries of any other.
constexpr int kKinds[] = {24, 25};
int GetEnd(const CSignalStore::Batch& batch) { return batch.first + static_cast<int>(batch.items.size()); }

SignalPtr MakeItem(const CSignalStore::Batch& batch, std::size_t place)
{
    // The item owns copies of what it needs, since the batch merely refers to the caller's news. A
    // side of zero becomes the character '0'.
    const AlertListItem& item = batch.items[place];
    return std::make_shared<const CSignalItem>(CSignalItem{.trade = {.symbol = item.symbol,
                                                                     .time = item.time,
                                                                     .price = item.price,
                                                                     .volume = item.volume,
                                                                     .totalVolume = item.totalVolume,
                                                                     .side = item.side ? item.side : '0',
                                                                     .referencePrice = item.referencePrice},
                                                           .baseVolume = item.baseVolume,
                                                           .list = batch.news.list,
                                                           .tradeDate = batch.news.date,
                                                           .kind = batch.kind,
                                                           .serial = batch.first + static_cast<int>(place)});
}

void Append(Signals& items, const Signals& more) { items.insert(items.end(), more.begin(), more.end()); }
} // namespace

// --- One store

CSignalStore::Place CSignalStore::Classify(const Batch& batch)
{
    if (items_.empty()) return Place::Behind;
    const CSignalItem &oldest = *items_.front(), &newest = *items_.back();
    // The oldest and the newest have the same trading day, because a batch of an earlier day is
    // refused and one of a later day empties the store first.
    if (oldest.tradeDate > batch.news.date) return Place::Nowhere;
    if (newest.tradeDate < batch.news.date) return Place::NextDay;
    if (isJoined_) return batch.first >= newest.serial ? Place::Behind : Place::Within;
    if (batch.first > newest.serial) return Place::Behind;
    if (batch.first >= oldest.serial) return Place::Within;
    // GetEnd is one past the last serial number, so a batch that just touches the oldest counts as
    // joined to it: with 201 as the oldest, 100 entries from 101 end at 201 and fit, while 99
    // entries end at 200 and leave a hole.
    if (GetEnd(batch) >= oldest.serial) return Place::Before;
    if (pending_.empty()) return Place::BeforeHole;
    return pending_.back()->serial < batch.first ? Place::BeforeHole : Place::Nowhere;
}

Signals CSignalStore::MakeNew(const Batch& batch)
{
    // A serial number that is already in the set is skipped, so a repeated or overlapping batch
    // yields just its unknown entries, in the batch's order. With a first number of 101, the entry
    // at place 2 is 103.
    Signals made;
    for (std::size_t i = 0; i < batch.items.size(); ++i)
        if (serials_.insert(batch.first + static_cast<int>(i)).second) made.push_back(MakeItem(batch, i));
    return made;
}

Signals CSignalStore::Process(const Batch& batch)
{
    // The order matters. A batch that belongs nowhere must leave before MakeNew, which would mark
    // its numbers as known. On a new day Reset must come before MakeNew, since numbers begin at 1
    // again and would pass for repeats.
    const Place place = Classify(batch);
    if (place == Place::Nowhere) return {};
    if (place == Place::NextDay) Reset();
    Signals made = MakeNew(batch);
    switch (place) {
    case Place::BeforeHole:
        // From now on whatever lies between is taken as it comes.
        if (pending_.empty() && !made.empty()) {
            CSignalItem first = *items_.front();
            first.serial = 1;
            items_.front() = std::make_shared<const CSignalItem>(std::move(first));
        }
        Append(pending_, made);
        if (!keepsAll_ && std::ssize(pending_) > kMostSignals + kSpareSignals)
            pending_.erase(pending_.begin(), pending_.end() - kMostSignals); // they are not taken again
        return {};
    case Place::Before:
        // From here on Classify no longer compares with the oldest serial number: a batch that
        // starts below the newest one goes to the sorting branch.
        isJoined_ = true;
        Append(pending_, made);
        made = std::exchange(pending_, {});
        items_.insert(items_.begin(), made.begin(), made.end());
        break;
    case Place::Within:
        Append(items_, made);
        // Late entries are appended and then moved to their time. The sort is stable, so among
        // equal times those already known stay ahead of the new ones.
        std::ranges::stable_sort(items_, {}, [](const SignalPtr& item) { return item->trade.time; });
        break;
    default: Append(items_, made);
    }
    if (!keepsAll_ && std::ssize(items_) > kMostSignals + kSpareSignals) Trim();
    return made;
}

// Those that go may come again.
void CSignalStore::Trim()
{
    // With fewer than kMostSignals nothing goes. Process calls this above 10,100 and cuts back to
    // 10,000, so the costly erasing at the front isn't repeated for each new signal; SetKeepAll
    // calls it at once, and 10,050 become 10,000.
    const auto end = items_.end() - std::min<std::ptrdiff_t>(kMostSignals, std::ssize(items_));
    for (auto item = items_.begin(); item != end; ++item)
        serials_.erase((*item)->serial);
    items_.erase(items_.begin(), end);
}

void CSignalStore::Reset()
{
    // keepsAll_ stays as it is: it is a reader's wish and holds for the next day too.
    isJoined_ = false;
    items_.clear();
    pending_.clear();
    serials_.clear();
}

void CSignalStore::SetKeepAll(bool keepsAll)
{
    keepsAll_ = keepsAll;
    if (!keepsAll_) Trim();
}

// --- All of them

void CSignalStoreMgr::CreateStores(const CString& list, bool keepsAll)
{
    const std::scoped_lock guard(lock_);
    Stores& stores = stores_[list];
    // For a kind that has a store already, keepsAll is ignored; SetKeepAll is the way to change
    // it.
    for (const int kind : kKinds)
        stores.try_emplace(kind, keepsAll);
}

void CSignalStoreMgr::RemoveStores(const CString& list)
{
    const std::scoped_lock guard(lock_);
    stores_.erase(list);
}

Signals CSignalStoreMgr::Route(const AlertListNews& news)
{
    Signals made;
    const std::scoped_lock guard(lock_);
    const auto stores = stores_.find(news.list);
    if (stores == stores_.end()) return made;
    for (auto begin = news.items.begin(); begin != news.items.end();) {
        const auto end = std::find_if(
            begin, news.items.end(), [begin](const AlertListItem& item) { return item.kind != begin->kind; });
        const auto store = stores->second.find(begin->kind);
        if (store != stores->second.end()) {
            // Numbers count through all kinds of the news, including those without a store. With a
            // first number of 11 and kinds 24, 24, 99, 25, the runs start at 11, 13 and 14, and
            // the one at 13 is skipped.
            const int first = news.first + static_cast<int>(begin - news.items.begin());
            Append(made, store->second.Process({news, begin->kind, first, {begin, end}}));
        }
        begin = end;
    }
    return made;
}

void CSignalStoreMgr::ResetList(const CString& list)
{
    const std::scoped_lock guard(lock_);
    if (const auto stores = stores_.find(list); stores != stores_.end())
        for (auto& [kind, store] : stores->second)
            store.Reset();
}

void CSignalStoreMgr::ResetAll()
{
    const std::scoped_lock guard(lock_);
    for (auto& [list, stores] : stores_)
        for (auto& [kind, store] : stores)
            store.Reset();
}

void CSignalStoreMgr::SetKeepAll(const CString& list, bool keepsAll)
{
    const std::scoped_lock guard(lock_);
    if (const auto stores = stores_.find(list); stores != stores_.end())
        for (auto& [kind, store] : stores->second)
            store.SetKeepAll(keepsAll);
}

Signals CSignalStoreMgr::GetItems(const CString& list) const
{
    // A copy, because a reference into a store would outlast the lock.
    Signals items;
    const std::scoped_lock guard(lock_);
    if (const auto stores = stores_.find(list); stores != stores_.end())
        for (const auto& [kind, store] : stores->second)
            Append(items, store.GetItems());
    return items;
}
