/*
 * Works out, slot by slot, how the issues of an index stand and what was traded and ordered in
 * them. MarketDay's constructor does the heavy work: AddSecurity takes one security through the
 * day and adds its running state to its class, then FitAmountsTo scales the amounts to the index's
 * turnover. After that nothing changes: a query lets At add up the classes that a kind covers, and
 * Show turns the sum into fields. Each slot's state includes what came before it, so a query for
 * one moment needs one slot only.
 */
#include "exchange/Breadth.h"

#include "exchange/Random.h"

#include "RvProxy/RvTypes.h"
#include "RvProxy/Statistics.h"

#include <cmath>

namespace house
{
namespace
{
constexpr int kHeavy = 5000; // lots a day

// These three lists stand for the members of Breadth. Add and Towards reach only what is named
// here, so a new member must be entered too, or it is neither summed nor moved between slots.
constexpr int Breadth::*kCounts[] = {&Breadth::rising,
                                     &Breadth::falling,
                                     &Breadth::unchanged,
                                     &Breadth::atLimitUp,
                                     &Breadth::atLimitDown,
                                     &Breadth::newHighs,
                                     &Breadth::newLows,
                                     &Breadth::innerIssues,
                                     &Breadth::outerIssues,
                                     &Breadth::volume,
                                     &Breadth::trades,
                                     &Breadth::bidOrderVolume,
                                     &Breadth::bidOrders,
                                     &Breadth::askOrderVolume,
                                     &Breadth::askOrders,
                                     &Breadth::limitBidVolume,
                                     &Breadth::limitBids,
                                     &Breadth::limitAskVolume,
                                     &Breadth::limitAsks};
// FitAmountsTo scales just these, so only parts of the turnover belong here. What waits at the
// five levels hasn't been traded and stays out.
constexpr double Breadth::*kAmounts[] = {&Breadth::risingAmount,
                                         &Breadth::fallingAmount,
                                         &Breadth::unchangedAmount,
                                         &Breadth::limitUpAmount,
                                         &Breadth::limitDownAmount,
                                         &Breadth::innerAmount,
                                         &Breadth::outerAmount};
constexpr Breadth::Levels Breadth::*kLevels[] = {&Breadth::levels, &Breadth::heavyLevels};

// Does the same to each pair of their values.
void ForEachValue(Breadth& first, const Breadth& second, const auto& change)
{
    for (const auto member : kCounts)
        change(first.*member, second.*member);
    for (const auto member : kAmounts)
        change(first.*member, second.*member);
    for (const auto member : kLevels) {
        Breadth::Levels& own = first.*member;
        const Breadth::Levels& other = second.*member;
        change(own.bidVolume, other.bidVolume);
        change(own.bidAmount, other.bidAmount);
        change(own.askVolume, other.askVolume);
        change(own.askAmount, other.askAmount);
    }
}

// The result is in hundredths: 500 lots in 200 orders give 250. The factor 100.0 also makes the
// product a double, where an int could overflow.
int AverageOf(int volume, int orders) { return orders > 0 ? Whole(100.0 * volume / orders) : 0; }

// Hands over the values of a kind as one entry.
void Show(int kind, const Breadth& at, int time, const auto& use)
{
    const auto showLevels = [&](const Breadth::Levels& levels) {
        use({{field::Time, time},
             {field::FiveBidVolume, levels.bidVolume},
             {field::FiveBidAmount, Whole(levels.bidAmount)},
             {field::FiveAskVolume, levels.askVolume},
             {field::FiveAskAmount, Whole(levels.askAmount)}});
    };
    // Kinds that share a case show the same fields; which classes are counted was settled by At. A
    // kind without a case never reaches use, so it yields no entry.
    switch (kind) {
    case tick::Orders:
    case tick::OrdersAll:
    case tick::OrdersFunds:
    case tick::OrdersStocks:
    case tick::OrdersCalls:
    case tick::OrdersPuts:
    case tick::OrdersBoard:
        return use({{field::Time, time},
                    {field::LimitBidVolume, at.limitBidVolume},
                    {field::LimitBids, at.limitBids},
                    {field::LimitAskVolume, at.limitAskVolume},
                    {field::LimitAsks, at.limitAsks},
                    {field::BidOrderVolume, at.bidOrderVolume},
                    {field::BidOrders, at.bidOrders},
                    {field::AskOrderVolume, at.askOrderVolume},
                    {field::AskOrders, at.askOrders},
                    {field::TradedVolume, at.volume},
                    {field::TradeCount, at.trades},
                    {field::AverageBid, AverageOf(at.bidOrderVolume, at.bidOrders)},
                    {field::AverageAsk, AverageOf(at.askOrderVolume, at.askOrders)},
                    {field::AverageTrade, AverageOf(at.volume, at.trades)}});
    case tick::TradedIssues:
    case tick::TradedIssuesNoWarrants: {
        const bool isKnown = at.innerIssues + at.outerIssues > 0; // not before the first trade with a side
        return use({{field::Time, time},
                    {field::InnerIssues, isKnown ? at.innerIssues : kNoInt},
                    {field::OuterIssues, isKnown ? at.outerIssues : kNoInt}});
    }
    case tick::TradedAmounts:
    case tick::AmountsNoWarrants:
        return use({{field::Time, time},
                    {field::InnerVolume, Whole(at.innerAmount)},
                    {field::OuterVolume, Whole(at.outerAmount)}});
    case tick::Issues:
    case tick::IssuesNoWarrants:
        return use({{field::Time, time},
                    {field::RisingIssues, at.rising},
                    {field::FallingIssues, at.falling},
                    {field::UnchangedIssues, at.unchanged},
                    {field::LimitUpIssues, at.atLimitUp},
                    {field::LimitDownIssues, at.atLimitDown}});
    case tick::IssueVolumes:
    case tick::IssueVolumesNoWarrants:
        return use({{field::Time, time},
                    {field::RisingVolume, Whole(at.risingAmount)},
                    {field::FallingVolume, Whole(at.fallingAmount)},
                    {field::LimitUpVolume, Whole(at.limitUpAmount)},
                    {field::LimitDownVolume, Whole(at.limitDownAmount)},
                    {field::UnchangedVolume, Whole(at.unchangedAmount)}});
    case tick::NewHighsLows:
        return use({{field::Time, time}, {field::NewHighIssues, at.newHighs}, {field::NewLowIssues, at.newLows}});
    case tick::FiveLevels:
    case tick::FiveLevelsValid: return showLevels(at.levels);
    case tick::FiveLevelsHeavy: return showLevels(at.heavyLevels);
    default: return;
    }
}

// --- What a slot adds to the day of one security.

void AddTrades(Breadth& now, const Tape& tape, const SlotPlan& plan, bool isAuction, double unit)
{
    const Bar& bar = plan.bar;
    const double price = plan.middle * unit;
    // Must be read before the assignments below, since GetAmount sums the three amounts they
    // overwrite. The whole day's amount follows the issue: with 300 as rising and 50 more traded
    // at a close under the reference, falling becomes 350 and rising 0.
    const double amount = now.GetAmount() + price * bar.volume;
    now.volume += bar.volume;
    now.trades += bar.trades;
    now.innerAmount += price * plan.innerVolume;
    now.outerAmount += price * plan.outerVolume;
    if (!isAuction) { // which leaves the side of the last trade that had one
        // Exactly one of the two is set, and equal volumes count as outer.
        now.outerIssues = plan.outerVolume >= plan.innerVolume;
        now.innerIssues = plan.outerVolume < plan.innerVolume;
    }
    now.rising = bar.close > tape.reference;
    now.falling = bar.close < tape.reference;
    now.unchanged = bar.close == tape.reference;
    now.atLimitUp = now.rising && bar.close == tape.limitUp;
    now.atLimitDown = now.falling && bar.close == tape.limitDown; // the cheapest warrants can't fall
    // One of these three holds the full amount, which is how GetAmount finds it again in the next
    // slot. The limit amounts below only repeat it and must stay out of that sum.
    now.risingAmount = now.rising ? amount : 0;
    now.fallingAmount = now.falling ? amount : 0;
    now.unchangedAmount = now.unchanged ? amount : 0;
    now.limitUpAmount = now.atLimitUp ? amount : 0;
    now.limitDownAmount = now.atLimitDown ? amount : 0;
}

// More is ordered than traded, most on the side that moves the price.
void AddOrders(Breadth& now, const SlotPlan& plan, bool isAuction)
{
    const Bar& bar = plan.bar;
    // Orders come to all that was traded, plus half of the eager part, plus one. Of 100 lots with
    // 60 outer and 40 inner, 131 are bid and 121 asked. In an auction that closes above the
    // reference it is 151 against 101; at the reference neither side wins.
    const auto count = [isAuction](int all, int eager, bool wins) {
        if (isAuction) eager = wins ? all : 0; // its trades have no side
        return all + eager / 2 + 1;
    };
    // AddTrades must have run for this slot already, as its rising, falling and limit flags decide
    // here.
    now.bidOrderVolume += count(bar.volume, plan.outerVolume, now.rising);
    now.askOrderVolume += count(bar.volume, plan.innerVolume, now.falling);
    now.bidOrders += count(bar.trades, plan.outerTrades, now.rising);
    now.askOrders += count(bar.trades, plan.innerTrades, now.falling);
    // These sums remain when the price leaves the limit again, unlike the limit amounts, which
    // follow the latest close.
    if (now.atLimitUp) { // whoever still wants to buy waits there
        now.limitBidVolume += bar.volume;
        now.limitBids += bar.trades;
    } else if (now.atLimitDown) {
        now.limitAskVolume += bar.volume;
        now.limitAsks += bar.trades;
    }
}

// At a limit nobody stands on the other side.
Breadth::Levels MakeLevels(const Breadth& now, const Tape& tape, const SlotPlan& plan, double unit)
{
    // The mood splits ten times levelVolume between the sides: with a mood of 4 and a levelVolume
    // of 50, 200 are bid and 300 asked. This replaces the levels of the slot before and is not
    // added to them.
    const double mood = Between(plan.chance, 3, 7), price = plan.bar.close * unit;
    const int bids = now.atLimitDown ? 0 : static_cast<int>(tape.levelVolume * mood);
    const int asks = now.atLimitUp ? 0 : static_cast<int>(tape.levelVolume * (10 - mood));
    return {.bidVolume = bids, .bidAmount = bids * price, .askVolume = asks, .askAmount = asks * price};
}

// Keep this in step with the cases of Show: a kind listed only here would pass HasTicks yet give
// no entries, and one missing here gets nothing from ListTicks.
constexpr std::array kKinds = {tick::Orders,
                               tick::OrdersAll,
                               tick::OrdersFunds,
                               tick::OrdersStocks,
                               tick::OrdersCalls,
                               tick::OrdersPuts,
                               tick::OrdersBoard,
                               tick::TradedIssues,
                               tick::TradedAmounts,
                               tick::Issues,
                               tick::IssueVolumes,
                               tick::TradedIssuesNoWarrants,
                               tick::AmountsNoWarrants,
                               tick::IssuesNoWarrants,
                               tick::IssueVolumesNoWarrants,
                               tick::NewHighsLows,
                               tick::FiveLevels,
                               tick::FiveLevelsValid,
                               tick::FiveLevelsHeavy};
} // namespace

// The clamp comes first because lround and the cast give no dependable result for a number outside
// their type; 2e9 still fits a 32-bit int.
int Whole(double value) { return static_cast<int>(std::lround(std::clamp(value, -2e9, 2e9))); }

void Breadth::Add(const Breadth& other)
{
    ForEachValue(*this, other, [](auto& sum, const auto& more) { sum += more; });
}

Breadth Breadth::Towards(const Breadth& next, double part) const
{
    Breadth between = *this;
    ForEachValue(between, next, [part]<class T>(T& value, const T& later) {
        // Moves by a rounded part of the gap, up or down: from 10 to 13 at 0.5 the step of 1.5
        // becomes 2 and gives 12. Amounts move in whole units as well.
        value += static_cast<T>(std::round((later - value) * part));
    });
    return between;
}

MarketDay::MarketDay(const Model& model, int place, int day) : hours_(Hours::Of(model.GetListing()[place].hours))
{
    // AddSecurity fills as many slots as the vector has, so the size must be set first. Classes
    // that get no security then count as zero.
    for (auto& slots : classes_)
        slots.resize(hours_.slots.size());
    const Security& index = model.GetListing()[place];
    for (const int member : index.members)
        AddSecurity(model, member, day, classes_[Stocks]);
    const auto& all = model.GetListing().All();
    // Only an index of a whole market goes on to the funds and warrants of its board; for others
    // those three classes stay at zero.
    for (int i = 0; index.isWholeMarket && i < std::ssize(all); ++i) {
        const Security& security = all[i];
        if (security.board != index.board || !(IsFund(security) || security.IsWarrant())) continue;
        AddSecurity(model, i, day, classes_[IsFund(security) ? Funds : security.isCall ? Calls : Puts]);
    }
    // Has to come last, since the factor is found from the sum of all classes. The index needs a
    // tape of its own for this day.
    FitAmountsTo(*model.GetTape(place, day));
}

// The index tells the turnover of all, so the parts must add up to it.
void MarketDay::FitAmountsTo(const Tape& index)
{
    for (std::size_t slot = 0; slot < hours_.slots.size(); ++slot) {
        double all = 0;
        for (const auto& slots : classes_)
            all += slots[slot].GetAmount();
        // With 800 added up and an index total of 1000, every amount is multiplied by 1.25, so the
        // shares of classes, sides and directions stay as they were. Where nothing was traded, 1
        // avoids a division by zero.
        const double part = all > 0 ? index.totals[slot] / all : 1;
        for (auto& slots : classes_) {
            for (const auto member : kAmounts)
                slots[slot].*member *= part;
        }
    }
}

void MarketDay::AddSecurity(const Model& model, int place, int day, std::vector<Breadth>& slots)
{
    const auto tape = model.GetTape(place, day);
    // A security without any turnover that day is left out altogether, and isn't even counted as
    // unchanged.
    if (!tape || tape->totals.back() == 0) return;
    const Security& security = model.GetListing()[place];
    const double unit = AmountUnitOf(security);
    // The range ends the day before, so today's closes can go beyond it. Merely matching the old
    // extreme makes no new high or low.
    const auto [lowest, highest] = model.GetRange(place, day - kExtremeDays, day - 1);

    Breadth now; // of this security alone
    for (std::size_t slot = 0; slot < slots.size(); ++slot) {
        // The index's slot numbers are used for this tape, so both must keep the same hours.
        const SlotPlan plan = tape->PlanSlot(static_cast<int>(slot));
        // Without trades the state is left alone and added again below: the issue keeps its last
        // standing, and before its first trade it adds only zeros.
        if (plan.bar.trades > 0) {
            const bool isAuction = hours_.slots[slot].length == 0;
            AddTrades(now, *tape, plan, isAuction, unit);
            AddOrders(now, plan, isAuction);
            now.newHighs = plan.bar.close > highest;
            now.newLows = plan.bar.close < lowest;
            now.levels = MakeLevels(now, *tape, plan, unit);
            if (security.dayVolume > kHeavy) now.heavyLevels = now.levels;
        }
        slots[slot].Add(now);
    }
}

Breadth MarketDay::At(int kind, int slot) const
{
    // Starts from an empty sum each time, so the stored classes are never changed by a query. The
    // slot must exist, as it isn't checked here.
    const auto of = [&](std::initializer_list<Class> classes) {
        Breadth sum;
        for (const Class one : classes)
            sum.Add(classes_[one][slot]);
        return sum;
    };
    switch (kind) {
    case tick::OrdersFunds: return of({Funds});
    case tick::OrdersStocks: return of({Stocks});
    case tick::OrdersCalls: return of({Calls});
    case tick::OrdersPuts: return of({Puts});
    case tick::AmountsNoWarrants:
    case tick::IssuesNoWarrants:
    case tick::TradedIssuesNoWarrants:
    case tick::IssueVolumesNoWarrants: return of({Stocks, Funds});
    default: return of({Stocks, Funds, Calls, Puts});
    }
}

Breadth MarketDay::GetOpening(bool withWarrants) const
{
    // The kind only chooses the classes; the result holds all values, not just the counts of
    // issues.
    return At(withWarrants ? tick::Issues : tick::IssuesNoWarrants, 0);
}

Breadth MarketDay::GetEnd(bool withWarrants) const
{
    return At(withWarrants ? tick::Issues : tick::IssuesNoWarrants, hours_.CountSlots() - 1);
}

Fields MarketDay::ToFields(int place) const
{
    // Slots follow each other in time, so the number that have ended, less one, is the latest
    // finished slot. One still running is not told.
    const auto passed = std::ranges::count_if(hours_.slots, [&](const Slot& slot) { return slot.End() <= place; });
    Fields fields;
    if (passed == 0) return fields;
    const int slot = static_cast<int>(passed) - 1;
    // One sum serves all the kinds below, because At takes all four classes for each of them. A
    // kind limited to some classes would need its own.
    const Breadth now = At(tick::Issues, slot);
    for (const int kind : {tick::Orders,
                           tick::TradedIssues,
                           tick::TradedAmounts,
                           tick::Issues,
                           tick::IssueVolumes,
                           tick::NewHighsLows,
                           tick::FiveLevels})
        Show(kind, now, SecondOfDay(hours_.slots[slot].End()), [&](std::initializer_list<FieldValue> values) {
            fields.Set(Fields(values));
        });
    return fields;
}

Fields MarketDay::DivideAmount(int place, int total) const
{
    constexpr std::pair<Class, IntField> kParts[] = {{Stocks, field::StocksAmount},
                                                     {Funds, field::FundsAmount},
                                                     {Calls, field::CallsAmount},
                                                     {Puts, field::PutsAmount}};
    const auto passed = std::ranges::count_if(hours_.slots, [&](const Slot& slot) { return slot.End() <= place; });
    // The total is told even before the first slot has ended; its division has to wait for one.
    Fields fields{{field::BoardAmount, total}};
    if (passed == 0) return fields;
    const std::size_t slot = static_cast<std::size_t>(passed) - 1;
    double all = 0;
    for (const auto& [part, field] : kParts)
        all += classes_[part][slot].GetAmount();
    // Applies the proportions to the given total: 700 of 800 in stocks make 875 of 1000. Each
    // share is rounded by itself, so together they may miss the total slightly.
    const auto shareOf = [&](double amount) { return all > 0 ? Whole(total * amount / all) : 0; };
    for (const auto& [part, field] : kParts)
        fields.Set({field, shareOf(classes_[part][slot].GetAmount())});
    const Breadth now = At(tick::TradedAmounts, static_cast<int>(slot));
    fields.Set({field::InnerVolume, shareOf(now.innerAmount)});
    fields.Set({field::OuterVolume, shareOf(now.outerAmount)});
    return fields;
}

bool MarketDay::HasTicks(int kind) const { return std::ranges::find(kKinds, kind) != kKinds.end(); }

Ticks MarketDay::ListTicks(int kind, int from, int place) const
{
    Ticks ticks;
    if (!HasTicks(kind)) return ticks;
    // Slot and entry numbers are the same here, so from is simply the first slot wanted.
    for (int slot = from; slot < hours_.CountSlots() && hours_.slots[slot].End() <= place; ++slot) {
        Show(kind, At(kind, slot), SecondOfDay(hours_.slots[slot].End()), [&](std::initializer_list<FieldValue> entry) {
            ticks.Add(entry);
        });
    }
    return ticks;
}

Ticks MarketDay::ListSteps(int kind, int from, int place) const
{
    constexpr int kStep = 2000; // milliseconds
    Ticks ticks;
    int step = 0;
    // Begins at slot 1, as each entry lies between the states of two slots. The test is on the
    // start, so a minute still running is told as far as place.
    for (int slot = 1; slot < hours_.CountSlots() && hours_.slots[slot].start <= place; ++slot) {
        const Slot& minute = hours_.slots[slot];
        // A slot of 60,000 gives 30 steps; an auction without length still gives one, at its own
        // time.
        const int steps = std::max(minute.length / kStep, 1);
        // Slots wholly before from are passed without adding up their classes. With from = 45 and
        // 30 steps to a slot, slot 1 is passed, and slot 2 begins with part 16, which is 32
        // seconds in.
        if (step + steps <= from) {
            step += steps;
            continue;
        }
        const Breadth before = At(kind, slot - 1), after = At(kind, slot);
        for (int part = 1; part <= steps; ++part, ++step) {
            const int end = minute.start + minute.length * part / steps;
            // Entries left out still advance step, which keeps the numbering the same whatever
            // from is.
            if (end > place || step < from) continue;
            Show(kind,
                 before.Towards(after, 1.0 * part / steps),
                 SecondOfDay(end),
                 [&](std::initializer_list<FieldValue> entry) { ticks.Add(entry); });
        }
    }
    return ticks;
}
} // namespace house
