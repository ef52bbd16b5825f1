// The values of small business charts, and how their scales are rounded. kNoReal is a missing value.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

#include <span>

namespace plot
{
struct Range {
    double low = 0;
    double high = 0;
    friend bool operator==(const Range&, const Range&) = default;
};

// Categories side by side: the one at an index has the slot from there to the next.
class CChartSeries
{
public:
    struct Item {
        double value = 0;
        COLORREF color;
    };

    void AddItem(Item item) { items_.push_back(std::move(item)); }
    void Clear() { items_.clear(); }
    int GetCount() const { return static_cast<int>(items_.size()); }
    const Item& GetItem(int index) const { return items_.at(index); }
    double GetMax() const { return GetRange().high; } // 0 when it is empty
    double GetMin() const { return GetRange().low; }

private:
    Range GetRange() const;

    std::vector<Item> items_;
};

struct ChartLineRecord {
    double value = 0;
    COLORREF color;
    CString name;
    std::vector<std::pair<double, double>> points; // x and y
    bool highlighted = false;
};

Range FindRange(std::span<const double> values); // missing when all of them are

enum class Round { Down, Up };
double RoundToStep(double value, double step, Round direction);
Range Widen(Range range); // by a twentieth, for one that is a single value
double ChooseTickStep(double low, double high);
// So many multiples of the step around the values. One of them is 0 when the values have both signs.
std::vector<double> MakeNiceTicks(std::span<const double> values, double step, int count);
} // namespace plot
