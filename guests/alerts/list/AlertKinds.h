// The sources of alerts that a list can show.
#pragma once

#include "core/Text.h"

enum AlertKind : int {
    kStrategyAlerts = 0, // where there is a store of strategies, and no verified accounts
    kOrdinaryAlerts = 1, // the customer's own
};

bool IsAlertKindAvailable(int kind);
CString GetAlertKindName(int kind); // empty for one that does not exist
std::vector<int> FillAlertKinds();  // those that are available
