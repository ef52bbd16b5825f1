// How today's value of an indicator joins the history of a chart.
#pragma once

// What to do with the newest record of the history.
enum class MergeAction {
    Leave,
    ReplaceValues,
    AddValues,
    ReplaceRecord,
};

struct MergeDates {
    int newest = 0;  // of the chart's newest bar
    int header = 0;  // up to which the history reaches
    int instant = 0; // of today's value
    int current = 0; // the trading day
};

namespace KUtil
{
bool IsDateValid(int dateOrTime); // neither missing nor 0
MergeAction GetMergeAction(int frequency, const MergeDates& dates);
} // namespace KUtil

namespace Freq
{
bool IsWeekAbove(int frequency);
bool IsSamePeriod(int frequency, int date, int other); // of days and longer ones
} // namespace Freq
