// Hong Kong tells all trades, also those made beside the order book, in a series of their own. It has the fields of
// tick::Trades, and each entry may have a field::Mark: 'U' of an auction; 'D', 'M' and 'P' count shares, not lots.
#pragma once

#include "RvProxy/Fields.h"

namespace tick
{
inline constexpr int AllTrades = 52;
}

namespace field
{
inline constexpr IntField UsualTrade{874}; // its number in tick::Trades, from 1 on; 0: it is none of them
}
