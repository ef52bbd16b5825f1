// The prices at the top and at the bottom of an intraday chart.
#pragma once

#include <algorithm>
#include <optional>

class CStockAttr;
class CTickSource;
struct TickChartOptions;

struct PriceRange {
    int low = 0;
    int high = 0;

    bool Contains(double price) const { return low <= price && price <= high; }
    void Widen(int price) { *this = {std::min(low, price), std::max(high, price)}; }
    friend bool operator==(const PriceRange&, const PriceRange&) = default;
};

enum class ScaleMode {
    Limits,      // of the day
    Percent,     // a fixed band around the reference price
    PercentBand, // the narrowest of some such bands that holds the data
    Symmetric,   // the same in finer steps, and of valid prices
    Data,
};
ScaleMode GetPriceScaleMode(const CTickSource& source, const TickChartOptions& options);

// Around the prices that are shown, the reference price among them. None without a reference price.
std::optional<PriceRange> CalcPriceRange(const CTickSource& source, const TickChartOptions& options, PriceRange shown);
PriceRange CalcPercentRange(int reference, int percent); // exactly, whether these are valid prices or not

// Indices have no price steps worth the name: their axes are rounded to four digits.
bool IsSymbolTypeGroup1(const CStockAttr& symbol);
int GetFourDigitStep(int price);

int ToPrice(double value); // cut off, and held where sums of two prices still fit
