// The colours of the chart below a table of warrants.
#pragma once

namespace warrantcolor
{
enum Slot : int {
    Ground = 41,
    Border = 70,
    Grid = 73,
    AxisText = 74,
    FirstSeries = 450, // of kSeriesColors, in the order of the rows in view
};
}
inline constexpr int kSeriesColors = 12;
