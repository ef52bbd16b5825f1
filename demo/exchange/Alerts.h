// Lists of remarkable trades: each entry is a trade that was made, and true of it.
#pragma once

#include "clock/Clock.h"
#include "exchange/Model.h"

#include "RvProxy/RvTypes.h"

namespace house
{
enum class Mood : int { Rising = 0, Falling = 1, None = 2 }; // what a list's entries promise for the price

// Its entries are the largest trades of busy stocks. Where the customer sets the number, they are all from a volume on.
struct AlertList {
    const char* id;   // "AL000134.TW"
    const char* name; // %1 stands for the number that a customer has set
    int exchange;
    Mood mood = Mood::None;
    int leastTimes = 1;  // as large as a usual trade of the stock
    int leastShares = 0; // 0: only the largest ones
};
std::span<const AlertList> ListAlertLists();
std::vector<int> ListBusyStocks(const Listing& listing, int exchange, std::size_t most);

// How far somebody has read a list.
struct AlertPlace {
    int window = 0; // of the day
    int entry = 0;  // of that window
    int count = 0;  // entries before it, as he counts
};

// The entries of the exchange's day from the place on, until now; it moves behind them. Unknown lists have none.
std::vector<AlertListItem> ReadAlerts(const Model& model, const CString& list, AlertPlace& place, Time now);
} // namespace house
