/*
 * Turns orders into curves of pay-off and Greeks over the index levels, and answers questions
 * about them. SetLegs only exchanges the legs; Calculate must follow before the figures fit them.
 * A run is a leg's place in legs_, and the run after the last leg is the whole. Calculate empties
 * all results first, so when a leg yields no figures the model has none at all instead of some for
 * a part of the legs.
 */
#include "trade/strategies/analysis/StrategyModel.h"

#include "kyTrade/OrderUtil.h"
#include "resources/texts/Strategies.h"
#include "trade/strategies/rules/StrategyFigures.h"

#include <cmath>

namespace
{
constexpr COLORREF kWhole = RGB(255, 0, 0);

struct PaletteEntry {
    COLORREF color;
    int uses = 0;
};

// Of all panes together, so that no two charts begin alike.
COLORREF NextLegColour()
{
    static PaletteEntry palette[] = {
        {RGB(1, 241, 1)},     {RGB(0, 173, 239)},   {RGB(240, 110, 169)}, {RGB(140, 98, 57)},   {RGB(188, 140, 191)},
        {RGB(0, 166, 80)},    {RGB(0, 0, 255)},     {RGB(255, 0, 255)},   {RGB(198, 156, 109)}, {RGB(102, 45, 145)},
        {RGB(141, 198, 63)},  {RGB(0, 106, 180)},   {RGB(200, 31, 102)},  {RGB(249, 157, 28)},  {RGB(193, 49, 251)},
        {RGB(0, 94, 32)},     {RGB(0, 198, 156)},   {RGB(248, 180, 180)}, {RGB(236, 112, 23)},  {RGB(158, 0, 93)},
        {RGB(123, 131, 239)}, {RGB(140, 217, 247)}, {RGB(236, 0, 140)},   {RGB(232, 203, 66)},  {RGB(202, 103, 165)},
        {RGB(176, 153, 62)},  {RGB(71, 144, 153)},  {RGB(208, 65, 81)},   {RGB(117, 76, 36)},   {RGB(57, 125, 243)},
    };
    // The first of the least used, so colours come in the order of the table and repeat only after
    // all 30 were given out. A leg that goes does not give its colour back.
    PaletteEntry& next = *std::ranges::min_element(palette, {}, &PaletteEntry::uses);
    ++next.uses;
    return next.color;
}
} // namespace

void CStrategyModel::SetLegs(const OrderArray& orders)
{
    std::vector<Leg> legs;
    for (const auto& order : orders) {
        // A leg is known by its order object, not by the contents. One that stays keeps its
        // colour.
        const auto known = std::ranges::find(legs_, order, &Leg::order);
        legs.push_back(known != legs_.end() ? *known : Leg{order, NextLegColour()});
    }
    legs_ = std::move(legs);
}

void CStrategyModel::Calculate(double ranges, int holdingDays)
{
    stat_.reset();
    series_ = {};
    weights_.clear();
    mostDays_ = 0;
    // Read once, so that all legs are calculated from the same index.
    const IndexNow index = IndexNow::Read();
    indexPrice_ = index.price;
    std::vector<strategyfigures::Item> items;
    for (const Leg& leg : legs_) {
        const std::optional<strategyfigures::Item> item = strategyfigures::MakeItem(*leg.order, index);
        if (!item) return;
        items.push_back(*item);
    }
    if (items.empty()) return;
    // The leg that ends first sets the limit: legs with 5 and 33 days give 5.
    mostDays_ = std::ranges::min(items, {}, &strategyfigures::Item::days).days;
    const double smallest = std::ranges::min(items, {}, &strategyfigures::Item::moneyPerPoint).moneyPerPoint;
    for (const strategyfigures::Item& item : items)
        weights_.push_back(item.volume * item.moneyPerPoint / smallest);
    stat_ = strategyfigures::Calculate(items, index, ranges, holdingDays, &series_);
}

double CStrategyModel::GetValue(Metric metric, int run, int point) const
{
    // Neither run nor point is checked. Callers stay within GetWhole and GetPointCount.
    const OptionGreeks& greeks = series_.greeks[run][point];
    switch (metric) {
    case Metric::PayOff: return series_.payOff[run][point];
    case Metric::Delta: return greeks.delta;
    case Metric::Gamma: return greeks.gamma;
    case Metric::Theta: return greeks.theta;
    case Metric::Vega: return greeks.vega;
    case Metric::Rho: return greeks.rho;
    }
    return 0;
}

double CStrategyModel::GetReach(Metric metric, std::span<const int> runs) const
{
    // The smallest positive number instead of 0, because the chart divides by the reach even when
    // all values are 0.
    double reach = std::numeric_limits<double>::min();
    for (const int run : runs)
        for (int point = 0; point < GetPointCount(); ++point)
            reach = std::max(reach, std::abs(GetValue(metric, run, point)));
    return reach;
}

int CStrategyModel::GetNearestPoint() const
{
    const int level = static_cast<int>(std::lround(indexPrice_));
    // An index of 17049.6 over a lowest level of 17000 gives point 50. Outside the levels it is
    // the first or last point, and 0 when there are none.
    return std::clamp(level - series_.lowest, 0, std::max(GetPointCount() - 1, 0));
}

std::optional<double> CStrategyModel::GetNeutralRatio() const
{
    double rises = 0, falls = 0;
    // Without stat_ the loop does not run, so weights_ and the series are not read while they are
    // empty.
    for (int leg = 0; stat_ && leg < GetWhole(); ++leg) {
        const double delta = weights_[leg] * GetValue(Metric::Delta, leg, GetNearestPoint());
        (delta > 0 ? rises : falls) += std::abs(delta);
    }
    // Weighted deltas above and below zero are summed apart. Weights 2 and 1 with deltas 0.5 and
    // -0.4 give 1.0 / 0.4, so 2.5. If one side is missing there is no ratio.
    return rises > 0 && falls > 0 ? std::optional(rises / falls) : std::nullopt;
}

CString CStrategyModel::GetRunName(int run) const
{
    if (run >= std::ssize(legs_)) return text::AnalysisWhole;
    const COrder& order = *legs_[run].order;
    return Format(text::AnalysisLeg, CTradeFormatUtil::GetSideString(order.BS), order.ProdName);
}

// The palette has no pure red, so no leg shares the colour of the whole.
COLORREF CStrategyModel::GetRunColor(int run) const { return run < std::ssize(legs_) ? legs_[run].color : kWhole; }
