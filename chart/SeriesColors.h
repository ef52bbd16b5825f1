// The colors of charts that set several symbols side by side, on one scale of percent (ValueScale).
#pragma once

namespace seriescolor
{
enum Slot : int {
    Ground = 41,
    Frame = 70,
    Grid = 73,
    AxisText = 74,
    Volume = 75,
    Price = 78, // of the only symbol in a small chart
    Benchmark = 79,
    Main = 371,
    FirstCompared = 372, // of six
    RangeText = 378,
};
}
