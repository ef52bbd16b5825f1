/*
 * Works out what an auction would yield if it were held now. ListAuctions takes the times of
 * collecting orders from the tape's hours, and TrialTrade leads from the price before the auction
 * to the one that the tape already has for it. Lists and single fields both go through TrialTrade,
 * which depends on nothing but the tape, the auction and the time, so they agree with each other.
 */
#include "exchange/Auctions.h"

#include "exchange/Random.h"
#include "exchange/TradeLists.h"

#include "RvProxy/RvTypes.h"
#include "core/Time.h"
#include "kyStock/StockAttr.h"

#include <cmath>

namespace house
{
namespace
{
constexpr int kTrialsBefore = 1'800'000; // the opening auction shows its likely outcome half an hour long
constexpr int kMorningTrials = 900'000;  // and one after a night session half as long
constexpr int kTrialStep = 5000;

struct Auction {
    int slot; // that it opens or closes with
    int begin;
};

std::array<Auction, 3> ListAuctions(const Tape& tape)
{
    const auto& slots = tape.hours->slots;
    const int morning = tape.night + 1, last = tape.hours->CountSlots() - 1;
    // There are three entries in any case. Where tape.night is 0 the second begins at the start of
    // its own slot and is thus empty: no trial and no time falls into it. The last one collects
    // from the end of the slot before it.
    return {{{tape.opening, slots[tape.opening].start - kTrialsBefore},
             {morning, slots[morning].start - (tape.night > 0 ? kMorningTrials : 0)},
             {last, slots[last - 1].End()}}};
}

// Hands over each trial, from that number on.
void ForEachTrial(const Tape& tape, int from, int place, const auto& take)
{
    int number = 0;
    for (const auto& [slot, begin] : ListAuctions(tape)) {
        // The last trial comes one step before the auction itself. The opening has 1'800'000 /
        // 5000 = 360 of them, numbers 0 to 359.
        const int end = std::min(place, tape.hours->slots[slot].start - kTrialStep);
        for (int at = begin; at <= end; at += kTrialStep) {
            // Trials that are skipped are counted too, so a number means the same trial at each
            // call, and whoever has 360 goes on from 360.
            if (number++ >= from) take(TrialTrade(tape, slot, at));
        }
    }
}
} // namespace

int AuctionAt(const Tape& tape, int place)
{
    // The start of the slot no longer belongs to it: by then the auction has been held.
    for (const auto& [slot, begin] : ListAuctions(tape))
        if (place >= begin && place < tape.hours->slots[slot].start) return slot;
    return -1;
}

Trade TrialTrade(const Tape& tape, int auction, int place)
{
    // All moments of a step give the same trial, and ListTrials has the same one for it.
    place = place / kTrialStep * kTrialStep;
    const auto auctions = ListAuctions(tape);
    // The auction has to be one from ListAuctions, such as AuctionAt returns, since the result of
    // the search is used unchecked.
    const int begin = std::ranges::find(auctions, auction, &Auction::slot)->begin;
    const int until = tape.hours->slots[auction].start;
    // 1 when collecting begins, 0 when the auction is held; 0.5 with a quarter of an hour to go
    // before the opening.
    const double left = std::clamp(static_cast<double>(until - place) / (until - begin), 0.0, 1.0);
    const auto step = static_cast<std::uint64_t>(place / kTrialStep + 100'000);
    const int from = auction == tape.opening ? tape.reference : tape.prices[auction - 1];
    const int outcome = tape.IsAuction(auction) ? tape.prices[auction] : from; // a minute begins where the last ended
    // From 1000 towards 1020 with half the time left is 1010, give or take a deviation that is
    // scaled by 1000 * 0.003 * 0.5 = 1.5. Both the distance and the deviation shrink to 0, so the
    // last trials meet the outcome.
    const double wish = outcome + (from - outcome) * left + from * 0.003 * left * Bell(Mix(tape.key, step));
    Trade trade;
    trade.place = place;
    trade.price = tape.ladder->Round(std::max(wish, 1.0));
    // The deviation may lead beyond the limits. A limitUp of 0 means that there are none.
    if (tape.limitUp) trade.price = std::clamp(trade.price, tape.limitDown, tape.limitUp);
    const int before = auction == 0 ? 0 : tape.totals[auction - 1];
    // Grows from about a tenth of the auction's volume to all of it.
    trade.volume = 1 + static_cast<int>((tape.totals[auction] - before) * (1 - 0.9 * left));
    trade.bid = trade.price == tape.limitDown ? 0 : tape.ladder->Down(trade.price);
    trade.ask = trade.price == tape.limitUp ? 0 : tape.ladder->Up(trade.price);
    return trade;
}

CString WriteTrialHours(const Hours& hours)
{
    // Milliseconds to a number that reads as a clock: half past eight is minute 510, thus 8 * 100
    // + 30 = 830.
    const auto clock = [](int place) {
        const int minute = SecondOfDay(place) / 60;
        return minute / 60 * 100 + minute % 60;
    };
    const int opening = hours.slots.front().start;
    const int last = hours.CountSlots() - 1;
    const int begin = hours.slots[last - 1].End(), close = hours.slots[last].start;
    // The second time is padded to four digits, so the end can be told from the beginning: 8:30 to
    // 9:00 is 8300900.
    CString text = Format(R"(V1="%d%04d")", clock(opening - kTrialsBefore), clock(opening));
    if (begin < close) text += Format(R"( V2="%d%04d")", clock(begin), clock(close));
    const auto morning = std::ranges::upper_bound(hours.slots, daytime::NightEnds, {}, &Slot::start);
    if (hours.kind == HoursKind::FuturesWithNight)
        text += Format(R"( V2="%d%04d")", clock(morning->start - kMorningTrials), clock(morning->start));
    return text;
}

Ticks ListTrials(const Tape& tape, int from, int place)
{
    Ticks ticks;
    ForEachTrial(tape, from, place, [&](const Trade& trade) { AddTrade(ticks, trade); });
    return ticks;
}

// Of the last trade, or of the auction that is on.
int GetLikelyPrice(const Tape& tape, int place)
{
    const int auction = AuctionAt(tape, place);
    return auction >= 0 ? TrialTrade(tape, auction, place).price : tape.PriceAt(place);
}

Ticks ListOddTrials(const Quote& quote, int from, int place)
{
    Ticks ticks;
    // Prices are whole numbers of the ladder's smallest decimal. With 2 decimals a difference of 5
    // is a basis of 0.05.
    const double unit = std::pow(10, -quote.tape->ladder->Decimals());
    ForEachTrial(*quote.oddLots, from, place, [&](const Trade& trade) {
        // The whole lots may be in an auction at that moment as well; then their trial is
        // compared, not their last trade.
        const int whole = GetLikelyPrice(*quote.tape, trade.place);
        AddTrade(ticks, trade, FieldValue(field::Basis, (trade.price - whole) * unit));
    });
    return ticks;
}

Fields TrialFields(const Quote& quote, const Trade& last, int place)
{
    const Tape& tape = *quote.tape;
    const int auction = AuctionAt(tape, place);
    if (auction < 0 || quote.security->exchange != kExchTW || quote.security->type != kTypeStock) return {};
    const Trade trial = TrialTrade(tape, auction, place);
    const int change = trial.price - tape.reference;
    return {{field::TrialTime, SecondOfDay(trial.place)},
            {field::TrialPrice, trial.price},
            {field::TrialVolume, trial.volume},
            {field::TrialTotalVolume, last.total},
            {field::TrialChange, change},
            {field::TrialChangeRatio, CStockAttr::CalcPriceRatio(change, tape.reference)}};
}

Fields OddTrialFields(const Tape& oddLots, int place)
{
    const int auction = AuctionAt(oddLots, place);
    const Trade trial = auction >= 0 ? TrialTrade(oddLots, auction, place) : Trade{};
    // Unlike TrialFields, this returns its four fields without an auction too, each with kNoInt.
    const auto tell = [auction](int value) { return auction >= 0 ? value : kNoInt; };
    return {{field::OddTrialTime, tell(SecondOfDay(trial.place))},
            {field::OddTrialPrice, tell(trial.price)},
            {field::OddTrialVolume, tell(trial.volume)},
            {field::OddTrialSide, tell('0')}};
}
} // namespace house
