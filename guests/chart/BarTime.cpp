/*
 * Writes a bar's label by ranges of the frequency: 1 gives seconds, 2 to 7 and 17 to 22 minutes, 8
 * to 13 month and day, 14 and 15 year and month, 16 the year. Others give an empty text.
 */
#include "chart/BarTime.h"

#include "model/ChartPoint.h"

CString FormatBarTime(int frequency, const ChartPoint& bar)
{
    constexpr int kTicks = 1;
    constexpr int kDays = 8;
    constexpr int kQuarters = 14;
    constexpr int kYears = 16;
    constexpr int kLastMinutes = 22;
    const int time = bar.barField;
    if (frequency < kTicks || frequency > kLastMinutes) return {};
    // 93005 becomes 09:30:05.
    if (frequency == kTicks) return Format("%02d:%02d:%02d", time / 10000, time / 100 % 100, time % 100);
    if (frequency < kDays || frequency > kYears) return Format("%02d:%02d", time / 10000, time / 100 % 100);
    if (frequency < kQuarters) return Format("%02d/%02d", bar.date / 100 % 100, bar.date % 100);
    if (frequency < kYears) return Format("%d/%02d", bar.date / 10000, bar.date / 100 % 100);
    return Format("%d", bar.date / 10000);
}
