// The series from which the indicators of a day are reckoned, beside those of Ticks.h, and the values that only they
// have. Counts and volumes are those of the day so far.
#pragma once

#include "RvProxy/Fields.h"

namespace tick
{
inline constexpr int UnderlyingValues = 22; // of an option: HistoricalVolatility, PutCallRatio
inline constexpr int NetBuying = 38;        // of an option it may be its underlying that has it
inline constexpr int FundFlow = 51;         // of a sector: field::MinuteTotalVolume, MarketTotalVolume
} // namespace tick

namespace statistic
{
// tick::Orders, in hundredths of a lot.
inline constexpr IntField AverageBid{117};
inline constexpr IntField AverageAsk{118};
inline constexpr IntField AverageTrade{119};

// tick::OptionValues and UnderlyingValues: greeks and the ratio in ten-thousandths, percentages in hundredths, prices
// as the option's own.
inline constexpr IntField Delta{137};
inline constexpr IntField Gamma{138};
inline constexpr IntField Theta{139};
inline constexpr IntField Vega{140};
inline constexpr IntField HistoricalVolatility{141};
inline constexpr IntField ImpliedVolatility{142};
inline constexpr IntField TheoryPrice{143};
inline constexpr IntField Rho{144};
inline constexpr IntField PutCallRatio{145};
inline constexpr IntField ExerciseChance{147};
inline constexpr IntField ImpliedExerciseChance{148};
inline constexpr IntField TimeValue{151};

inline constexpr IntField NetBuying{357}; // with the decimals of the symbol's prices
inline constexpr IntField MarketTotalVolume{518};

// tick::MinuteStatistics.
inline constexpr IntField FilledBids{122}; // orders
inline constexpr IntField FilledAsks{123};
inline constexpr RealField Basis{644}; // the spot less the future, in money
inline constexpr IntField InnerTrades{722};
inline constexpr IntField OuterTrades{723};
inline constexpr IntField LargeOrders{794}; // four volumes each: bought and sold in the largest class, then the next
inline constexpr IntField SmallOrders{798};
inline constexpr RealField TradeSize{976}; // lots of the minute's average trade
} // namespace statistic
