// Whether the brokerage tells by itself what becomes of an order. Asked on the windows' thread.
#pragma once

#include "core/Text.h"

// False: a line of reports is broken, or there is none. Whoever has sent an order then has to ask for the lists.
bool LmHearsReports(const CString& service);
// A line is broken: what becomes of orders is not told.
bool LmMissesReports(const CString& service);
