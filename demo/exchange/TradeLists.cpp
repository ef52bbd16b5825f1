/*
 * Turns a day's tape into numbered series: the usual trades, those trades mixed with some made
 * beside the book, or marks that point at the usual ones. The lists with extra entries reckon from
 * the wanted entry back to the start of a round of trades, then skip whatever comes before that
 * entry.
 */
#include "exchange/TradeLists.h"

#include "exchange/Random.h"

#include "RvProxy/RvTypes.h"
#include "core/Time.h"

namespace house
{
namespace
{
constexpr int kRound = 12; // usual trades, before the last of which there is one beside the book

// It counts in no total.
std::pair<Trade, char> MakeBeside(const Quote& quote, const Trade& trade, int index)
{
    // Key and number alone settle the draw, so reading again from another entry gives the same
    // trade and mark.
    const std::uint64_t chance = Mix(quote.tape->key, static_cast<std::uint64_t>(index));
    const char mark = "DMP"[chance % 3];
    const int lot = quote.security->lotSize;
    Trade beside = trade;
    beside.volume = mark == 'D' ? 1 + static_cast<int>(Share(chance) * (lot - 1)) : lot * trade.volume;
    // It is told just before the usual trade, whose volume the total must not hold yet.
    beside.total -= trade.volume;
    beside.side = Side::None;
    return {beside, mark};
}
} // namespace

Ticks ListTrades(const Tape& tape, int from, int place)
{
    Ticks ticks;
    ForEachTrade(tape, from, place, [&](const Trade& trade, int) { AddTrade(ticks, trade); });
    return ticks;
}

bool HasSpecialTrades(const Quote& quote)
{
    return quote.security->exchange == kExchHK && quote.security->type == kTypeOtherStock;
}

Ticks ListAllTrades(const Quote& quote, int from, int place)
{
    const Tape& tape = *quote.tape;
    Ticks ticks;
    // A round takes 13 entries for 12 trades. From entry 30, counting starts at entry 26 with
    // trade 24; trades 24 to 27 are skipped and trade 28 is the first one told.
    int entry = from / (kRound + 1) * (kRound + 1);
    const auto add = [&](const Trade& trade, int mark, int number) {
        if (entry++ < from) return;
        AddTrade(ticks, trade, FieldValue(field::Mark, mark), FieldValue(field::UsualTrade, number));
    };
    ForEachTrade(tape, from / (kRound + 1) * kRound, place, [&](const Trade& trade, int index) {
        if (index % kRound == kRound - 1) {
            const auto [beside, mark] = MakeBeside(quote, trade, index);
            add(beside, mark, 0);
        }
        // Numbers count from 1 here, which leaves 0 to a trade beside the book.
        add(trade, tape.IsContinuous(trade.place) ? kNoInt : 'U', index + 1);
    });
    return ticks;
}

Ticks ListMarks(const Quote& quote, int from, int place)
{
    const Tape& tape = *quote.tape;
    Ticks ticks;
    const int round = std::max(from - 1, 0); // only the last mark of a day is an auction's, all others are the rounds'
    // Going one round back matters when the auction's trade also ends a round: if that is trade
    // 59, its marks are entries 4 and 5, and reading from 5 must start at trade 48, not 60.
    int entry = round;
    const auto add = [&](const Trade& trade, int mark, int index) {
        if (entry++ < from) return;
        AddTrade(ticks, trade, FieldValue(field::Mark, mark), FieldValue(field::MarkedTrade, index));
    };
    ForEachTrade(tape, round * kRound, place, [&](const Trade& trade, int index) {
        if (index % kRound == kRound - 1) {
            const auto [beside, mark] = MakeBeside(quote, trade, index);
            add(beside, mark, index);
        }
        if (!tape.IsContinuous(trade.place)) add(trade, 'U', index);
    });
    return ticks;
}
} // namespace house
