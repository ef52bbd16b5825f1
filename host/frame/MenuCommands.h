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
        CString explanation;
    };

    explicit CMenuCommandTable(CommandRange range) : range_(range) {}

    void Clear() { entries_.clear(); }
    // 0 when the range is full: the item is left out then.
    CommandId Add(Entry entry)
    {
        const int id = range_.first + 1 + static_cast<int>(entries_.size());
        if (id >= range_.last) return {0};
        entries_.push_back(std::move(entry));
        return {id};
    }
    // Null for a command that stands for nothing.
    const Entry* Lookup(CommandId id) const
    {
        const int place = id.value - range_.first - 1;
        return place >= 0 && place < std::ssize(entries_) ? &entries_[place] : nullptr;
    }

private:
    CommandRange range_;
    std::vector<Entry> entries_;
};
