// What the house brokerage tells all its customers in the course of a day.
#pragma once

#include "clock/Clock.h"

#include "core/Text.h"

#include <vector>

namespace house
{
// As the data server pushes them, with all that belongs to one. After the first moment, until the second.
std::vector<CString> ListMessages(Time after, Time until);
} // namespace house
