// The deals in short-term bills as they stand after all corrections and cancellations.
#pragma once

#include "core/Text.h"

#include <unordered_map>

class CStockKey;

enum class DealStatus { Made = 0, Corrected = 1, Cancelled = 2 };

// A cancellation is final, and of several corrections the last one holds.
class CDealChanges
{
public:
    explicit CDealChanges(const CStockKey& key);

    struct Change {
        DealStatus state = DealStatus::Made;
        int entry = -1; // of the series, with the values that hold now
    };
    const Change* Find(int dealNumber) const; // null: nothing has changed

private:
    std::unordered_map<int, Change> changes_;
};

// The choices on the page above the deals: lists of numbers, "10,1,30-1,2,3,4-1,2".
struct DealChoices {
    std::vector<int> term; // the second and the third are the first and the last day
    std::vector<int> bills;
    std::vector<int> kinds;
};
std::optional<DealChoices> ParseDealChoices(const CString& text); // none unless there are three lists

// Which deals count for the chart of their rates.
class CDealFilter
{
public:
    void Apply(const DealChoices& choices);

    // The places of their numbers: 0 is the first. What lies beyond is never shown.
    bool IsUnderlyingShown(int bill) const { return bill >= 0 && bill < std::ssize(bills_) && bills_[bill]; }
    bool IsCategoryShown(int kind) const { return kind >= 0 && kind < std::ssize(kinds_) && kinds_[kind]; }
    bool IsTenorInRange(int days) const;

private:
    static constexpr int kUnlimited = -1;

    std::array<bool, 5> bills_{true, true, true, true, true};
    std::array<bool, 2> kinds_{true, true};
    int minDays_ = 1;
    int maxDays_ = 30;
};

// A minute in which something was dealt. Its rate is the average by amounts.
struct DealMinute {
    int time = 0; // of its beginning, in seconds of the day
    int rate = 0;
    double amount = 0; // some minutes sum up to more than an int holds
    double total = 0;  // of the day so far
};
struct DealDay {
    std::vector<DealMinute> minutes;
    int open = 0; // of single deals; 0: there was none
    int high = 0;
    int low = 0;
};
DealDay SumDeals(const CStockKey& key, const CDealFilter& filter);
