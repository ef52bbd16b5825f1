// The ten statistics of a market's bids and asks, as curves over the day with the scale on which they are drawn.
#pragma once

#include "market/bidask/BidAskRows.h"

#include <optional>

enum BidAskStatistic : int { // pages store these numbers
    kPeriodAverages = 1,
    kPeriodLots,
    kPeriodOrders,
    kDayAverages,
    kDayLots,
    kDayOrders,
    kPeriodWaiting, // what was ordered and not filled
    kDayWaiting,
    kPeriodGap, // bids less asks
    kDayGap,
};
constexpr bool IsAverage(int type) { return type == kPeriodAverages || type == kDayAverages; }

struct BidAskRange {
    double low = 0;
    double high = 0;
    friend bool operator==(const BidAskRange&, const BidAskRange&) = default;
};

// Lots and orders are in ten thousands, unless the market is so small that they are counted one by one.
struct BidAskCurves {
    std::array<std::vector<double>, 3> values; // a value for each row
    std::array<bool, 3> isShown{};
    BidAskRange scale{0, 1};
    // The opening would dwarf the rest of a period's values: it has a scale of its own, in a band above.
    std::optional<BidAskRange> opening;
};
BidAskCurves CalcBidAskCurves(const std::vector<BidAskRow>& rows, int type, bool countsSingly);
