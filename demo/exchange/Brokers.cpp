#include "exchange/Brokers.h"

#include "exchange/Random.h"

namespace house
{
// Hong Kong's queues are a row of numbers: how many levels each side has; price, volume and brokers of each level; then
// the brokers, those of the bids first; and how many orders wait at the five best prices of each side.
Ticks ListQueues(const Book& book, std::uint64_t key)
{
    constexpr int kFirstBroker = 1000;
    constexpr int kNumbers = 600;
    constexpr int kMostBrokers = 4;
    std::array<int, 2> levels{};
    std::vector<int> queues;
    std::vector<int> brokers;
    std::vector<int> orders(2 * kLevels);
    for (const int side : {0, 1}) {
        for (const Level& level : side == 0 ? book.bids : book.asks) {
            if (level.price == 0) continue;
            ++levels[side];
            const std::uint64_t chance = Mix(key, static_cast<std::uint64_t>(level.price));
            const int queued = 1 + static_cast<int>(chance % kMostBrokers);
            queues.insert(queues.end(), {level.price, level.volume, queued});
            orders[side * kLevels + levels[side] - 1] = queued + static_cast<int>(chance >> 8 & 7);
            for (int i = 0; i < queued; ++i)
                brokers.push_back(kFirstBroker +
                                  static_cast<int>(Mix(chance, static_cast<std::uint64_t>(i)) % kNumbers));
        }
    }
    Ticks ticks;
    const auto add = [&](const auto& numbers) {
        for (const int number : numbers)
            ticks.Add({{field::Price, number}});
    };
    add(levels);
    add(queues);
    add(brokers);
    add(orders);
    return ticks;
}

// Each firm quotes one price on a side.
Ticks ListMarketMakers(const Book& book, std::uint64_t key)
{
    Ticks ticks;
    for (const char side : {'0', '1'}) {
        std::uint64_t firm = Mix(key, static_cast<std::uint64_t>(side)) % std::size(kBrokers);
        for (const Level& level : side == '0' ? book.bids : book.asks) {
            if (level.price == 0) continue;
            ticks.Add({{field::Broker, kBrokers[firm++ % std::size(kBrokers)].first},
                       {field::Price, level.price},
                       {field::QueueVolume, level.volume},
                       {field::QueueSide, side}});
        }
    }
    return ticks;
}
} // namespace house
