// What a futures exchange tells of orders too large for its order book, and of the trades made of them.
#pragma once

#include "RvProxy/Fields.h"

// Each entry has field::ID, the contract that it is about: it need not be the symbol that tells the series.
namespace tick
{
inline constexpr int BlockTrades = 39;     // as Trades
inline constexpr int BlockStatistics = 40; // BidOrderVolume, BidOrders, AskOrderVolume, AskOrders; no ID
inline constexpr int BlockLegTrades = 42;  // of combinations: Price, Volume, Combination, Mark ('M')
inline constexpr int BlockLegOrders = 43;  // QueueSide, Price, Volume, Combination; no Time
inline constexpr int BlockOrders = 53;     // BestBid, BestBidVolume, BestAsk, BestAskVolume; no Time
} // namespace tick
