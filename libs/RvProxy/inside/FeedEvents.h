// What the events that run on the feed's threads have in common.
#pragma once

#include "RvProxy/Symbol.h"
#include "core/Thread.h"

#include <shared_mutex>

// Who hears of something. Nobody is called any more once his removal has returned.
template <class Event>
class CFeedEvents
{
public:
    void Add(Event event)
    {
        const std::scoped_lock guard(lock_);
        if (std::ranges::count(events_, event) == 0) events_.push_back(event);
    }
    void Remove(Event event)
    {
        const std::scoped_lock guard(lock_);
        std::erase(events_, event);
    }
    template <class What>
    void Tell(const What& what)
    {
        const std::scoped_lock guard(lock_);
        for (const Event event : events_)
            event(what);
    }

private:
    CCriticalSection lock_;
    std::vector<Event> events_;
};

// The symbols of which it is told, each counted.
class CFollowedSymbols
{
public:
    void Add(const CString& id)
    {
        const std::scoped_lock guard(lock_);
        ++users_[id];
    }
    void Remove(const CString& id)
    {
        const std::scoped_lock guard(lock_);
        const auto known = users_.find(id);
        if (known != users_.end() && --known->second <= 0) users_.erase(known);
    }
    bool Contains(std::string_view id) const
    {
        const std::shared_lock guard(lock_);
        return users_.contains(id);
    }

private:
    mutable std::shared_mutex lock_;
    SymbolMap<int> users_;
};
