// The prices at which the customer wants to be alerted, for the charts that draw them. Whoever keeps the alerts says
// here how they are read; that they have changed is told by WM_KYSNEWS.
#pragma once

#include "core/Text.h"

#include <vector>

// Of the conditions on a symbol's last price that are switched on. Null while nobody keeps alerts.
inline std::vector<double> (*listAlertPrices)(const CString& symbol) = nullptr;
