// What the ticked legs earn and how they react, each by itself and as a whole, over the levels that the index may
// reach.
#pragma once

#include "core/Color.h"
#include "kyTrade/OptionCalcEng.h"
#include "kyTrade/Order.h"

enum class Metric { PayOff, Delta, Gamma, Theta, Vega, Rho };
inline constexpr int kMetrics = 6;

class CStrategyModel
{
public:
    struct Leg {
        std::shared_ptr<COrder> order;
        COLORREF color;
    };

    void SetLegs(const OrderArray& orders); // a leg keeps its color
    // Ranges: how far the index may move, in deviations. Holding days: 0 until the first leg ends.
    void Calculate(double ranges, int holdingDays);

    const std::vector<Leg>& GetLegs() const { return legs_; }
    int GetMostDays() const { return mostDays_; } // that all legs can be held; 0 without any
    double GetIndexPrice() const { return indexPrice_; }

    // --- What came of it. Nothing without legs, or while a price or the volatility of the index is missing.
    const std::optional<OptionCalcEng::StatData>& GetStat() const { return stat_; }
    const OptionCalcEng::Series& GetSeries() const { return series_; }
    int GetPointCount() const { return stat_ ? static_cast<int>(series_.payOff.back().size()) : 0; }
    int GetWhole() const
    {
        return static_cast<int>(series_.payOff.size()) - 1;
    } // its run comes after those of the legs
    double GetValue(Metric metric, int run, int point) const;
    double GetReach(Metric metric, std::span<const int> runs) const; // their largest value, never 0
    int GetNearestPoint() const;                                     // to the price of the index
    std::optional<double> GetNeutralRatio() const; // of what rises with the index to what falls; none: one is missing
    CString GetRunName(int run) const;
    COLORREF GetRunColor(int run) const;

private:
    std::vector<Leg> legs_;
    std::vector<double> weights_; // contracts of each leg, in the smallest
    std::optional<OptionCalcEng::StatData> stat_;
    OptionCalcEng::Series series_;
    double indexPrice_ = 0;
    int mostDays_ = 0;
};
