// Lists of remarkable trades: large ones, and those that are large for their stock.
#pragma once

#include "clock/Clock.h"
#include "market/Model.h"

#include "RvProxy/RvTypes.h"

namespace house
{
struct AlertList {
    const char* id; // "AL000134.TW"
    const char* name;
    int exchange;
};
std::span<const AlertList> ListAlertLists();

// The items of the exchange's day from that one on (0 the first), until now. Unknown lists have none.
std::vector<AlertListItem> ListAlerts(const Model& model, const CString& list, int from, Time now);

// How many items there can have been by now.
int CountAlerts(const Model& model, const CString& list, Time now);
} // namespace house
