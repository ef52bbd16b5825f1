// Volumes and amounts on the axes of charts and under their cursors: with as many decimals as the data need, and a unit
// for large numbers.
#pragma once

#include "core/Text.h"
#include "draw/Formats.h"
#include "kyStock/VolumeUnits.h"

#include <optional>

class CStockAttr;

// The scale is the symbol's unit of volume; yesterday's volume tells how fine an index is to be written.
CString FormatChartFieldValue(int type, int subType, double value, int field, int yesterdayVolume, int scale);

enum class LargeUnits { None, Words, Letters }; // "亿" and "兆", or "HM" and "MM"
CString FormatLargeValue(double value, LargeUnits units, SmallValues small);

// What the labels of one axis share, so that they are written alike.
struct ChartValueForm {
    std::optional<double> high; // of the axis
    std::optional<double> low;  // the larger of both by amount decides whether there is a unit
    std::optional<double>
        reference; // the step between two labels: it decides the decimals, and how large a unit may be
    int decimals = 0;
    bool extraDecimal = false;
    bool noUnit = false;
};
CString FormatCompactValue(double value, const ChartValueForm& form); // "12K", "3M"
CString FormatScaledValue(double value, double scale, const ChartValueForm& form);
CString FormatChartValue(const CStockAttr& symbol, double value, const ChartValueForm& form); // as its market counts
CString ScalePriceRange(const CStockAttr& symbol, double value, double bound, int multiplier);
