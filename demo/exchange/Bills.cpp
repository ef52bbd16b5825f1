/*
 * Turns the trades of a tape into numbered bill deals and slips four changes to earlier deals into
 * each run of 20 trades. Such a change copies the trade it precedes, with another volume and
 * price, but bears the number of the deal it changes. Since ListBillDeals resumes at an entry
 * number, it counts changes along with trades.
 */
#include "exchange/Bills.h"

#include "exchange/Random.h"
#include "exchange/TradeLists.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
constexpr int kRound = 20; // deals, among which these changes are told

enum State { Made = 0, Corrected = 1, Cancelled = 2 };
struct Change {
    int deal;
    State state;
    int before; // the deal that follows it
};
constexpr Change kChanges[] = {{3, Corrected, 6}, {3, Corrected, 12}, {8, Cancelled, 15}, {11, Corrected, 17}};
constexpr int kEntries = kRound + static_cast<int>(std::size(kChanges));

constexpr int kTenors[] = {5, 7, 10, 14, 21, 28, 30, 60, 90, 180};

void AddDeal(Ticks& ticks, const Tape& tape, const Trade& trade, int number, State state)
{
    // Drawn from the tape's key and the deal's number, so a change repeats the bill kind, deal
    // kind and tenor of the deal it names.
    const std::uint64_t chance = Mix(tape.key, static_cast<std::uint64_t>(number));
    AddTrade(ticks,
             trade,
             FieldValue(field::DealNumber, number + 1),
             FieldValue(field::BillKind, 1 + static_cast<int>(chance % 5)),
             FieldValue(field::DealKind, 1 + static_cast<int>(Mix(chance) % 2)),
             FieldValue(field::Tenor, kTenors[Mix(chance, 1) % std::size(kTenors)]),
             FieldValue(field::DealState, state));
}
} // namespace

bool HasBillDeals(const Quote& quote) { return quote.security->type == kTypeShortBill; }

Ticks ListBillDeals(const Tape& tape, int from, int place)
{
    Ticks ticks;
    // Counting starts with the round, and add drops what lies before from. For 30 that means entry
    // 24 and trade 20; entry 30 is then the change of deal 23, told before trade 26.
    int entry = from / kEntries * kEntries;
    const auto add = [&](const Trade& trade, int number, State state) {
        if (entry++ >= from) AddDeal(ticks, tape, trade, number, state);
    };
    ForEachTrade(tape, from / kEntries * kRound, place, [&](const Trade& trade, int index) {
        for (const Change& change : kChanges) {
            if (change.before != index % kRound) continue;
            Trade changed = trade;
            changed.volume *= 2;
            changed.price = tape.ladder->Up(trade.price, 20);
            add(changed, index - index % kRound + change.deal, change.state);
        }
        add(trade, index, Made);
    });
    return ticks;
}
} // namespace house
