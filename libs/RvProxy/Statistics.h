// The series from which the indicators of a day are reckoned, beside those of Ticks.h. Counts and volumes are those of
// the day so far.
#pragma once

#include "RvProxy/Fields.h"

namespace tick
{
inline constexpr int UnderlyingValues = 22; // of an option: HistoricalVolatility, PutCallRatio
inline constexpr int NetBuying = 38;        // of an option it may be its underlying that has it
inline constexpr int FundFlow = 51;         // of a sector: field::MinuteTotalVolume, MarketTotalVolume
} // namespace tick

// What these numbers mean in a series alone.
namespace statistic
{
inline constexpr IntField HistoricalVolatility{141}; // hundredths of a percent
inline constexpr IntField ImpliedVolatility{142};
inline constexpr IntField PutCallRatio{145}; // ten-thousandths
inline constexpr RealField TradeSize{976};   // lots of the minute's average trade
} // namespace statistic
