/*
 * Derives the trades after the close from the tapes of the day, whole lots from quote.tape and odd
 * lots from quote.oddLots. HasTradedAfterHours decides for all of them whether there is something
 * to tell. Volumes are drawn from the tape's key, so the same tape gives the same figures at each
 * call.
 */
#include "exchange/AfterHours.h"

#include "exchange/Random.h"
#include "exchange/TradeLists.h"

#include "RvProxy/RvTypes.h"

#include <cmath>

namespace house
{
namespace
{
constexpr int kAfterClose = 1 << 6; // of a trade's flags

// At least 1, also for tiny volumes: 10'000 lots give between 6 and 61.
int DrawPart(int volume, std::uint64_t chance) { return 1 + static_cast<int>(volume * Between(chance, 0.0005, 0.006)); }
} // namespace

bool HasTradedAfterHours(const Quote& quote, int place)
{
    return quote.oddLots && place >= daytime::StocksEnd && quote.tape->totals.back() > 0;
}

int GetAfterHoursVolume(const Quote& quote, int place)
{
    return HasTradedAfterHours(quote, place) ? DrawPart(quote.tape->totals.back(), Mix(quote.tape->key)) : kNoInt;
}

std::optional<Trade> GetAfterHoursOddTrade(const Quote& quote, int place)
{
    if (!HasTradedAfterHours(quote, place)) return {};
    const Tape& tape = *quote.oddLots;
    const Bar day = tape.GetDayBar();
    if (day.trades == 0) return {};
    const int close = quote.tape->prices.back();
    Trade trade{.place = daytime::StocksEnd, .price = close, .volume = DrawPart(day.volume, Mix(tape.key))};
    trade.total = day.volume + trade.volume;
    // At a limit there is no price beyond, and 0 says so.
    trade.bid = close == tape.limitDown ? 0 : tape.ladder->Down(close);
    trade.ask = close == tape.limitUp ? 0 : tape.ladder->Up(close);
    return trade;
}

void AddAfterHoursOddTrade(Ticks& ticks, const Quote& quote, int from, int place)
{
    const std::optional<Trade> trade = GetAfterHoursOddTrade(quote, place);
    // The day's trades are numbered from 0, so this one has the number day.trades: after 3 trades
    // it is still sent to whoever asks from 3 on.
    if (trade && from <= quote.oddLots->GetDayBar().trades)
        AddTrade(ticks, *trade, FieldValue(field::Basis, 0.0), FieldValue(field::TradeFlags, kAfterClose));
}
} // namespace house
