/*
 * Lists ticks for an index that are finer or earlier than the entries of its own tape. ListDigest
 * either divides the trades of the tape into steps of a second or asks the market for its steps;
 * ListLeadingLine reads prices from later slots. In the two lists made here, from counts the
 * entries to leave out and place is the moment to stop at, so a caller can go on where it ended.
 */
#include "exchange/Digest.h"

#include "RvProxy/RvTypes.h"

#include <cmath>

namespace house
{
namespace
{
constexpr int kLeadingLine = 11;
constexpr int kLead = 3; // minutes

// A second at a time from one price of the index to the next.
Ticks ListIndexSteps(const Tape& tape, int from, int place)
{
    Ticks ticks;
    int step = 0;
    std::vector<Trade> trades;
    for (int slot = 1; slot < tape.hours->CountSlots() && tape.hours->slots[slot].start <= place; ++slot) {
        const Slot& minute = tape.hours->slots[slot];
        const int steps = std::max(minute.length / 1000, 1);
        // Minutes that were told before are only counted, without listing their trades.
        if (step + steps <= from) {
            step += steps;
            continue;
        }
        trades.clear();
        tape.ListTrades(slot, trades);
        const int count = static_cast<int>(trades.size());
        for (int part = 0; part < steps; ++part, ++step) {
            const int end = minute.start + minute.length * (part + 1) / steps;
            // A step that is left out still counts, so that the numbers behind from stay the same
            // at any moment.
            if (end > place || step < from || count == 0) continue;
            // Finds the trade this second leads to and the seconds it spans. With 60 steps and 12
            // trades, part 7 belongs to trade 1, which spans 5 to 10, so way is (8 - 5) / 5 = 0.6.
            // There must not be more trades than steps, or a span would be empty.
            const int next = part * count / steps, first = next * steps / count, last = (next + 1) * steps / count;
            const double way = 1.0 * (part + 1 - first) / (last - first);
            const int before = next > 0 ? trades[next - 1].price : tape.prices[slot - 1];
            ticks.Add({{field::Time, SecondOfDay(end)},
                       {field::Price, before + static_cast<int>(std::lround((trades[next].price - before) * way))},
                       {field::Volume, trades[next].volume / (last - first)}});
        }
    }
    return ticks;
}
} // namespace

Ticks ListDigest(const Quote& quote, int kind, int from, int place)
{
    if (kind == tick::Trades) return ListIndexSteps(*quote.tape, from, place);
    return quote.market ? quote.market->ListSteps(kind, from, place) : Ticks();
}

bool HasLeadingLine(const Quote& quote, int kind)
{
    const int exchange = quote.security->exchange;
    return kind == kLeadingLine && quote.security->type == kTypeIndex && (exchange == kExchSH || exchange == kExchSZ);
}

// It knows where the index will be in a few minutes, and makes a little more of it.
Ticks ListLeadingLine(const Quote& quote, int from, int place)
{
    constexpr double kEager = 1.1;
    const Tape& tape = *quote.tape;
    Ticks ticks;
    for (int slot = from + 1; slot < tape.hours->CountSlots() && tape.hours->slots[slot].End() <= place; ++slot) {
        // Near the end there is nothing further ahead, so the last minutes all show the closing
        // price.
        const int ahead = tape.prices[std::min(slot + kLead, tape.hours->CountSlots() - 1)];
        ticks.Add({{field::Time, SecondOfDay(tape.hours->slots[slot].End())},
                   {field::Price, tape.reference + static_cast<int>((ahead - tape.reference) * kEager)}});
    }
    return ticks;
}
} // namespace house
