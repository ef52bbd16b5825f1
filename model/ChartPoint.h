// Places on a chart as it is shown at this moment. What is stored of them is a ChartToolRef (model/ToolData.h).
#pragma once

#include "core/Geometry.h"

struct ChartPoint {
    int bar = 0;      // from the first one that is visible
    double price = 0; // or the value of an indicator
    int date = 0;     // 20261226
    int barField = 0; // the time in the record of a bar within a day
    int time = 0;     // as anchors store it
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    friend bool operator==(const ChartPoint&, const ChartPoint&) = default;
};

struct SubChartInfo {
    CRect chart;
    CRect plot; // without its scales
    int frequency = 0;
    friend bool operator==(const SubChartInfo&, const SubChartInfo&) = default;
};
