// The signals that a pane shows of one alert list. One thread changes them; any thread may take what there is, and
// keeps it as it was.
#pragma once

#include "alerts/signals/SignalItem.h"

#include <mutex>
#include <set>

class CSignalListData
{
public:
    enum class Content { OneList, AllLists }; // serial numbers and days are those of a list
    explicit CSignalListData(Content content) : content_(content) {}

    SharedSignals GetItems() const;

    // --- The thread that changes them.
    void Assign(const Signals& signals); // what is known already stays once
    struct Added {
        Signals items;         // those that were new
        bool isNewDay = false; // all others are gone
    };
    Added Merge(const Signals& signals);
    void Clear();
    void SetKeepAll(bool keepsAll); // else the oldest go

private:
    Signals TakeNew(const Signals& signals);
    void Put(Signals items, int most);

    const Content content_;
    bool keepsAll_ = false;
    std::set<std::pair<int, int>> serials_; // with their kind

    mutable std::mutex lock_;
    SharedSignals items_ = std::make_shared<Signals>();
};
