// What the market tells of a stock's odd lots beside the fields that most symbols have.
#pragma once

#include "RvProxy/Fields.h"

namespace field
{
inline constexpr IntField OddTrialTime{847}; // of the auction's likely outcome
inline constexpr IntField OddTrialPrice{848};
inline constexpr IntField OddTrialVolume{849};
inline constexpr IntField OddBidSum{858}; // of five levels
inline constexpr IntField OddAskSum{859};
inline constexpr IntField OddGap{861}; // this, the change and its ratio are reckoned by the library
inline constexpr IntField OddChange{863};
inline constexpr IntField OddChangeRatio{864};
inline constexpr IntField OddTrialSide{871};
inline constexpr IntField TradeFlags{734}; // of a trade in the series: bit 6, it was made after the close
} // namespace field
