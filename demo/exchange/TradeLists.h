// The trades of a day as the market tells them in series.
#pragma once

#include "exchange/Quotes.h"

namespace house
{
// With more values of the same entry.
template <class... More>
void AddTrade(Ticks& ticks, const Trade& trade, const More&... more)
{
    ticks.Add({{field::Time, SecondOfDay(trade.place)},
               {field::Price, trade.price},
               {field::BestBid, trade.bid},
               {field::BestAsk, trade.ask},
               {field::Volume, trade.volume},
               {field::TotalVolume, trade.total},
               {field::Side, static_cast<int>(trade.side)},
               more...});
}

// Hands over each trade with its number, from that number on.
template <class Take>
void ForEachTrade(const Tape& tape, int from, int place, const Take& take)
{
    const int last = tape.SlotAt(place);
    std::vector<Trade> trades;
    for (int slot = 0, before = 0; slot <= last; ++slot) {
        const int count = tape.GetBar(slot).trades;
        if (before + count > from) {
            trades.clear();
            tape.ListTrades(slot, trades);
            for (int i = std::max(from - before, 0); i < count && trades[i].place <= place; ++i)
                take(trades[i], before + i);
        }
        before += count;
    }
}

Ticks ListTrades(const Tape& tape, int from, int place);

// Hong Kong tells also what changes hands beside the order book, and which trades were made in auctions: among all
// trades, or as records about the usual ones.
bool HasSpecialTrades(const Quote& quote);
Ticks ListAllTrades(const Quote& quote, int from, int place);
Ticks ListMarks(const Quote& quote, int from, int place);
} // namespace house
