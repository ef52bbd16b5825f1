/*
 * Works out the trades of a day from two rows, the prices and the running totals, with chance
 * drawn from the key alone, so the same question gets the same answer each time. PlanSlot settles
 * a slot's bar and how it divides between bid and ask; ListTrades spreads that plan over single
 * trades that add up to it again. Until, PriceAt and GetDayBar build on these. Until also keeps
 * the sum of the finished slots, so the rows and the other settings must be complete before it is
 * first asked.
 */
#include "exchange/Tape.h"

#include "exchange/Random.h"

#include <algorithm>
#include <ranges>

namespace house
{
namespace
{
// How much of a volume the first trades of several take; every trade takes at least one.
int SumOfFirst(int count, int trades, int volume, std::uint64_t chance)
{
    if (count <= 0) return 0;
    if (count >= trades) return volume;
    // One unit is set aside for each trade and only the rest is shared out, so the volume must be
    // no smaller than the number of trades. For 2 of 4 trades, a volume of 104 and a Share of 0.5,
    // part is 2.5 / 5 and the result 2 + 50 = 52.
    const double part = (count + Share(Mix(chance, static_cast<std::uint64_t>(count)))) / (trades + 1);
    return count + static_cast<int>((volume - trades) * part);
}
} // namespace

void Bar::Add(const Bar& next)
{
    // An empty bar has zeros for prices, which would pull the low down to 0.
    if (next.trades == 0) return;
    if (trades == 0) {
        *this = next;
        return;
    }
    high = std::max(high, next.high);
    low = std::min(low, next.low);
    close = next.close;
    volume += next.volume;
    trades += next.trades;
}

void DaySoFar::Add(const Trade& trade)
{
    // Has to be read before last is overwritten; after the first trade it is 0.
    before = last.price;
    last = trade;
    bar.Add({trade.price, trade.price, trade.price, trade.price, trade.volume, 1});
    // Auction and index trades count in the bar but on neither side, so inner and outer volume
    // together can be less than the bar's.
    if (trade.side != Side::None) {
        const bool isInner = trade.side == Side::Bid;
        (isInner ? innerTrades : outerTrades) += 1;
        (isInner ? innerVolume : outerVolume) += trade.volume;
    }
    amount += static_cast<double>(trade.price) * trade.volume;
}

// Counting from the end of the night gives a slot the same chance with or without night slots:
// with 5 of them, slot 7 draws what slot 2 draws otherwise.
std::uint64_t Tape::GetChance(int slot) const { return Mix(key, static_cast<std::uint64_t>(slot - night)); }

SlotPlan Tape::PlanSlot(int slot) const
{
    SlotPlan plan;
    plan.chance = GetChance(slot);
    const int volume = totals[slot] - (slot > 0 ? totals[slot - 1] : 0);
    const int close = prices[slot];
    plan.middle = close;
    // A quiet slot has a bar without trades, yet its middle is still the price. An index goes on,
    // for it is told even without volume.
    if (volume == 0 && levelVolume > 0) return plan;

    plan.bar = {close, close, close, close, volume, 1};
    if (IsAuction(slot)) return plan;

    // Slot 0 must have returned by now, as an auction or without volume, because a slot opens at
    // the close of the one before.
    const int open = prices[slot - 1];
    Bar& bar = plan.bar;
    if (levelVolume == 0) {
        bar.trades = pace;
    } else {
        // A pace of 10 gives from 4 to 16 trades, but never more than the volume, so that each has
        // at least one unit.
        bar.trades = std::clamp(static_cast<int>(pace * Between(plan.chance, 0.4, 1.6)), 1, volume);
        double outer = 0.4 + (close > open ? 0.1 : 0) - (close < open ? 0.1 : 0) + 0.2 * Share(Mix(plan.chance));
        if (open == close && close == limitUp) outer = 0; // nobody asks there
        if (open == close && close == limitDown) outer = 1;
        plan.outerTrades = static_cast<int>(bar.trades * outer + 0.5);
        // The bounds leave at least one unit for each trade on either side. With volume 20, 8
        // trades and outer at 0.5, 4 trades take 10, which may lie between 4 and 16.
        plan.outerVolume = plan.outerTrades == 0            ? 0
                           : plan.outerTrades == bar.trades ? volume
                                                            : std::clamp(static_cast<int>(volume * outer),
                                                                         plan.outerTrades,
                                                                         volume - bar.trades + plan.outerTrades);
        plan.innerTrades = bar.trades - plan.outerTrades;
        plan.innerVolume = volume - plan.outerVolume;
    }
    if (bar.trades == 1) return plan;

    bar.open = open;
    bar.high = std::max(open, close);
    bar.low = std::min(open, close);
    // ListTrades reaches the high and the low with its second and second-last trade, which takes
    // four trades. Its condition for swings must match this one, or the bar would show prices that
    // no trade has.
    if (bar.trades >= 4 && levelVolume > 0) {
        if (plan.chance & 1 && bar.high != limitUp) bar.high = ladder->Up(bar.high);
        if (plan.chance & 2 && bar.low != limitDown && ladder->Down(bar.low) > 0) bar.low = ladder->Down(bar.low);
    }
    plan.middle = (bar.open + bar.high + bar.low + bar.close) / 4.0;
    return plan;
}

Bar Tape::GetBar(int slot) const { return PlanSlot(slot).bar; }

Bar Tape::GetDayBar() const
{
    Bar day;
    for (int slot = 0; slot < hours->CountSlots(); ++slot)
        day.Add(GetBar(slot));
    return day;
}

// Wider at night, in the first minutes and where little is traded.
void Tape::SetBestPrices(Trade& trade, int slot) const
{
    if (levelVolume == 0) return;
    // One step at least; a slow pace adds 1 to 4, drawn from the top two bits, and the first five
    // slots and the night add one more.
    const int steps = 1 + (pace < 3 ? 1 + static_cast<int>(GetChance(slot) >> 62) : 0) + (slot - night < 5 ? 1 : 0);
    const bool atAsk = trade.side == Side::Ask;
    trade.bid = atAsk ? ladder->Down(trade.price, steps) : trade.price;
    trade.ask = atAsk ? trade.price : ladder->Up(trade.price, steps);
    if (limitUp == 0) return;
    trade.bid = std::max(trade.bid, limitDown);
    trade.ask = std::min(trade.ask, limitUp);
    // At a limit one side is empty: 0 stands for nobody there, and GetBook then leaves that side
    // blank.
    if (trade.price == limitUp) {
        trade.bid = limitUp;
        trade.ask = 0;
    } else if (trade.price == limitDown) {
        trade.bid = 0;
        trade.ask = limitDown;
    }
}

void Tape::ListTrades(int slot, std::vector<Trade>& trades) const
{
    const SlotPlan plan = PlanSlot(slot);
    const Bar& bar = plan.bar;
    const Slot& when = hours->slots[slot];
    const int before = slot > 0 ? totals[slot - 1] : 0;
    // An index is told for the time that has passed. Of what has no volume a minute's last price comes within it.
    const bool isAuction = IsAuction(slot);
    // The last trade of an index falls exactly on start + length, so a day without any volume is
    // shortened by one to keep it inside the slot.
    const int length = isAuction ? 0 : totals.back() > 0 ? when.length : when.length - 1;
    const int innerTrades = bar.trades - plan.outerTrades;  // those of an auction, too
    const bool swings = levelVolume > 0 && bar.trades >= 4; // an index goes straight on
    const bool rises = bar.close > bar.open;
    int outer = 0;
    for (int i = 0; i < bar.trades; ++i) {
        const std::uint64_t chance = Mix(plan.chance, static_cast<std::uint64_t>(i) + 100);
        Trade trade;
        const double part = levelVolume == 0 ? i + 1 : i + Share(chance); // indices are told at even times
        trade.place = when.start + static_cast<int>(length * part / bar.trades);

        // The last trade is tested first, so a single trade gets the close. Four trades of a
        // rising bar go open, low, high, close; those of a falling one open, high, low, close.
        if (i == bar.trades - 1) trade.price = bar.close;
        else if (i == 0) trade.price = bar.open;
        else if (i == 1 && swings) trade.price = rises ? bar.low : bar.high;
        else if (i == bar.trades - 2 && swings) trade.price = rises ? bar.high : bar.low;
        else {
            const double middle = bar.open + (bar.close - bar.open) * (static_cast<double>(i) / (bar.trades - 1));
            const double wish = middle + ladder->StepAt(bar.close) * Between(Mix(chance), -1.5, 1.5);
            // The clamp keeps the wandering price within the bar, so the trades never contradict
            // GetBar.
            trade.price = std::clamp(ladder->Round(std::max(wish, 1.0)), bar.low, bar.high);
        }

        if (levelVolume == 0) {
            // Multiplied in 64 bits, as volume times trades may not fit an int. A volume of 100 in
            // 3 trades gives 33, 66 and 100.
            trade.total = before + static_cast<int>(static_cast<std::int64_t>(bar.volume) * (i + 1) / bar.trades);
        } else {
            // Spreads the trades at the ask evenly: with 2 of 5, the third and the fifth are at
            // the ask.
            const bool atAsk = (i + 1) * plan.outerTrades / bar.trades > outer;
            outer += atAsk ? 1 : 0;
            trade.total = before + SumOfFirst(outer, plan.outerTrades, plan.outerVolume, plan.chance) +
                          SumOfFirst(i + 1 - outer, innerTrades, bar.volume - plan.outerVolume, ~plan.chance);
            trade.side = isAuction ? Side::None : atAsk ? Side::Ask : Side::Bid;
        }
        // The list may already hold trades of earlier slots, so the first trade here counts from
        // before, not from the list's last entry.
        trade.volume = trade.total - (i > 0 ? trades.back().total : before);
        SetBestPrices(trade, slot);
        trades.push_back(trade);
    }
}

int Tape::SlotAt(int place) const
{
    // Finds the first slot that starts later and goes one back: with starts 0, 60 and 120, place
    // 59 gives 0 and place 60 gives 1.
    const auto after = std::ranges::upper_bound(hours->slots, place, {}, &Slot::start);
    return static_cast<int>(after - hours->slots.begin()) - 1;
}

bool Tape::IsContinuous(int place) const
{
    const int slot = SlotAt(place);
    return slot > 0 && place < hours->slots[slot].End();
}

int Tape::PriceAt(int place) const
{
    std::vector<Trade> trades;
    // Goes back over slots without trades, or whose trades are all still to come. The list is
    // cleared each time because ListTrades appends.
    for (int slot = SlotAt(place); slot >= 0; --slot, trades.clear()) {
        ListTrades(slot, trades);
        for (const Trade& trade : trades | std::views::reverse)
            if (trade.place <= place) return trade.price;
    }
    return reference;
}

DaySoFar Tape::Until(int place) const
{
    const int last = SlotAt(place);
    if (last < 0) return {};
    std::vector<Trade> trades;
    const std::lock_guard guard(sums_.lock);
    // The sums only grow, so a question about an earlier slot starts again from nothing. The lock
    // is held because const calls share them.
    if (sums_.slots > last) {
        sums_.day = {};
        sums_.slots = 0;
    }
    for (; sums_.slots < last; ++sums_.slots, trades.clear()) {
        ListTrades(sums_.slots, trades);
        for (const Trade& trade : trades)
            sums_.day.Add(trade);
    }
    // The current slot is added to a copy: only part of its trades may have happened, and the kept
    // sums must hold whole slots.
    DaySoFar day = sums_.day;
    ListTrades(last, trades);
    for (const Trade& trade : trades)
        if (trade.place <= place) day.Add(trade);
    // Before the first trade only bid and ask are filled in, around the slot's price; last.price
    // stays 0.
    if (day.bar.trades == 0 && totals.back() > 0 && IsContinuous(place)) {
        Trade expected{.price = prices[last]};
        SetBestPrices(expected, last);
        day.last.bid = expected.bid;
        day.last.ask = expected.ask;
    }
    return day;
}

Book Tape::GetBook(const Trade& last, int number) const
{
    Book book;
    if (levelVolume == 0) return book;
    const auto fill = [&](std::array<Level, kLevels>& levels, int price, int worst, auto next) {
        for (Level& level : levels) {
            if (price <= 0) return;
            const std::uint64_t chance =
                Mix(key + static_cast<std::uint64_t>(number), static_cast<std::uint64_t>(price));
            // The volume hangs on the tape's key, the number and the price alone, so asking again
            // gives the same book. A levelVolume of 10 gives 3 to 23.
            level = {price, 1 + static_cast<int>(levelVolume * Between(chance, 0.2, 2.2))};
            if (price == worst) return;
            price = next(price);
        }
    };
    fill(book.bids, last.bid, limitDown, [&](int price) { return ladder->Down(price); });
    fill(book.asks, last.ask, limitUp, [&](int price) { return ladder->Up(price); });
    return book;
}
} // namespace house
