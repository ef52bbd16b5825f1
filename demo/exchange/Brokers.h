// The brokers behind the prices of an order book.
#pragma once

#include "exchange/Tape.h"

#include "RvProxy/Ticks.h"

namespace house
{
// In Hong Kong a firm has all the numbers from its first to its last; elsewhere the first is its code.
struct Broker {
    const char* first;
    const char* last;
    const char* name;
};
inline constexpr Broker kBrokers[] = {{"1000", "1099", "晟岳证券"},
                                      {"1100", "1199", "和昀证券"},
                                      {"1200", "1299", "岭盛证券"},
                                      {"1300", "1399", "凯澄证券"},
                                      {"1400", "1499", "穹原证券"},
                                      {"1500", "1599", "屿衡证券"}};

// The two forms of the series tick::Brokers.
Ticks ListQueues(const Book& book, std::uint64_t key);       // of Hong Kong
Ticks ListMarketMakers(const Book& book, std::uint64_t key); // of the emerging board
} // namespace house
