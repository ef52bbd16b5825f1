// The commands of menu items that are made while the program runs, and what they stand for.
#pragma once

#include "core/Ids.h"
#include "core/Text.h"

#include <vector>

class CMenuCommandTable
{
public:
    struct Entry {
        CString link;
        CString caption;
        CString explanation;
    };

    explicit CMenuCommandTable(CommandRange range) : range_(range) {}

    void Clear() { entries_.clear(); }
    // From the second id of the range on; its first one is given last, its last one never. 0 when the range is full:
    // the item is left out then.
    CommandId Add(Entry entry)
    {
        if (std::ssize(entries_) == GetCapacity()) return {0};
        entries_.push_back(std::move(entry));
        return {range_.first + static_cast<int>(entries_.size()) % GetCapacity()};
    }
    // Null for a command that stands for nothing.
    const Entry* Lookup(CommandId id) const
    {
        if (id.value < range_.first || id.value >= range_.last) return nullptr;
        const int place = id.value == range_.first ? GetCapacity() - 1 : id.value - range_.first - 1;
        return place < std::ssize(entries_) ? &entries_[place] : nullptr;
    }
    const std::vector<Entry>& GetEntries() const { return entries_; }

private:
    int GetCapacity() const { return range_.last - range_.first; }

    CommandRange range_;
    std::vector<Entry> entries_;
};
