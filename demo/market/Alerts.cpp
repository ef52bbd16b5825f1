/*
 * Picks the entries of alert lists out of the model's tapes. A list is looked up by its id, the
 * busiest stocks of its market are gathered, and the day is cut into windows of half a minute.
 * ReadAlerts walks these windows from a place that the caller keeps, draws a few stocks for each
 * and takes the first with a fitting trade. The draws hang on day, window and list alone, so
 * reading the same model again finds the same entries. GetRecentAlerts gives a place to start
 * from, and ReadAlerts moves it on.
 */
#include "market/Alerts.h"

#include "clock/Calendar.h"
#include "market/Market.h"
#include "market/Random.h"

namespace house
{
namespace
{
// The place of a list in this table goes into its draws, so another order gives the lists other
// entries.
constexpr AlertList kLists[] = {
    {"AL000001.TW", "盘中异动", kExchTW, Mood::None, 3},
    {"AL000002.TW", "大单敲进", kExchTW, Mood::Rising, 2},
    {"AL000003.TW", "大单敲出", kExchTW, Mood::Falling, 2},
    {"AL000134.TW", "单笔成交大于%1张", kExchTW},
    {"AL000135.TW", "单笔成交大于每分钟均量的%1%", kExchTW},
    {"AL000051.HK", "大单敲进", kExchHK, Mood::Rising, 2},
    {"AL000052.HK", "大单敲出", kExchHK, Mood::Falling, 2},
    {"AL000057.HK", "单笔成交大于%1万股", kExchHK},
    {"AL000058.HK", "单笔成交大于每分钟均量的%1%", kExchHK},
};
constexpr int kWindow = 30'000;   // in each of them a list has one entry at most
constexpr int kRecent = 20;       // windows
constexpr int kCandidates = 6;    // stocks that are looked at for an entry
constexpr std::size_t kBusy = 80; // stocks of a market that are traded most

const AlertList* FindList(const CString& id)
{
    const auto list = std::ranges::find(kLists, id, &AlertList::id);
    return list == std::end(kLists) ? nullptr : list;
}

// Only the first kBusy places are put in order, the most traded first, and the rest is cut off.
// ReadAlerts relies on that order, as it favours the front.
std::vector<int> ListBusyStocks(const Listing& listing, int exchange)
{
    std::vector<int> busy;
    for (int i = 0; i < std::ssize(listing.All()); ++i) {
        const Security& stock = listing[i];
        const bool isStock = stock.type == kTypeStock || stock.type == kTypeOtherStock;
        if (stock.exchange == exchange && isStock && stock.origin == Origin::Walk && !stock.haltedFrom)
            busy.push_back(i);
    }
    const auto last = busy.begin() + static_cast<std::ptrdiff_t>(std::min(kBusy, busy.size()));
    std::ranges::partial_sort(
        busy, last, std::ranges::greater(), [&listing](int place) { return listing[place].dayVolume; });
    busy.erase(last, busy.end());
    return busy;
}

bool HasMood(const Trade& trade, Mood mood)
{
    return mood == Mood::None || trade.side == (mood == Mood::Rising ? Side::Ask : Side::Bid);
}

// The largest trade of the window that the list could name.
std::optional<AlertListItem> FindEntry(const AlertList& list, const Security& stock, const Tape& tape, int slot,
                                       int from)
{
    std::vector<Trade> trades;
    tape.ListTrades(slot, trades);
    // Totals run on through the day, so the one at the end of the slot before, divided by the
    // number of slots until then, is the mean of a slot. At slot 10 a totals[9] of 5000 gives 500.
    // The slot has to be 1 or more.
    const int usual = std::max(tape.totals[static_cast<std::size_t>(slot) - 1] / slot, 1); // in the minutes before
    const Trade* largest = nullptr;
    for (const Trade& trade : trades) {
        const bool isThen = trade.place >= from && trade.place < from + kWindow;
        // Of equally large trades the first is kept.
        if (isThen && HasMood(trade, list.mood) && (!largest || trade.volume > largest->volume)) largest = &trade;
    }
    // With a usual volume of 500, leastTimes of 3 and a pace of 4, a trade of 300 counts as 1200
    // and falls short of 1500.
    if (!largest || largest->volume * tape.pace < list.leastTimes * usual) return {};
    return AlertListItem{.time = SecondOfDay(largest->place),
                         .price = largest->price,
                         .volume = largest->volume,
                         .totalVolume = largest->total,
                         .side = static_cast<char>(largest->side),
                         .symbol = stock.id,
                         .referencePrice = tape.reference,
                         .baseVolume = usual};
}

// Windows are those of the minutes between the auctions.
constexpr int kInSlot = 60'000 / kWindow;
// Slot 0 is passed over: windows 0 and 1 lie in slot 1, windows 2 and 3 in slot 2.
int FindSlot(int window) { return 1 + window / kInSlot; }
} // namespace

std::span<const AlertList> ListAlertLists() { return kLists; }

AlertPlace GetRecentAlerts(const Model& model, const CString& id, Time now)
{
    const AlertList* const list = FindList(id);
    const std::vector<int> busy = list ? ListBusyStocks(model.GetListing(), list->exchange) : std::vector<int>();
    if (busy.empty()) return {};
    const Hours& hours = Hours::Of(model.GetListing()[busy.front()].hours);
    const int place = hours.Place(Market::TradingDateOf(list->exchange), now);
    const auto begun = std::ranges::count_if(hours.slots, [place](const Slot& slot) { return slot.start <= place; });
    // When 31 slots have begun this is window 42, which lies in slot 22. Early in the day it is 0.
    return {.window = std::max(static_cast<int>(begun) * kInSlot - kRecent, 0)};
}

std::vector<AlertListItem> ReadAlerts(const Model& model, const CString& id, AlertPlace& from, Time now)
{
    std::vector<AlertListItem> items;
    const AlertList* const list = FindList(id);
    const std::vector<int> busy = list ? ListBusyStocks(model.GetListing(), list->exchange) : std::vector<int>();
    if (busy.empty()) return items;

    const int date = Market::TradingDateOf(list->exchange), day = ToTradingDay(date);
    const Hours& hours = Hours::Of(model.GetListing()[busy.front()].hours);
    const int place = hours.Place(date, now);
    for (; FindSlot(from.window) < hours.CountSlots() - 1; ++from.window) {
        const int slot = FindSlot(from.window);
        const int begin = hours.slots[static_cast<std::size_t>(slot)].start + from.window % kInSlot * kWindow;
        if (begin > place) break;
        std::optional<AlertListItem> entry;
        for (int i = 0; i < kCandidates && !entry; ++i) {
            // The list's place fills the lowest eight bits, and window and attempt those above, so
            // no two lists or attempts draw with the same key.
            const std::uint64_t which = static_cast<std::uint64_t>(from.window * kCandidates + i) << 8 |
                                        static_cast<std::uint64_t>(list - kLists);
            const double share = Share(Mix(static_cast<std::uint64_t>(day), which)); // the first ones most often
            // A share of 0.5 is squared to 0.25 and picks place 20 of 80.
            const int stock = busy[static_cast<std::size_t>(share * share * static_cast<double>(busy.size()))];
            entry = FindEntry(*list, model.GetListing()[stock], *model.GetTape(stock, day), slot, begin);
        }
        if (!entry) continue;
        // The tape already holds the trades of the whole day. Breaking off leaves from.window
        // where it is, so the next call comes back to this entry, while an empty window is passed
        // for good.
        if (entry->time > place / 1000) break; // it is still to come
        items.push_back(std::move(*entry));
    }
    from.count += static_cast<int>(items.size());
    return items;
}
} // namespace house
