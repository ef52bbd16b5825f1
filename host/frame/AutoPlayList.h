// Pages that take turns, each for its own time. A file in the customer's data folder keeps them.
#pragma once

#include "core/Text.h"

struct CAutoPlayList {
    struct Entry {
        CString link; // with placeholders
        CString title;
        int seconds = 10;
    };
    static constexpr int kLongestTime = 3600;

    static CAutoPlayList Load(const CString& folder);
    bool Save(const CString& folder) const;

    std::vector<Entry> entries;
};
