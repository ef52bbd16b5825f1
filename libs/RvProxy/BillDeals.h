// The market for short-term bills tells its deals as tick::Trades: Price is the rate and Volume the amount. A deal that
// is corrected or cancelled later stays, and another entry with its number says so.
#pragma once

#include "RvProxy/Fields.h"

namespace field
{
inline constexpr IntField DealNumber{220}; // above 0
inline constexpr IntField BillKind{221};   // 1 CP1, 2 CP2, 3 BA, 4 NCD, 5 ABCP
inline constexpr IntField DealKind{222};   // 1 sold outright, 2 sold to be bought back
inline constexpr IntField Tenor{223};      // in days
inline constexpr IntField DealState{224};  // 0 a deal, 1 the correction of one, 2 its cancellation
} // namespace field
