#include "market/Alerts.h"

#include "clock/Calendar.h"
#include "market/Market.h"
#include "market/Random.h"

namespace house
{
namespace
{
constexpr AlertList kLists[] = {
    {"AL000134.TW", "台股大单", kExchTW},
    {"AL000135.TW", "台股爆量", kExchTW},
    {"AL000001.TW", "台股异动", kExchTW},
    {"AL000057.HK", "港股大单", kExchHK},
    {"AL000058.HK", "港股爆量", kExchHK},
    {"AL000064.SH", "陆股大单", kExchSH},
    {"AL000065.SH", "陆股爆量", kExchSH},
};
constexpr int kItemsInMinute = 2;
constexpr int kBusy = 2000; // lots a day: traded in every minute

std::vector<int> ListBusyStocks(const Listing& listing, int exchange)
{
    std::vector<int> busy;
    for (int i = 0; i < std::ssize(listing.All()); ++i) {
        const Security& stock = listing[i];
        if (stock.exchange == exchange && stock.origin == Origin::Walk && stock.dayVolume > kBusy && !stock.haltedFrom)
            busy.push_back(i);
    }
    return busy;
}
} // namespace

std::span<const AlertList> ListAlertLists() { return kLists; }

int CountAlerts(const Model& model, const CString& id, Time now)
{
    const auto list = std::ranges::find(kLists, id, &AlertList::id);
    if (list == std::end(kLists)) return 0;
    const std::vector<int> busy = ListBusyStocks(model.GetListing(), list->exchange);
    if (busy.empty()) return 0;
    const Hours& hours = Hours::Of(model.GetListing()[busy.front()].hours);
    const int place = hours.Place(Market::TradingDateOf(list->exchange), now);
    const auto begun = std::ranges::count_if(hours.slots, [place](const auto& slot) { return slot.start <= place; });
    return std::max(static_cast<int>(begun) - 1, 0) * kItemsInMinute;
}

std::vector<AlertListItem> ListAlerts(const Model& model, const CString& id, int from, Time now)
{
    std::vector<AlertListItem> items;
    const auto list = std::ranges::find(kLists, id, &AlertList::id);
    if (list == std::end(kLists)) return items;
    const std::vector<int> busy = ListBusyStocks(model.GetListing(), list->exchange);
    if (busy.empty()) return items;

    const int date = Market::TradingDateOf(list->exchange);
    const int day = ToTradingDay(date);
    const Hours& hours = Hours::Of(model.GetListing()[busy.front()].hours);
    const int place = hours.Place(date, now);
    for (int number = from;; ++number) {
        const int slot = 1 + number / kItemsInMinute;
        if (slot >= hours.CountSlots() - 1 || hours.slots[slot].start > place) break;
        const std::uint64_t chance = Mix(static_cast<std::uint64_t>(day) << 20 | static_cast<std::uint64_t>(number),
                                         static_cast<std::uint64_t>(list - kLists));
        const int stock = busy[chance % busy.size()];
        const auto tape = model.GetTape(stock, day);
        std::vector<Trade> trades;
        tape->ListTrades(slot, trades);
        if (trades.empty()) continue;
        const std::size_t part = static_cast<std::size_t>(number % kItemsInMinute);
        const Trade& trade = trades[trades.size() * part / kItemsInMinute];
        if (trade.place > place) break;
        items.push_back({.time = SecondOfDay(trade.place),
                         .price = trade.price,
                         .volume = trade.volume,
                         .totalVolume = trade.total,
                         .side = static_cast<char>(trade.side),
                         .symbol = model.GetListing()[stock].id,
                         .referencePrice = tape->reference,
                         .baseVolume = std::max(trade.total / (slot + 1), 1)});
    }
    return items;
}
} // namespace house
