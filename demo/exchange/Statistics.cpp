/*
 * Makes the series of statistics that go with a symbol's minutes. ListStatistics replays the tape
 * slot by slot into a Tally, and the function that FindSeries picks for the kind turns its state
 * after each slot into one entry. CountOrders reckons the orders from the day's trades alone, so
 * the series and ContractFields agree at the same moment. ReadOpeningOrders takes its values from
 * the first entry of such a series.
 */
#include "exchange/Statistics.h"

#include "clock/Calendar.h"
#include "exchange/Random.h"
#include "exchange/Valuation.h"

#include "RvProxy/RvTypes.h"
#include "RvProxy/Statistics.h"
#include "core/Time.h"
#include "kyStock/OptionValues.h"

#include <cmath>

namespace house
{
namespace
{
// Stretches the square of one day's move to a year.
constexpr double kYear = 250;       // trading days
constexpr int kUsualOrder = 16;     // lots
constexpr double kLargeShare = 0.3; // of the volume, traded in large orders

// What a price of 1 on the tape is worth in money: 0.01 with two decimals.
double UnitOf(const Tape& tape) { return std::pow(10, -tape.ladder->Decimals()); }

// The day until the end of a slot.
struct Tally : DaySoFar {
    // Before the first slot; AddSlot steps on before it reads.
    int slot = -1;
    int time = 0;
    Bar minute;
    // The last close, carried through minutes without trades.
    int price = 0;
    int risingVolume = 0;
    int fallingVolume = 0;

