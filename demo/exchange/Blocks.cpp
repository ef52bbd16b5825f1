/*
 * Derives block trades and waiting block orders from a contract's ordinary trades and prices.
 * Every 400th trade yields one block, told alone or as two legs with a neighbouring contract.
 * Volumes are drawn from the tape's key and a small number, so repeated calls agree. The Has
 * functions and BlockBookFields test whether the contract has blocks at all; the lists don't, so
 * ask first.
 */
#include "exchange/Blocks.h"

#include "exchange/Random.h"
#include "exchange/TradeLists.h"

#include "RvProxy/BlockTrades.h"
#include "RvProxy/RvTypes.h"
#include "core/Time.h"

namespace house
{
namespace
{
constexpr int kRound = 400; // trades, the last of which is made beside a block
constexpr int kLegs = 2;
constexpr int kOrders = 3;

bool HasBlocks(const Quote& quote)
{
    return quote.security->exchange == kExchTF && quote.security->type == kTypeFuture && quote.security->contract > 0;
}

int DrawVolume(const Quote& quote, int number)
{
    // Gives 100 to 490 in steps of ten, and the same volume for the same number. Both legs of a
    // combination pass one number and so get equal volumes.
    return 100 + static_cast<int>(Mix(quote.tape->key, static_cast<std::uint64_t>(number)) % 40) * 10;
}

// A combination is this contract and its neighbour, which is a little dearer or cheaper.
struct Leg {
    CString id;
    int price = 0;
};
Leg GetLeg(const Quote& quote, int leg, int price)
{
    if (leg == 0) return {quote.security->id, price};
    // The first contract is paired with the second, every other one with the first.
    const int neighbour = quote.security->contract == 1 ? 2 : 1;
    // The later contract is the cheaper by a ten-thousandth: at 180,000 the second costs 18 less
    // than the first, and seen from the second the first costs 18 more. Prices under 10,000 give
    // no difference.
    const int further = neighbour == 2 ? -price / 10'000 : price / 10'000;
    return {Format("%s*%d.TF", quote.security->product, neighbour), quote.tape->ladder->Round(price + further)};
}

constexpr int kMoment = 600'000; // between the counts of the orders so far

Ticks CountBlockOrders(const Quote& quote, int from, int place)
{
    Ticks ticks;
    const int start = quote.tape->hours->slots.front().start, end = quote.tape->hours->slots.back().End();
    // An entry's number fixes its time, so the list can resume at from without counting.
    for (int number = from; start + number * kMoment <= std::min(place, end); ++number) {
        // Both grow with number while the drawn parts below stay fixed, so the totals never fall.
        // Entry 5 has 7 bids and 3 + 20 / 5 = 7 asks.
        const int bids = 2 + number, asks = 3 + number * 4 / 5;
        ticks.Add({{field::Time, SecondOfDay(start + number * kMoment)},
                   {field::BidOrderVolume, bids * 240 + DrawVolume(quote, 0)},
                   {field::BidOrders, bids},
                   {field::AskOrderVolume, asks * 260 + DrawVolume(quote, 1)},
                   {field::AskOrders, asks}});
    }
    return ticks;
}
} // namespace

bool HasBlockTrades(const Quote& quote, int kind)
{
    return (kind == tick::BlockTrades || kind == tick::BlockLegTrades || kind == tick::BlockStatistics) &&
           HasBlocks(quote);
}

Ticks ListBlockTrades(const Quote& quote, int kind, int from, int place)
{
    if (kind == tick::BlockStatistics) return CountBlockOrders(quote, from, place);
    const int legs = kind == tick::BlockLegTrades ? kLegs : 1;
    Ticks ticks;
    ForEachTrade(*quote.tape, from / legs * kRound, place, [&](const Trade& trade, int index) {
        // A block appears only with the last trade of its round, so an unfinished round gives
        // none.
        if (index % kRound != kRound - 1) return;
        const int number = index / kRound;
        Trade block = trade;
        block.volume = DrawVolume(quote, number);
        // Here from counts legs, not blocks. With two legs and from = 3 the walk starts at trade
        // 400, meets block 1 at trade 799 and begins with leg 1; for block 2 the difference is -1,
        // so both legs are told.
        for (int leg = std::max(from - number * legs, 0); leg < legs; ++leg) {
            const auto [id, price] = GetLeg(quote, leg, trade.price);
            block.price = price;
            if (legs == 1) AddTrade(ticks, block, FieldValue(field::ID, id));
            else
                AddTrade(ticks,
                         block,
                         FieldValue(field::ID, id),
                         FieldValue(field::Combination, number + 1),
                         FieldValue(field::Mark, number % 4 == 3 ? 'M' : kNoInt));
        }
    });
    return ticks;
}

Fields BlockBookFields(const Quote& quote, const Book& book)
{
    Fields fields;
    if (!HasBlocks(quote)) return fields;
    for (int level = 0; level < kLevels; ++level) {
        fields.Set({::Level(field::BlockBidPrice, level), book.bids[level].price});
        fields.Set({::Level(field::BlockBidVolume, level), DrawVolume(quote, level)});
        fields.Set({::Level(field::BlockAskPrice, level), book.asks[level].price});
        // The asks draw with numbers from kLevels on, apart from those of the bids.
        fields.Set({::Level(field::BlockAskVolume, level), DrawVolume(quote, kLevels + level)});
    }
    return fields;
}

bool HasBlockOrders(const Quote& quote, int kind)
{
    return (kind == tick::BlockOrders || kind == tick::BlockLegOrders) && HasBlocks(quote);
}

Ticks ListBlockOrders(const Quote& quote, int kind, const Trade& last)
{
    Ticks ticks;
    const Ladder& ladder = *quote.tape->ladder;
    // Before the first trade there is no price to build on, so the reference takes its place.
    const int middle = last.price > 0 ? last.price : quote.tape->reference;
    if (kind == tick::BlockOrders) {
        for (int leg = 0; leg < kLegs; ++leg) {
            const auto [id, price] = GetLeg(quote, leg, middle);
            ticks.Add({{field::ID, id},
                       {field::BestBid, ladder.Down(price)},
                       {field::BestBidVolume, DrawVolume(quote, leg)},
                       {field::BestAsk, ladder.Up(price)},
                       {field::BestAskVolume, DrawVolume(quote, leg + kLegs)}});
        }
        return ticks;
    }
    for (int number = 0; number < kOrders; ++number) {
        for (int leg = 0; leg < kLegs; ++leg) {
            const auto [id, price] = GetLeg(quote, leg, middle);
            // The side alternates with number + leg, so the two legs of an order stand on opposite
            // sides, and the next order has them reversed.
            ticks.Add({{field::ID, id},
                       {field::QueueSide, (number + leg) % 2 == 0 ? '0' : '1'},
                       {field::Price, price},
                       {field::Volume, DrawVolume(quote, number)},
                       {field::Combination, number + 1}});
        }
    }
    return ticks;
}
} // namespace house
