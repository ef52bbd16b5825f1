#include "market/MarketPrices.h"

#include "clock/Calendar.h"

#include "RvProxy/RvTypes.h"

namespace house
{
bool MarketPrices::GetPrices(const CString& stockId, StockPrices& prices)
{
    const auto model = market_.GetModel();
    const int place = model->GetListing().Find(stockId + ".TW");
    if (place < 0 || model->GetListing()[place].type != kTypeStock) return false;
    const Security& stock = model->GetListing()[place];
    const int date = Market::TradingDateOf(stock.exchange);
    const auto tape = model->GetTape(place, ToTradingDay(date));
    if (!tape) return false;

    const int now = tape->hours->Place(date, Now());
    const Trade last = tape->Until(now).last;
    const bool isTraded = tape->IsContinuous(now);
    prices = {.name = stock.name,
              .lotSize = stock.lotSize,
              .ladder = tape->ladder,
              .reference = tape->reference,
              .highest = tape->limitUp,
              .lowest = tape->limitDown,
              .last = last.price,
              .bid = isTraded ? last.bid : 0,
              .ask = isTraded ? last.ask : 0};
    return true;
}

// Orders are taken half an hour before the opening already.
bool MarketPrices::IsOpen()
{
    const Hours& hours = Hours::Of(HoursKind::Taiwan);
    const int place = hours.Place(hours.TradingDate(Now()), Now());
    return place >= hours.dayBegins && place < hours.slots.back().start;
}
} // namespace house
