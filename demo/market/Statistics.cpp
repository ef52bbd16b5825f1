/*
 * Builds the statistical series of a symbol, with one entry for each finished slot. ListStatistics
 * lets a Tally run over the slots from the start of the day and hands it to the function that
 * FindSeries chose for the kind. That function turns the running sums into one tick. HasStatistics
 * asks the same FindSeries, so what is offered and what can be listed agree.
 */
#include "market/Statistics.h"

#include "clock/Calendar.h"
#include "market/Random.h"
#include "market/Valuation.h"

#include "RvProxy/MarketOrders.h"
#include "RvProxy/RvTypes.h"
#include "RvProxy/Statistics.h"
#include "core/Time.h"
#include "kyStock/OptionValues.h"

#include <cmath>

namespace house
{
namespace
{
constexpr double kYear = 250;       // trading days
constexpr int kUsualOrder = 16;     // lots
constexpr double kLargeShare = 0.3; // of the volume, traded in large orders

double UnitOf(const Tape& tape) { return std::pow(10, -tape.ladder->Decimals()); }

// The day until the end of a slot.
struct Tally {
    // Before the first slot; AddSlot moves on by one and then adds that slot.
    int slot = -1;
    int time = 0;
    Bar bar; // of that slot
    int price = 0;
    std::uint64_t chance = 0;
    int volume = 0;
    int trades = 0;
    double amount = 0;
    int outerVolume = 0;
    int innerVolume = 0;
    int outerTrades = 0;
    int innerTrades = 0;
    int risingVolume = 0;
    int fallingVolume = 0;

