// Where the plots of an intraday chart lie in its window.
#pragma once

#include "core/Geometry.h"

#include <optional>

// What a chart does not have is empty. All plots share their left and right edge.
struct ChartLayout {
    CRect body; // around all plots
    CRect price;
    CRect volume; // overlaid, it is the lower third of the price plot
    CRect indicator;
    CRect timeRow;
    CRect levelColumn;  // for the marks of support and resistance
    int labelRight = 0; // where the labels of the upright axes end

    friend bool operator==(const ChartLayout&, const ChartLayout&) = default;
};

struct ChartMeasures {
    enum class Volume { None, Separate, Overlaid };

    Volume volume = Volume::None;
    bool hasIndicator = false;
    CSize clock;        // of "00:00"
    int labelWidth = 0; // of the widest label at the left
    int levelWidth = 0; // 0: no such column
};

// None: there is no room for a chart. Heights never depend on the width of the labels.
std::optional<ChartLayout> CalcChartLayout(const CRect& client, const ChartMeasures& measures);
