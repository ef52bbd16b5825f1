// A symbol as the windows' thread sees it. All keys of a symbol read the same one; it changes only while that thread
// fetches a notification or asks for something, never while a view reads.
#pragma once

#include "RvProxy/Feed.h"

#include <unordered_map>

// Ids are the same whatever the case of their letters.
struct SymbolHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view id) const;
};
struct SameSymbol {
    using is_transparent = void;
    bool operator()(std::string_view first, std::string_view second) const;
};
template <class Value>
using SymbolMap = std::unordered_map<CString, Value, SymbolHash, SameSymbol>;

struct Symbol {
    // What the last notification brought.
    struct Changes {
        bool quote = false;
        std::vector<int> kinds;
    };

    std::shared_ptr<const FeedSymbol> facts; // never null
    Fields quote;
    std::vector<std::pair<int, Ticks>> series; // by kind
    int tradingDate = 0;                       // 0: no quote yet
    Changes changes;

    const CString& GetID() const { return facts->id; }
    const CString& GetReadID() const { return facts->readID.empty() ? facts->id : facts->readID; }
    bool IsNamed(std::string_view id) const { return SameSymbol()(id, GetID()) || SameSymbol()(id, GetReadID()); }

    // The quote before the fixed facts.
    int GetInt(int field) const;
    double GetReal(int field) const;
    const CString& GetText(int field) const;

    const Ticks& GetTicks(int kind) const; // empty when there are none
};
