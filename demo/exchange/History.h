// What the house market answers about days that are over. A symbol that is not listed has none.
#pragma once

#include "exchange/Model.h"

#include "RvProxy/RvTypes.h"
#include "RvProxy/Ticks.h"

namespace house
{
// Finished bars since a date, the oldest first.
std::vector<KYHistData> GetDays(const Model& model, const CString& id, int since);
std::vector<KYHistData> GetAdjustedDays(const Model& model, const CString& id, int since); // empty: no need
std::vector<KYHistData> GetMinutes(const Model& model, const CString& id, int since);

std::vector<TAData> GetIndicator(const Model& model, const CString& id, int type, const CString& parameter);

// One day as it closed.
Fields GetDayQuote(const Model& model, const CString& id, int date);
Ticks GetDayTicks(const Model& model, const CString& id, int kind, int date);
} // namespace house
