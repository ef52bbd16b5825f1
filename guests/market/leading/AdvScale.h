// The scales of the leading indicators. They follow the values, and are rounded so that the few lines of the grid stand
// for round ones.
#pragma once

#include "market/leading/AdvSeries.h"

#include <optional>

struct AdvScale {
    double low = 0;
    double high = 0;
    std::optional<double> reference; // a line of its own
    double mostVolume = 0;
    int percentBand = 0; // of the minute chart, on either side of the reference
    int lines = 0;       // of the grid, both ends included; 1: there is no room for any
    int volumeLines = 0;
};

int CountGridLines(int height, int textHeight); // 0, 1, 3, 5 or 11

// The close before is in hundredths; missing or 0 while it is not known. The text height is that of a label.
AdvScale CalcIndexScale(int choice, const AdvSeries& series, int closeBefore, int height, int volumeHeight,
                        int textHeight);
// Around the newest value of the index.
AdvScale CalcIndicatorScale(int choice, const std::vector<AdvRecord>& records, const AdvRecord& newest, int closeBefore,
                            int height, int volumeHeight, int textHeight);
