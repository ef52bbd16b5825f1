/*
 * Picks remarkable trades out of the tapes. ReadAlerts goes through the day in windows of half a
 * minute, from the caller's AlertPlace on, and takes from each either one large trade of a busy
 * stock or all trades above a least volume. Nothing is stored: a window is worked out anew at each
 * call and must give the same entries in the same order, because the place holds only the numbers
 * of the window and of the next entry in it.
 */
#include "exchange/Alerts.h"

#include "clock/Calendar.h"
#include "exchange/Market.h"
#include "exchange/Random.h"

namespace house
{
namespace
{
// The last two numbers are leastTimes and leastShares; a list with leastShares above 0 names all
// large trades instead of one for each window. The position of a row goes into the draw of stocks
// in ReadAlerts, so moving rows changes what their lists show.
constexpr AlertList kLists[] = {
    {"AL000001.TW", "盘中异动", kExchTW, Mood::None, 3},
    {"AL000002.TW", "大单敲进", kExchTW, Mood::Rising, 2},
    {"AL000003.TW", "大单敲出", kExchTW, Mood::Falling, 2},
    {"AL000134.TW", "单笔成交大於%1张", kExchTW, Mood::None, 0, 30'000},
    {"AL000135.TW", "单笔成交大於每分钟均量的%1%", kExchTW, Mood::None, 1, 10'000},
    {"AL000051.HK", "大单敲进", kExchHK, Mood::Rising, 2},
    {"AL000052.HK", "大单敲出", kExchHK, Mood::Falling, 2},
    {"AL000057.HK", "单笔成交大於%1万股", kExchHK, Mood::None, 0, 100'000},
    {"AL000058.HK", "单笔成交大於每分钟均量的%1%", kExchHK, Mood::None, 1, 1'000},
};
constexpr int kWindow = 30'000;   // in each of them a list of the largest trades has one entry at most
constexpr int kCandidates = 6;    // stocks that are looked at for an entry
constexpr std::size_t kBusy = 80; // stocks of a market that are traded most

const AlertList* FindList(const CString& id)
{
    const auto list = std::ranges::find(kLists, id, &AlertList::id);
    return list == std::end(kLists) ? nullptr : list;
}

bool HasMood(const Trade& trade, Mood mood)
{
    return mood == Mood::None || trade.side == (mood == Mood::Rising ? Side::Ask : Side::Bid);
}

// The average of the slots 0 to slot - 1, so slot must be 1 or more. With 1000 lots traded up to
// the end of slot 3, slot 4 gets 1000 / 4 = 250. Never below 1, so that a stock without trades
// doesn't bring the threshold down to 0.
int GetUsualVolume(const Tape& tape, int slot) // of the minutes before
{
    return std::max(tape.totals[static_cast<std::size_t>(slot) - 1] / slot, 1);
}

AlertListItem MakeEntry(const Security& stock, const Tape& tape, int slot, const Trade& trade)
{
    return {.time = SecondOfDay(trade.place),
            .price = trade.price,
            .volume = trade.volume,
            .totalVolume = trade.total,
            .side = static_cast<char>(trade.side),
            .symbol = stock.id,
            .referencePrice = tape.reference,
            .baseVolume = GetUsualVolume(tape, slot)};
}

// The largest trade of the window that the list could name.
std::optional<AlertListItem> FindEntry(const AlertList& list, const Security& stock, const Tape& tape, int slot,
                                       int from)
{
    std::vector<Trade> trades;
    tape.ListTrades(slot, trades);
    const Trade* largest = nullptr;
    for (const Trade& trade : trades) {
        const bool isThen = trade.place >= from && trade.place < from + kWindow;
        // Of equally large trades the first one stays.
        if (isThen && HasMood(trade, list.mood) && (!largest || trade.volume > largest->volume)) largest = &trade;
    }
    if (!largest || largest->volume * tape.pace < list.leastTimes * GetUsualVolume(tape, slot)) return {};
    return MakeEntry(stock, tape, slot, *largest);
}

// All trades of the window that are large enough.
std::vector<AlertListItem> FindAll(const AlertList& list, const Model& model, const std::vector<int>& stocks, int day,
                                   int slot, int from)
{
    std::vector<std::pair<int, AlertListItem>> found;
    std::vector<Trade> trades;
    for (const int place : stocks) {
        const Security& stock = model.GetListing()[place];
        const Tape& tape = *model.GetTape(place, day);
        // Both conditions hold, so the larger number counts. 10'000 shares in lots of 1000 are 10
        // lots; if 25 are usual and leastTimes is 1, a trade needs 25.
        const int least = std::max(list.leastShares / stock.lotSize, list.leastTimes * GetUsualVolume(tape, slot));
        // If the whole minute has less than that, none of its trades can reach it, and they need
        // not be listed.
        if (tape.GetBar(slot).volume < least) continue;
        trades.clear();
        tape.ListTrades(slot, trades);
        for (const Trade& trade : trades) {
            if (trade.volume >= least && trade.place >= from && trade.place < from + kWindow)
                found.emplace_back(trade.place, MakeEntry(stock, tape, slot, trade));
        }
    }
    // Stable, so trades of the same moment stay in the order of the stocks. AlertPlace::entry
    // counts in this order.
    std::ranges::stable_sort(found, {}, &std::pair<int, AlertListItem>::first);
    std::vector<AlertListItem> entries;
    for (auto& [when, entry] : found)
        entries.push_back(std::move(entry));
    return entries;
}

// Windows are those of the minutes between the auctions.
constexpr int kInSlot = 60'000 / kWindow;
// Slot 0 is the opening auction. Windows 0 and 1 are the halves of slot 1, windows 2 and 3 those
// of slot 2.
int FindSlot(int window) { return 1 + window / kInSlot; }
} // namespace

std::span<const AlertList> ListAlertLists() { return kLists; }

std::vector<int> ListBusyStocks(const Listing& listing, int exchange, std::size_t most)
{
    std::vector<int> busy;
    for (int i = 0; i < std::ssize(listing.All()); ++i) {
        const Security& stock = listing[i];
        const bool isStock = stock.type == kTypeStock || stock.type == kTypeOtherStock;
        if (stock.exchange == exchange && isStock && stock.origin == Origin::Walk && !stock.haltedFrom)
            busy.push_back(i);
    }
    // There may be fewer stocks than were asked for. Only those that are kept get sorted, the
    // busiest first, which the draw in ReadAlerts relies on.
    const auto last = busy.begin() + static_cast<std::ptrdiff_t>(std::min(most, busy.size()));
    std::ranges::partial_sort(
        busy, last, std::ranges::greater(), [&listing](int place) { return listing[place].dayVolume; });
    busy.erase(last, busy.end());
    return busy;
}

std::vector<AlertListItem> ReadAlerts(const Model& model, const CString& id, AlertPlace& from, Time now)
{
    std::vector<AlertListItem> items;
    const AlertList* const list = FindList(id);
    if (!list) return items;
    const bool isWhole = list->leastShares > 0;
    const std::vector<int> stocks =
        ListBusyStocks(model.GetListing(), list->exchange, isWhole ? model.GetListing().All().size() : kBusy);

    const int date = Market::TradingDateOf(list->exchange), day = ToTradingDay(date);
    // The hours of the first stock cut the windows for the whole list.
    const Hours& hours = Hours::Of(model.GetListing()[stocks.front()].hours);
    const int place = hours.Place(date, now);
    const auto findLargest = [&](int slot, int begin) {
        for (int i = 0; i < kCandidates; ++i) {
            // Each try of each window and list has a number of its own: window 2, second try,
            // fourth list is (2 * 6 + 1) << 8 | 3 = 3331. The list has the low 8 bits, enough for
            // 256 rows.
            const std::uint64_t which = static_cast<std::uint64_t>(from.window * kCandidates + i) << 8 |
                                        static_cast<std::uint64_t>(list - kLists);
            const double share = Share(Mix(static_cast<std::uint64_t>(day), which)); // the first ones most often
            // Squaring draws towards the front: of 80 stocks a share of 0.5 takes number 20, so
            // half of the draws fall on the first quarter.
            const int stock = stocks[static_cast<std::size_t>(share * share * static_cast<double>(stocks.size()))];
            // The first candidate with a fitting trade settles the window; if all six have none,
            // it stays empty.
            if (auto entry = FindEntry(*list, model.GetListing()[stock], *model.GetTape(stock, day), slot, begin))
                return std::vector{std::move(*entry)};
        }
        return std::vector<AlertListItem>();
    };
    // Ends before the last slot, the closing auction. The entry number belongs to one window and
    // starts again with the next.
    for (; FindSlot(from.window) < hours.CountSlots() - 1; ++from.window, from.entry = 0) {
        const int slot = FindSlot(from.window);
        const int begin = hours.slots[static_cast<std::size_t>(slot)].start + from.window % kInSlot * kWindow;
        if (begin > place) break;
        std::vector<AlertListItem> entries =
            isWhole ? FindAll(*list, model, stocks, day, slot, begin) : findLargest(slot, begin);
        // A window is judged as a whole, including what is still to come, so an entry isn't
        // replaced when a larger trade follows. It is held back until its own second has come.
        for (; from.entry < std::ssize(entries) && entries[from.entry].time <= place / 1000; ++from.entry)
            items.push_back(std::move(entries[from.entry]));
        // Left without moving on, so that the next call looks at this window again and continues
        // with from.entry.
        if (begin + kWindow > place) break; // more may be to come
    }
    from.count += static_cast<int>(items.size());
    return items;
}
} // namespace house
