// Two have changed the same entries: one in a dialog that was open for a while, others meanwhile.
#pragma once

#include <algorithm>
#include <functional>
#include <vector>

template <class Entry, class Key>
const Entry* FindEntry(const std::vector<Entry>& entries, const Entry& like, Key key)
{
    const auto found = std::ranges::find(entries, std::invoke(key, like), key);
    return found == entries.end() ? nullptr : &*found;
}

// The dialog's order. What it left alone is as the others made it, and what they added is there: once, if both did.
template <class Entry, class Key>
std::vector<Entry> MergeEdits(const std::vector<Entry>& before, const std::vector<Entry>& edited,
                              const std::vector<Entry>& now, Key key)
{
    std::vector<Entry> merged;
    for (const Entry& entry : edited) {
        const Entry* const old = FindEntry(before, entry, key);
        const bool isEdited = !old || !(*old == entry);
        const Entry* const kept = isEdited ? &entry : FindEntry(now, entry, key);
        if (kept) merged.push_back(*kept);
    }
    for (const Entry& entry : now)
        if (!FindEntry(before, entry, key) && !FindEntry(merged, entry, key)) merged.push_back(entry);
    return merged;
}