    // Slots must be added one after another from the first, since sums, last trade and price all
    // build on the slots before.
    void AddSlot(const Tape& tape)
    {
        const SlotPlan plan = tape.PlanSlot(++slot);
        // The first slot has no earlier close and is measured against the reference price.
        const int from = slot == 0 ? tape.reference : price;
        time = SecondOfDay(tape.hours->slots[slot].End());
        minute = plan.bar;
        price = minute.trades > 0 ? minute.close : from;
        std::vector<Trade> trades;
        tape.ListTrades(slot, trades);
        for (const Trade& trade : trades)
            Add(trade);
        // A minute's whole volume goes to one side by its close: 30 lots closing at 101 after 100
        // count as rising. An unchanged close counts for neither.
        risingVolume += price > from ? minute.volume : 0;
        fallingVolume += price < from ? minute.volume : 0;
    }
};

// In money, at the end of the symbol's own slot.
double GetUnderlyingPrice(const Quote& quote, const Tally& day)
{
    const Tape& underlying = *quote.underlying;
    const int place = quote.tape->hours->slots[day.slot].End();
    // A slot's end already belongs to what follows, so one less is looked up. The two symbols may
    // have different hours, hence the search by time and not by slot number; before the
    // underlying's first slot its reference price serves.
    const int slot = underlying.SlotAt(place - 1);
    return (slot < 0 ? underlying.reference : underlying.prices[slot]) * UnitOf(underlying);
}

// Halfway between orders and trades, rounded down: 151 orders and 100 trades give 125. CountOrders
// finds more orders than trades, so the result lies between the two.
int CountFilled(const Ordered& side, const DaySoFar& day) { return (side.orders + day.bar.trades) / 2; }

void AddMinuteStatistics(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const bool hasBasis =
        quote.underlying && quote.security->origin == Origin::Future &&
        quote.underlying->SlotAt(quote.tape->hours->slots[day.slot].End() - 1) >= 0; // once the spot trades
    // No mean size for an auction, nor for a minute without trades, which would divide by zero.
    const bool hasSizes = day.minute.trades > 0 && !quote.tape->IsAuction(day.slot);
    const auto [bids, asks] = CountOrders(*quote.tape, day);
    const auto part = [](int volume, double share) { return Whole(volume * share); };
    // 0.15 and 0.35: an outer volume of 1000 gives 150 in large orders and 350 in small ones.
    const double largeShare = kLargeShare / 2, smallShare = (1 - kLargeShare) / 2;
    // Apart from the mean trade size, volumes and counts here run from the start of the day. What
    // can't be told is entered as kNoInt or kNoReal.
    ticks.Add(
        {{field::Time, day.time},
         {field::InnerVolume, day.innerVolume},
         {field::OuterVolume, day.outerVolume},
         {field::RisingVolume, day.risingVolume},
         {field::FallingVolume, day.fallingVolume},
         {field::BidOrderVolume, bids.volume},
         {field::AskOrderVolume, asks.volume},
         {field::AveragePrice, day.bar.volume > 0 ? Whole(day.amount / day.bar.volume) : kNoInt},
         {field::InnerTrades, day.innerTrades},
         {field::OuterTrades, day.outerTrades},
         {field::FilledBids, CountFilled(bids, day)},
         {field::FilledAsks, CountFilled(asks, day)},
         {field::BasisInMoney, hasBasis ? GetUnderlyingPrice(quote, day) - day.price * UnitOf(*quote.tape) : kNoReal},
         {::Level(field::LargeOrders, 0), part(day.outerVolume, largeShare)},
         {::Level(field::LargeOrders, 1), part(day.innerVolume, largeShare)},
         {::Level(field::LargeOrders, 2), part(day.risingVolume, largeShare)},
         {::Level(field::LargeOrders, 3), part(day.fallingVolume, largeShare)},
         {::Level(field::SmallOrders, 0), part(day.outerVolume, smallShare)},
         {::Level(field::SmallOrders, 1), part(day.innerVolume, smallShare)},
         {::Level(field::SmallOrders, 2), part(day.fallingVolume, smallShare)},
         {::Level(field::SmallOrders, 3), part(day.risingVolume, smallShare)},
         {statistic::TradeSize, hasSizes ? 1.0 * day.minute.volume / day.minute.trades : kNoReal}});
}

// The order book at the end of the minute.
void AddFiveLevels(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const int place = quote.tape->hours->slots[day.slot].End();
    // Chosen by the same number as the book shown at that time, so that the sums fit the levels.
    const Book book = BookAt(*quote.tape, day.last, place, BookNumber(quote, place));
    const double unit = AmountUnitOf(*quote.security);
    // Adds up in floating point and makes the sum whole once, at the end.
    const auto sum = [](const std::array<Level, kLevels>& levels, auto get) {
        double all = 0;
        for (const Level& level : levels)
            all += get(level);
        return Whole(all);
    };
    const auto getVolume = [](const Level& level) { return 1.0 * level.volume; };
    const auto getAmount = [unit](const Level& level) { return unit * level.price * level.volume; };
    ticks.Add({{field::Time, day.time},
               {field::FiveBidVolume, sum(book.bids, getVolume)},
               {field::FiveBidAmount, sum(book.bids, getAmount)},
               {field::FiveAskVolume, sum(book.asks, getVolume)},
               {field::FiveAskAmount, sum(book.asks, getAmount)}});
}

void AddOrders(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const auto [bids, asks] = CountOrders(*quote.tape, day);
    // The averages are in hundredths: 250 lots in 100 orders are told as 250, which means 2.50.
    // CountOrders gives at least one order on each side, while there may be no trades yet, so only
    // their count is kept from being zero.
    ticks.Add({{field::Time, day.time},
               {field::BidOrderVolume, bids.volume},
               {field::BidOrders, bids.orders},
               {field::AskOrderVolume, asks.volume},
               {field::AskOrders, asks.orders},
               {field::TradedVolume, day.bar.volume},
               {field::TradeCount, day.bar.trades},
               {field::AverageBid, Whole(100.0 * bids.volume / bids.orders)},
               {field::AverageAsk, Whole(100.0 * asks.volume / asks.orders)},
               {field::AverageTrade, Whole(100.0 * day.bar.volume / std::max(day.bar.trades, 1))}});
}

double GetHistoricalVolatility(const Quote& quote, const Tally& day)
{
    // The underlying's move since its reference price, as a share: 0.02 for two percent.
    const double move = GetUnderlyingPrice(quote, day) / (quote.underlying->reference * UnitOf(*quote.underlying)) - 1;
    // Weighs variances, not volatilities: 95 percent the usual one and 5 percent today's move. A
    // move of 0.02 adds 0.05 * 0.0004 * 250 = 0.005 before the root is taken.
    return std::sqrt(0.95 * kIndexVolatility * kIndexVolatility + 0.05 * move * move * kYear);
}

void AddOptionValues(Ticks& ticks, const Quote& quote, const Tally& day)
{
    const Security& option = *quote.security;
    const double unit = UnitOf(*quote.tape), price = day.price * unit;
    // Spot and strike are both in money by the underlying's decimals, which may differ from the
    // option's own.
    const OptionTerms terms{.isCall = option.isCall,
                            .spot = GetUnderlyingPrice(quote, day),
                            .strike = option.strike * UnitOf(*quote.underlying),
                            .years = GetYearsLeft(CountDays(quote.tape->tradingDate, TradingDayDate(option.expiry))),
                            .ratio = option.ratio};
    // If no volatility explains the price, the usual one stands in, so that the entry still has
    // all its values.
    const double implied = FindImpliedVolatility(terms, price).value_or(kIndexVolatility);
    const OptionGreeks greeks = GetGreeks(terms, implied);
    // The size of delta serves as the chance, so puts come out positive too: -0.35 gives 3500.
    const auto chanceAt = [&](double volatility) { return Whole(std::abs(GetGreeks(terms, volatility).delta) * 1e4); };
    // Greeks, volatility and chances are in ten-thousandths. Theory price and time value are
    // divided by the unit instead, which brings them back to the whole prices of the tape.
    ticks.Add({{field::Time, day.time},
               {field::Delta, Whole(greeks.delta * 1e4)},
               {field::Gamma, Whole(greeks.gamma * 1e4)},
               {field::Theta, Whole(greeks.theta * 1e4)},
               {field::Vega, Whole(greeks.vega * 1e4)},
               {field::Rho, Whole(greeks.rho * 1e4)},
               {statistic::ImpliedVolatility, Whole(implied * 1e4)},
               {field::TheoryPrice, Whole(GetTheoryPrice(terms, kIndexVolatility) / unit)},
               {field::ExerciseChance, chanceAt(kIndexVolatility)},
               {field::ImpliedExerciseChance, chanceAt(implied)},
               {field::TimeValue, Whole((price - terms.GetIntrinsicValue()) / unit)}});
}

void AddUnderlyingValues(Ticks& ticks, const Quote& quote, const Tally& day)
{
    // Needs the quote's options. While there is no ratio yet the entry says so with kNoInt; a
    // ratio of 0.85 is told as 8500.
    const auto ratio = quote.options->GetRatio(quote.tape->hours->slots[day.slot].End());
    ticks.Add({{field::Time, day.time},
               {statistic::HistoricalVolatility, Whole(GetHistoricalVolatility(quote, day) * 1e4)},
               {statistic::PutCallRatio, ratio ? Whole(*ratio * 1e4) : kNoInt}});
}

void AddNetBuying(Ticks& ticks, const Quote& quote, const Tally& day)
{
    // With an order book, what was bought at the ask less what was sold at the bid. Without one,
    // ten times the price's move in money takes its place.
    const double net = quote.tape->levelVolume > 0 ? day.outerVolume - day.innerVolume
                                                   : (day.price - quote.tape->reference) * UnitOf(*quote.tape) * 10;
    // Scaled like a price: with two decimals, a net of 50 lots is entered as 5000.
    ticks.Add({{field::Time, day.time}, {field::NetBuying, Whole(net / UnitOf(*quote.tape))}});
}

void AddFundFlow(Ticks& ticks, const Quote& quote, const Tally& day)
{
    // The market's total is read at the sector's slot number, so both tapes must have the same
    // slots.
    ticks.Add({{field::Time, day.time},
               {field::MinuteTotalVolume, day.bar.volume},
               {field::MarketTotalVolume, quote.underlying->totals[day.slot]}});
}

using AddEntry = void (*)(Ticks& ticks, const Quote& quote, const Tally& day);

// Null: the symbol has no such series.
AddEntry FindSeries(const Quote& quote, int kind)
{
    const int type = quote.security->type;
    // A tape without volume at its levels has no order book, and so none of the series made from
    // one.
    const bool isOrdered = quote.tape->levelVolume > 0, isDerivative = quote.security->exchange == kExchTF;
    const bool isOption = type == kTypeOption && quote.underlying;
    // The conditions here guard what the functions read unchecked, such as the underlying; a new
    // series needs its own.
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

// Whoever trades at the ask has ordered a bid.
Orders CountOrders(const Tape& tape, const DaySoFar& day)
{
    // The volume that stands in the book, taken as the same on both sides.
    const int waiting = tape.levelVolume * kLevels;
    // Each side has all trades plus half of what it traded eagerly. With 320 waiting and 1000 lots
    // in 100 trades, 600 of them outer, the bids have 320 + 1000 + 300 = 1620 lots in 20 + 1 + 100
    // + 30 = 151 orders.
    const auto count = [&](int eager) {
        const double part = day.bar.volume > 0 ? 1.0 * eager / day.bar.volume : 0;
        return Ordered{Whole(1.0 * waiting + day.bar.volume + eager / 2),
                       waiting / kUsualOrder + 1 + day.bar.trades + Whole(day.bar.trades * part / 2)};
    };
    return {count(day.outerVolume), count(day.innerVolume)};
}

std::array<double, 4> ReadOpeningOrders(const Quote& quote)
{
    const bool isOrders = quote.security->exchange == kExchTF;
    // Asking only until the first slot's end gives one entry at most; before that there is none,
    // and the values are 0.
    const Ticks first =
        ListStatistics(quote, isOrders ? tick::Orders : tick::FiveLevels, 0, quote.tape->hours->slots.front().End());
    const auto read = [&first](IntField field) { return first.GetCount() > 0 ? first.GetInt(0, field) : 0.0; };
    // Bids, then asks; the two values left of the four are 0.
    return {read(isOrders ? field::BidOrderVolume : field::FiveBidVolume),
            read(isOrders ? field::AskOrderVolume : field::FiveAskVolume)};
}

Fields ContractFields(const Quote& quote, const DaySoFar& day)
{
    const auto [bids, asks] = CountOrders(*quote.tape, day);
    // Counted as in the minute statistics, so the fields go on where the series ends. The
    // difference is positive when more bids than asks are filled.
    const int filledBids = CountFilled(bids, day), filledAsks = CountFilled(asks, day);
    return {{field::BidOrderVolume, bids.volume},
            {field::BidOrders, bids.orders},
            {field::AskOrderVolume, asks.volume},
            {field::AskOrders, asks.orders},
            {field::TradedVolume, day.bar.volume},
            {field::TradeCount, day.bar.trades},
            {field::FilledBids, filledBids},
            {field::FilledAsks, filledAsks},
            {field::FilledDifference, filledBids - filledAsks}};
}

bool HasStatistics(const Quote& quote, int kind) { return FindSeries(quote, kind) != nullptr; }

// The kind must be one that HasStatistics accepts, since the function found for it is called
// unchecked.
Ticks ListStatistics(const Quote& quote, int kind, int from, int place)
{
    const Tape& tape = *quote.tape;
    const auto isOver = [place](const Slot& slot) { return slot.End() <= place; };
    // Slots are in order of time, so the number of those that are over can be found by halving.
    const auto count = std::ranges::partition_point(tape.hours->slots, isOver) - tape.hours->slots.begin();
    Ticks ticks;
    // Nothing new since the entry asked for, or a symbol with an order book that isn't traded all
    // day.
    if (count <= from || (tape.totals.back() == 0 && tape.levelVolume > 0)) return ticks;
    const AddEntry add = FindSeries(quote, kind);
    // Begins at the first slot even when later entries are wanted, as the sums need all before
    // them. With five slots over and from at 3, slots 0 to 4 are counted and entries 3 and 4 are
    // added.
    for (Tally day; day.slot + 1 < count;) {
        day.AddSlot(tape);
        if (day.slot >= from) add(ticks, quote, day);
    }
    return ticks;
}
} // namespace house
