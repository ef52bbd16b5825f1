// The upright axes of an intraday chart: which row a value has, and which values get a label.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "tick/intraday/PriceRange.h"

#include <vector>

// From the last row of a plot up to its first. What lies beyond stays at the edge.
struct PlotScale {
    double low = 0;
    double high = 0;
    int top = 0;
    int bottom = 0; // below the last row

    int ToY(double value) const;
    double ToValue(int y) const;
    friend bool operator==(const PlotScale&, const PlotScale&) = default;
};

// A reference price inside the range splits the plot, and each half has a scale of its own.
class CPriceScale
{
public:
    struct Shape {
        int margin = 0;              // kept free above and below, for the marks of high and low
        bool keepsLowerHalf = false; // at least a sixth, however far an option rises
    };
    CPriceScale() = default;
    CPriceScale(const CRect& plot, PriceRange range, int reference, Shape shape);

    PriceRange GetRange() const { return range_; }
    int GetReference() const { return reference_; }
    bool IsSingleScale() const { return reference_ <= range_.low || reference_ >= range_.high; }
    int PriceToY(double price) const { return (price < upper_.low && !IsSingleScale() ? lower_ : upper_).ToY(price); }
    double YToPrice(int y) const { return (y >= upper_.bottom && !IsSingleScale() ? lower_ : upper_).ToValue(y); }

    friend bool operator==(const CPriceScale&, const CPriceScale&) = default;

private:
    PriceRange range_;
    int reference_ = 0;
    PlotScale upper_;
    PlotScale lower_;
};

int CountLabelRows(int height, int rowHeight); // at least 1

// The reference price, round steps to both sides of it, and the ends of the range, as far as their rows keep apart.
std::vector<int> CalcPriceLabels(const CStockAttr& symbol, const CPriceScale& scale, PriceRange range, int rowHeight);

CString FormatPriceLabel(const CStockAttr& symbol, int price, int reference); // of an index: four digits or so
CString FormatPriceText(const CStockAttr& symbol, int price);                 // with all decimals that it needs

struct VolumeScale {
    PlotScale rows; // of the volumes, or of their logarithms
    bool isLinear = true;
    std::vector<double> labels;

    int VolumeToY(double volume) const;
    double YToVolume(int y) const;
    friend bool operator==(const VolumeScale&, const VolumeScale&) = default;
};
struct VolumeAxis {
    bool isLinear = true;
    bool isOverlaid = false;
    int rowHeight = 0;
};
VolumeScale CalcVolumeScale(const CRect& plot, int maxVolume, VolumeAxis axis);

struct IndicatorScale {
    PlotScale rows;
    std::vector<double> labels;
    friend bool operator==(const IndicatorScale&, const IndicatorScale&) = default;
};
struct IndicatorAxis {
    int id = 0;
    int rowHeight = 0;
    int priceStep = 1; // of those whose values are prices
};
IndicatorScale CalcIndicatorScale(const CRect& plot, double lowest, double highest, IndicatorAxis axis);
