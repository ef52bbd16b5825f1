// The signals of the day so far, for every alert list that somebody follows: who comes later reads here what came
// before. Any thread.
#pragma once

#include "RvProxy/RvTypes.h"
#include "alerts/signals/SignalItem.h"

#include <map>
#include <mutex>
#include <set>

inline constexpr int kMostSignals = 10'000; // of a list, unless all are kept
inline constexpr int kSpareSignals = 100;   // so many more before the oldest go

// New entries of a list, as the market tells them. They may repeat, and come late.
struct AlertListNews {
    CString list;
    int date = 0;  // its trading day
    int first = 1; // serial number of the first entry, from 1 on each day
    std::vector<AlertListItem> items;
};

// Of one list and kind. Batches may repeat, come late, and begin a new day. Earlier signals are held back as long as
// others are missing between them and those that are known.
class CSignalStore
{
public:
    struct Batch {
        const AlertListNews& news;
        int kind = 0;
        int first = 0; // serial number
        std::span<const AlertListItem> items;
    };

    explicit CSignalStore(bool keepsAll) : keepsAll_(keepsAll) {}

    Signals Process(const Batch& batch); // those that are new
    const Signals& GetItems() const { return items_; }
    void Reset();
    void SetKeepAll(bool keepsAll);

private:
    enum class Place { Nowhere, Behind, BeforeHole, Before, Within, NextDay };
    Place Classify(const Batch& batch);
    Signals MakeNew(const Batch& batch);
    void Trim();

    bool keepsAll_;
    bool isJoined_ = false; // with earlier ones
    Signals items_;
    Signals pending_;
    std::set<int> serials_; // of both
};

class CSignalStoreMgr
{
public:
    void CreateStores(const CString& list, bool keepsAll); // nothing for a list that has some
    void RemoveStores(const CString& list);
    Signals Route(const AlertListNews& news); // what is new; nothing for a list that nobody follows
    void ResetList(const CString& list);
    void ResetAll();
    void SetKeepAll(const CString& list, bool keepsAll);
    Signals GetItems(const CString& list) const; // of both kinds, one behind the other

private:
    using Stores = std::map<int, CSignalStore>; // by kind

    mutable std::mutex lock_;
    std::map<CString, Stores> stores_;
};
