/*
 * Keeps a pane's signals in an immutable vector, the oldest first, which a change replaces by a
 * new one. Assign and Merge drop what is known through TakeNew, then Put sorts, trims and
 * publishes the result. The lock guards just the pointer, so the one changing thread may read
 * items_ without it.
 */
#include "alerts/signals/SignalListData.h"

#include "alerts/signals/SignalStore.h"

SharedSignals CSignalListData::GetItems() const
{
    const std::scoped_lock guard(lock_);
    return items_;
}

Signals CSignalListData::TakeNew(const Signals& signals)
{
    // With all lists together, equal kinds and serial numbers may belong to different signals, so
    // nothing is dropped here.
    if (content_ == Content::AllLists) return signals;
    Signals taken;
    for (const SignalPtr& signal : signals)
        if (serials_.emplace(signal->kind, signal->serial).second) taken.push_back(signal);
    return taken;
}

void CSignalListData::Put(Signals items, int most)
{
    const auto byTime = [](const SignalPtr& signal) { return signal->trade.time; };
    if (!std::ranges::is_sorted(items, {}, byTime)) std::ranges::stable_sort(items, {}, byTime);
    if (!keepsAll_ && std::ssize(items) > most) {
        // Trimming goes down to kMostSignals although it starts only above most; the spare room
        // keeps it from running at each new signal.
        const auto end = items.end() - kMostSignals;
        for (auto item = items.begin(); item != end; ++item)
            serials_.erase({(*item)->kind, (*item)->serial}); // it may come again
        items.erase(items.begin(), end);
    }
    const auto made = std::make_shared<const Signals>(std::move(items));
    const std::scoped_lock guard(lock_);
    items_ = made;
}

void CSignalListData::Assign(const Signals& signals)
{
    Signals items = TakeNew(signals);
    // With AllLists, the given signals replace what was there.
    if (content_ == Content::OneList) items.insert(items.end(), items_->begin(), items_->end());
    Put(std::move(items), kMostSignals + kSpareSignals);
}

CSignalListData::Added CSignalListData::Merge(const Signals& signals)
{
    Added added;
    if (signals.empty()) return added;
    if (content_ == Content::OneList && !items_->empty()) {
        const CSignalItem &oldest = *items_->front(), &newest = *items_->back();
        if (oldest.tradeDate > signals.front()->tradeDate) return added;
        added.isNewDay = newest.tradeDate < signals.front()->tradeDate;
        const bool isFull = !keepsAll_ && std::ssize(*items_) >= kMostSignals;
        // Serial numbers are remembered without their day, so a new day must empty serials_ before
        // TakeNew looks; otherwise its signals could pass for known ones.
        if (added.isNewDay) Clear();
        else if (isFull && signals.back()->trade.time <= oldest.trade.time) return added; // they would go at once
    }
    added.items = TakeNew(signals);
    if (added.items.empty()) return added;
    Signals items = *items_;
    items.insert(items.end(), added.items.begin(), added.items.end());
    Put(std::move(items), kMostSignals + kSpareSignals);
    return added;
}

void CSignalListData::Clear()
{
    serials_.clear();
    const std::scoped_lock guard(lock_);
    items_ = std::make_shared<const Signals>();
}

void CSignalListData::SetKeepAll(bool keepsAll)
{
    keepsAll_ = keepsAll;
    if (!keepsAll && std::ssize(*items_) > kMostSignals) Put(*items_, kMostSignals);
}
