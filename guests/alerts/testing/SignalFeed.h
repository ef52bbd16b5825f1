// A feed whose alert lists a test writes, in whatever order. Who asks for a list gets all of the day in one.
#pragma once

#include "RvProxy/testing/TestFeed.h"
#include "alerts/signals/SignalStore.h"

class SignalFeed : public TestFeed
{
public:
    void AddAlertList(const CString& list) override
    {
        AlertListNews day;
        {
            const std::scoped_lock guard(gate_);
            followed_.insert(list);
            day = days_[list];
        }
        if (!day.items.empty()) GetReceiver().OnAlerts(list, 1, day.items);
    }
    void RemoveAlertList(const CString& list) override
    {
        const std::scoped_lock guard(gate_);
        followed_.erase(list);
    }

    // All of the day, the first one with the number 1.
    void SetDay(const AlertListNews& day)
    {
        const std::scoped_lock guard(gate_);
        days_[day.list] = day;
    }
    // A part of it.
    void Tell(const CString& list, int first, int count)
    {
        std::vector<AlertListItem> part;
        {
            const std::scoped_lock guard(gate_);
            const auto begin = days_[list].items.begin() + first - 1;
            part.assign(begin, begin + count);
        }
        GetReceiver().OnAlerts(list, first, part);
    }

    std::set<CString> GetFollowed()
    {
        const std::scoped_lock guard(gate_);
        return followed_;
    }

private:
    std::mutex gate_;
    std::map<CString, AlertListNews> days_;
    std::set<CString> followed_;
};