    // Has to run once for each slot in order, because price and sums build on the slot before.
    void AddSlot(const Tape& tape)
    {
        const SlotPlan plan = tape.PlanSlot(++slot);
        const int before = slot == 0 ? tape.reference : price;
        // A slot without length is an auction. All its trades happen at one price, so none of them
        // is counted as inner volume.
        const bool isAuction = tape.hours->slots[slot].length == 0;
        time = SecondOfDay(tape.hours->slots[slot].End());
        bar = plan.bar;
        // A slot without trades keeps the price before it and so counts neither as rising nor as
        // falling.
        price = bar.trades > 0 ? bar.close : before;
        chance = Mix(tape.key, static_cast<std::uint64_t>(slot));
        volume += bar.volume;
        trades += bar.trades;
        // Uses the slot's middle price for its whole volume, so averages made from the amount are
        // approximate.
        amount += plan.middle * bar.volume;
        outerVolume += plan.outerVolume;
        outerTrades += plan.outerTrades;
        innerVolume += isAuction ? 0 : bar.volume - plan.outerVolume;
        innerTrades += isAuction ? 0 : bar.trades - plan.outerTrades;
        risingVolume += price > before ? bar.volume : 0;
        fallingVolume += price < before ? bar.volume : 0;
    }
};

// In money, at the end of the symbol's own slot.
double GetUnderlyingPrice(const Quote& quote, const Tally& day)
{
    const Tape& underlying = *quote.underlying;
    const int place = quote.tape->hours->slots[day.slot].End();
    // The end of a slot is already the start of the next, so the millisecond before it is looked
    // up. Before the underlying opens its reference price is used.
    const int slot = underlying.SlotAt(place - 1);
    return (slot < 0 ? underlying.reference : underlying.prices[slot]) * UnitOf(underlying);
}

// More is ordered than traded, most on the side that moves the price.
int CountOrdered(const Quote& quote, const Tally& day, int eager)
{
    return Whole(1.0 * quote.tape->levelVolume * kLevels + day.volume + eager / 2);
}

void AddMinuteStatistics(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const bool hasBasis =
        quote.underlying && quote.security->origin == Origin::Future &&
        quote.underlying->SlotAt(quote.tape->hours->slots[day.slot].End() - 1) >= 0;           // once the spot trades
    const bool hasSizes = day.bar.trades > 0 && quote.tape->hours->slots[day.slot].length > 0; // an auction has none
    const auto part = [](int volume, double share) { return Whole(volume * share); };
    // Each volume is halved and the half split by the share of large orders: of 1000 lots 150 go
    // to large and 350 to small orders.
    const double largeShare = kLargeShare / 2, smallShare = (1 - kLargeShare) / 2;
    ticks.Add(
        {{field::Time, day.time},
         {field::InnerVolume, day.innerVolume},
         {field::OuterVolume, day.outerVolume},
         {field::RisingVolume, day.risingVolume},
         {field::FallingVolume, day.fallingVolume},
         {field::BidOrderVolume, CountOrdered(quote, day, day.risingVolume)},
         {field::AskOrderVolume, CountOrdered(quote, day, day.fallingVolume)},
         {field::AveragePrice, day.volume > 0 ? Whole(day.amount / day.volume) : kNoInt},
         {statistic::InnerTrades, day.innerTrades},
         {statistic::OuterTrades, day.outerTrades},
         {statistic::FilledBids, day.trades + day.innerTrades / 2},
         {statistic::FilledAsks, day.trades + day.outerTrades / 2},
         {statistic::Basis, hasBasis ? GetUnderlyingPrice(quote, day) - day.price * UnitOf(*quote.tape) : kNoReal},
         {::Level(statistic::LargeOrders, 0), part(day.outerVolume, largeShare)},
         {::Level(statistic::LargeOrders, 1), part(day.innerVolume, largeShare)},
         {::Level(statistic::LargeOrders, 2), part(day.risingVolume, largeShare)},
         {::Level(statistic::LargeOrders, 3), part(day.fallingVolume, largeShare)},
         {::Level(statistic::SmallOrders, 0), part(day.outerVolume, smallShare)},
         {::Level(statistic::SmallOrders, 1), part(day.innerVolume, smallShare)},
         {::Level(statistic::SmallOrders, 2), part(day.fallingVolume, smallShare)},
         {::Level(statistic::SmallOrders, 3), part(day.risingVolume, smallShare)},
         {statistic::TradeSize, hasSizes ? 1.0 * day.bar.volume / day.bar.trades : kNoReal}});
}

void AddFiveLevels(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const Tape& tape = *quote.tape;
    // The mood splits ten parts between the sides: 4.5 parts for the bids leave 5.5 for the asks.
    // The value of a lot is in units of 10,000: a price of 123.45 and 1000 shares give 12.345.
    const double mood = Between(day.chance, 4, 6), lot = day.price * UnitOf(tape) * quote.security->lotSize / 10'000;
    // At the lower limit nobody is left to bid, and at the upper limit nobody to sell.
    const int bids = day.price == tape.limitDown ? 0 : Whole(tape.levelVolume * mood);
    const int asks = day.price == tape.limitUp ? 0 : Whole(tape.levelVolume * (10 - mood));
    ticks.Add({{field::Time, day.time},
               {field::FiveBidVolume, bids},
               {field::FiveBidAmount, Whole(bids * lot)},
               {field::FiveAskVolume, asks},
               {field::FiveAskAmount, Whole(asks * lot)}});
}

// Whoever trades at the ask has ordered a bid.
struct Ordered {
    int volume = 0;
    int orders = 0;
};
Ordered CountOrders(const Quote& quote, int volume, int trades, int eager)
{
    // The part of the volume that this side traded actively. With 100 lots in 20 trades, 60 of
    // them eager, the side gets 30 more lots and 6 more orders.
    const double part = volume > 0 ? 1.0 * eager / volume : 0;
    return {Whole(1.0 * quote.tape->levelVolume * kLevels + volume + eager / 2),
            quote.tape->levelVolume * kLevels / kUsualOrder + 1 + trades + Whole(trades * part / 2)};
}

void AddOrders(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const Ordered bids = CountOrders(quote, day.volume, day.trades, day.outerVolume),
                  asks = CountOrders(quote, day.volume, day.trades, day.innerVolume);
    // The averages are in hundredths of a lot: 250 stands for 2.5 lots per order.
    ticks.Add({{field::Time, day.time},
               {field::BidOrderVolume, bids.volume},
               {field::BidOrders, bids.orders},
               {field::AskOrderVolume, asks.volume},
               {field::AskOrders, asks.orders},
               {field::TradedVolume, day.volume},
               {field::TradeCount, day.trades},
               {statistic::AverageBid, Whole(100.0 * bids.volume / bids.orders)},
               {statistic::AverageAsk, Whole(100.0 * asks.volume / asks.orders)},
               {statistic::AverageTrade, Whole(100.0 * day.volume / std::max(day.trades, 1))}});
}

double GetHistoricalVolatility(const Quote& quote, const Tally& day)
{
    // The underlying's move since its reference price, as a fraction.
    const double move = GetUnderlyingPrice(quote, day) / (quote.underlying->reference * UnitOf(*quote.underlying)) - 1;
    // Weighs the squared usual volatility with 95 percent and today's squared move, scaled to a
    // year, with 5 percent. A move of 2 percent adds 0.05 * 0.0004 * 250 = 0.005 under the root.
    return std::sqrt(0.95 * kIndexVolatility * kIndexVolatility + 0.05 * move * move * kYear);
}

void AddOptionValues(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const Security& option = *quote.security;
    // The model works in money, so prices are converted here and the results divided by the unit
    // again. The strike is in the underlying's unit, which may have other decimals than the
    // option's.
    const double unit = UnitOf(*quote.tape), price = day.price * unit;
    const OptionTerms terms{.isCall = option.isCall,
                            .spot = GetUnderlyingPrice(quote, day),
                            .strike = option.strike * UnitOf(*quote.underlying),
                            .years = GetYearsLeft(CountDays(quote.tape->tradingDate, TradingDayDate(option.expiry))),
                            .ratio = option.ratio};
    // Some prices fit no volatility; the index's usual one then stands in, so that the entry still
    // has all its values.
    const double implied = FindImpliedVolatility(terms, price).value_or(kIndexVolatility);
    const OptionGreeks greeks = GetGreeks(terms, implied);
    // Takes the size of delta as the chance of exercise, so that puts with their negative delta
    // fit too: -0.25 gives 2500.
    const auto chanceAt = [&](double volatility) { return Whole(std::abs(GetGreeks(terms, volatility).delta) * 1e4); };
    ticks.Add({{field::Time, day.time},
               {statistic::Delta, Whole(greeks.delta * 1e4)},
               {statistic::Gamma, Whole(greeks.gamma * 1e4)},
               {statistic::Theta, Whole(greeks.theta * 1e4)},
               {statistic::Vega, Whole(greeks.vega * 1e4)},
               {statistic::Rho, Whole(greeks.rho * 1e4)},
               {statistic::ImpliedVolatility, Whole(implied * 1e4)},
               {statistic::TheoryPrice, Whole(GetTheoryPrice(terms, kIndexVolatility) / unit)},
               {statistic::ExerciseChance, chanceAt(kIndexVolatility)},
               {statistic::ImpliedExerciseChance, chanceAt(implied)},
               {statistic::TimeValue, Whole((price - terms.GetIntrinsicValue()) / unit)}});
}

void AddUnderlyingValues(Ticks& ticks, const Quote& quote, const Tally& day)
{
    // Without a ratio at this time the field is marked as missing.
    const auto ratio = quote.options->GetRatio(quote.tape->hours->slots[day.slot].End());
    ticks.Add({{field::Time, day.time},
               {statistic::HistoricalVolatility, Whole(GetHistoricalVolatility(quote, day) * 1e4)},
               {statistic::PutCallRatio, ratio ? Whole(*ratio * 1e4) : kNoInt}});
}

void AddNetBuying(Ticks& ticks, const Quote& quote, const Tally& day)
{
    // Without an order book there are no sides to compare, so the move in money since the
    // reference price, times ten, stands for net buying. With two decimals a rise of 150 is 1.5 in
    // money and gives 15.
    const double net = quote.tape->levelVolume > 0 ? day.outerVolume - day.innerVolume
                                                   : (day.price - quote.tape->reference) * UnitOf(*quote.tape) * 10;
    ticks.Add({{field::Time, day.time}, {statistic::NetBuying, Whole(net / UnitOf(*quote.tape))}});
}

void AddFundFlow(Ticks& ticks, const Quote& quote, const Tally& day)
{
    // Reads the market's total with the sector's slot number, so both tapes must have the same
    // slots.
    ticks.Add({{field::Time, day.time},
               {field::MinuteTotalVolume, day.volume},
               {statistic::MarketTotalVolume, quote.underlying->totals[day.slot]}});
}

using AddEntry = void (*)(Ticks& ticks, const Quote& quote, const Tally& day);

// Null: the symbol has no such series.
AddEntry FindSeries(const Quote& quote, int kind)
{
    const int type = quote.security->type;
    const bool isOrdered = quote.tape->levelVolume > 0, isDerivative = quote.security->exchange == kExchTF;
    // The functions for options read the underlying without a check, so a quote without one must
    // be refused here; the fund flow below asks for the same reason.
    const bool isOption = type == kTypeOption && quote.underlying;
    switch (kind) {
    case tick::MinuteStatistics: return AddMinuteStatistics;
    case tick::FiveLevels: return isOrdered ? AddFiveLevels : nullptr;
    case tick::Orders: return isOrdered && isDerivative ? AddOrders : nullptr;
    case tick::OptionValues: return isOption ? AddOptionValues : nullptr;
    case tick::UnderlyingValues: return isOption ? AddUnderlyingValues : nullptr;
    case tick::NetBuying: return isDerivative ? AddNetBuying : nullptr;
    case tick::FundFlow: return type == kTypeSectorIndex && quote.underlying ? AddFundFlow : nullptr;
    default: return nullptr;
    }
}
} // namespace

// The day's counterpart to the series of orders: the same CountOrders on the totals so far.
Fields ContractFields(const Quote& quote, const DaySoFar& day)
{
    const int trades = day.bar.trades;
    const Ordered bids = CountOrders(quote, day.bar.volume, trades, day.outerVolume),
                  asks = CountOrders(quote, day.bar.volume, trades, day.innerVolume);
    // Halfway between orders and trades: 30 orders and 20 trades give 25 filled ones. CountOrders
    // always gives more orders than trades, so no more can be filled than were ordered.
    const int filledBids = (bids.orders + trades) / 2, filledAsks = (asks.orders + trades) / 2;
    return {{field::BidOrderVolume, bids.volume},
            {field::BidOrders, bids.orders},
            {field::AskOrderVolume, asks.volume},
            {field::AskOrders, asks.orders},
            {field::TradedVolume, day.bar.volume},
            {field::TradeCount, trades},
            {field::FilledBids, filledBids},
            {field::FilledAsks, filledAsks},
            {field::FilledDifference, filledBids - filledAsks}};
}

bool HasStatistics(const Quote& quote, int kind) { return FindSeries(quote, kind) != nullptr; }

Ticks ListStatistics(const Quote& quote, int kind, int from, int place)
{
    const Tape& tape = *quote.tape;
    const auto isOver = [place](const Slot& slot) { return slot.End() <= place; };
    // Counts the finished slots by binary search, which needs the slots in order of time.
    const auto count = std::ranges::partition_point(tape.hours->slots, isOver) - tape.hours->slots.begin();
    Ticks ticks;
    // A symbol with an order book that does not trade all day gets no entries, while one without a
    // book goes on.
    if (count <= from || (tape.totals.back() == 0 && tape.levelVolume > 0)) return ticks;
    const AddEntry add = FindSeries(quote, kind);
    // Slots before "from" are tallied as well, because each entry holds sums since the start of
    // the day; they are only not added to the list.
    for (Tally day; day.slot + 1 < count;) {
        day.AddSlot(tape);
        if (day.slot >= from) add(ticks, quote, day);
    }
    return ticks;
}
} // namespace house
