// What an exchange tells of its whole market beside the fields that most symbols have.
#pragma once

#include "RvProxy/Fields.h"

namespace tick
{
inline constexpr int OrdersBoard = 63; // as tick::Orders: the exchange's own market alone
}

namespace field
{
// Orders at limit prices, in entries of tick::Orders and its like.
inline constexpr IntField LimitBidVolume{351};
inline constexpr IntField LimitBids{352};
inline constexpr IntField LimitAskVolume{353};
inline constexpr IntField LimitAsks{354};

// The turnover of its classes, in units of 10,000.
inline constexpr IntField FundsAmount{347};
inline constexpr IntField StocksAmount{348};
inline constexpr IntField CallsAmount{349};
inline constexpr IntField PutsAmount{350};
inline constexpr IntField BoardAmount{960};

// Of a stock or a sector: its usual share of the market's turnover, as a fraction.
inline constexpr RealField AverageShare{177};

// Of a future or an option: orders that were filled, and how many more bids than asks.
inline constexpr IntField FilledBids{122};
inline constexpr IntField FilledAsks{123};
inline constexpr IntField FilledDifference{311};
} // namespace field
