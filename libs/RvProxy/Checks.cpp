/*
 * Looks for impossible values in quotes and series entries and returns a short text about the
 * first one found, or null. The symbol's type decides whether a price may be 0 or negative. A
 * value of kNoInt passes as absent, except for an entry's time and a trade's price. Apart from
 * that, zeros can be turned into absent prices, and times placed within a trading day.
 */
#include "RvProxy/inside/Checks.h"

namespace
{
constexpr int kDay = 24 * 60 * 60;

constexpr int ToSeconds(int hhmm) { return (hhmm / 100 * 60 + hhmm % 100) * 60; }

// The end of the day, 86400, is still allowed.
bool IsTime(int time) { return time >= 0 && time <= kDay; }

// Spreads between two futures, and what is no price at all, may be 0 or less.
bool HasPositivePrices(const FeedSymbol& symbol)
{
    return symbol.type == kTypeStock || symbol.type == kTypeOtherStock || symbol.type == kTypeEmergingStock ||
           (symbol.type == kTypeFuture && symbol.subType != 1) || symbol.type == kTypeOption;
}

// One of no price is no fault: nothing was traded yet.
bool IsPrice(const FeedSymbol& symbol, int price)
{
    return price == kNoInt || price == 0 || !HasPositivePrices(symbol) || (price > 0 && price < kAtMarket);
}

bool IsVolume(int volume) { return volume == kNoInt || volume >= 0; }
} // namespace

const char* FindFault(const FeedSymbol& symbol, const Fields& quote)
{
    const int time = quote.GetInt(field::Time);
    if (time != kNoInt && !IsTime(time)) return "impossible time";
    for (const int price : {field::Price, field::ReferencePrice, field::Open, field::High, field::Low}) {
        if (!IsPrice(symbol, quote.GetInt(price))) return "impossible price";
    }
    if (!IsVolume(quote.GetInt(field::Volume)) || !IsVolume(quote.GetInt(field::TotalVolume)))
        return "impossible volume";
    const int high = quote.GetInt(field::High);
    const int low = quote.GetInt(field::Low);
    return high != kNoInt && low != kNoInt && high < low ? "high below low" : nullptr;
}

std::optional<Fields> ForgetEmptyPrices(const FeedSymbol& symbol, const Fields& quote)
{
    // An absent price is kNoInt and not 0, so it alone does not cause a copy.
    const bool isTraded = quote.GetInt(field::Price) != 0 && quote.GetInt(field::OddPrice) != 0;
    if (isTraded || !HasPositivePrices(symbol)) return std::nullopt;
    Fields cleaned = quote;
    // Only zeros are replaced, and the reference price is left as it is. The caller gets nothing
    // back when the quote can be used unchanged.
    for (const IntField price :
         {field::Price, field::Open, field::High, field::Low, field::OddPrice, field::OddHigh, field::OddLow})
        if (quote.GetInt(price) == 0) cleaned.Set({price, kNoInt});
    return cleaned;
}

const char* FindFault(const FeedSymbol& symbol, int kind, const Ticks& entries, int entry)
{
    const int time = entries.GetInt(entry, field::Time);
    if (time == kNoInt) return "entry without time";
    if (!IsTime(time)) return "impossible time";
    if (kind != tick::Trades && kind != tick::OddTrades) return nullptr;

    const int price = entries.GetInt(entry, field::Price);
    if (price == kNoInt) return "trade without price";
    // IsPrice lets 0 pass as "not traded yet", which can't be true of a trade.
    if (price == 0 && HasPositivePrices(symbol)) return "impossible price";
    if (!IsPrice(symbol, price)) return "impossible price";
    return IsVolume(entries.GetInt(entry, field::Volume)) ? nullptr : "impossible volume";
}

// The day begins in the middle of the longest pause, between its last session and its first.
int GetPlaceInDay(const FeedSymbol& symbol, int secondOfDay)
{
    const auto& times = symbol.tradeTimes;
    if (times[0] < 0) return secondOfDay;
    const int first = ToSeconds(times[0] / 10000);
    int last = first;
    for (const int session : times) {
        if (session >= 0) last = ToSeconds(session % 10000);
    }
    // With 9001330 the pause from 13:30 to 9:00 lasts 70200 seconds, so the day begins 35100 after
    // 48600, at 83700 or 23:15. Then 9:00 has place 35100.
    const int begin = last + (first - last + kDay) % kDay / 2;
    // The beginning can lie beyond midnight, so two days are added to keep the remainder from
    // being negative.
    return (secondOfDay - begin + 2 * kDay) % kDay;
}
