// Which days a period of a chart holds.
#pragma once

namespace Freq
{
bool IsSamePeriod(int frequency, int date, int other); // of days and longer ones
} // namespace Freq
