/*
 * Answers questions about finished days by reckoning them from the model at each call; nothing is
 * kept in between. The symbol is first looked up in the listing, and one without a place there
 * gets an empty answer. Lists of bars and minutes stop at the day before the security's current
 * one. A single day is instead gathered into a Quote, which is then read as at the end of that
 * day.
 */
#include "exchange/History.h"

#include "clock/Calendar.h"
#include "exchange/Companies.h"
#include "exchange/DailyFigures.h"
#include "exchange/Quotes.h"

namespace house
{
namespace
{
constexpr int kDayEnds = 86'400'000;

KYHistData ToHistData(int tradingDate, int date, int time, const Bar& bar)
{
    return {.tradeDate = tradingDate,
            .date = date,
            .time = time,
            .volume = static_cast<double>(bar.volume),
            .close = bar.close,
            .open = bar.open,
            .high = bar.high,
            .low = bar.low};
}

// Its tape is null when the symbol did not trade then.
Quote QuoteOfDay(const Model& model, const CString& id, int date)
{
    const int place = model.GetListing().Find(id);
    // The date must be checked before it is converted: ToTradingDay also accepts a day without
    // trading and gives the trading day before it, so a Sunday would be answered with Friday's
    // figures.
    if (place < 0 || !IsTradingDay(date)) return {};
    const int day = ToTradingDay(date);
    return {.security = &model.GetListing()[place],
            .tape = model.GetTape(place, day),
            .oddLots = model.GetOddLots(place, day),
            .interest = GetOpenInterest(model, place, day),
            .yesterdayVolume = model.GetVolume(place, day - 1)};
}
} // namespace

std::vector<KYHistData> GetDays(const Model& model, const CString& id, int since)
{
    const int place = model.GetListing().Find(id);
    if (place < 0) return {};
    std::vector<KYHistData> bars;
    for (const auto& [date, bar, reference] :
         model.GetDays(place, ToTradingDay(since), GetToday(model.GetListing()[place]) - 1)) {
        // The range may begin too early for the same reason. When since is a Sunday, it starts
        // with Friday's bar, which is left out here.
        if (date >= since) bars.push_back(ToHistData(date, date, 0, bar));
    }
    return bars;
}

std::vector<KYHistData> GetAdjustedDays(const Model& model, const CString& id, int since)
{
    const int place = model.GetListing().Find(id);
    return place < 0 ? std::vector<KYHistData>() : AdjustDays(model, place, GetDays(model, id, since));
}

std::vector<KYHistData> GetMinutes(const Model& model, const CString& id, int since)
{
    constexpr int kDays = 60;
    const int place = model.GetListing().Find(id);
    if (place < 0) return {};
    const int today = GetToday(model.GetListing()[place]);
    std::vector<KYHistData> bars;
    // Minutes reach back 60 trading days at most, however old since is. If today is day 1000, the
    // range is 940 to 999.
    for (const auto& tape : model.GetTapes(place, std::max(ToTradingDay(since), today - kDays), today - 1)) {
        if (tape->tradingDate < since) continue;
        for (const Minute& minute : ListMinutes(*tape))
            bars.push_back(ToHistData(tape->tradingDate, minute.date, minute.time, minute.bar));
    }
    return bars;
}

// Days alone: longer periods are made of them.
std::vector<TAData> GetIndicator(const Model& model, const CString& id, int type, const CString& parameter)
{
    const int place = model.GetListing().Find(id);
    if (place < 0) return {};
    return ListFigures(model, place, GetToday(model.GetListing()[place]), type, parameter);
}

Fields GetDayQuote(const Model& model, const CString& id, int date)
{
    const Quote quote = QuoteOfDay(model, id, date);
    // A null tape means no answer. The place 24:00 lies behind the last slot, so the whole day
    // counts.
    return quote.tape ? AllFields(quote, kDayEnds) : Fields{};
}

Ticks GetDayTicks(const Model& model, const CString& id, int kind, int date)
{
    const Quote quote = QuoteOfDay(model, id, date);
    return quote.tape ? ListTicks(quote, kind, 0, kDayEnds) : Ticks{};
}
} // namespace house
