/*
 * Turns rows of bid, ask and trade counts into three curves of one statistic, with the scale to
 * draw them on. CalcBidAskCurves hands each row and the one before it to CalcValues, stores the
 * results and widens a range by the lines that are shown. The first row may go to a range of its
 * own, so that a large start does not flatten the rest. RoundScale must finish before the band for
 * that opening can be placed above it.
 */
#include "market/bidask/BidAskCurves.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr double kTenThousand = 10'000;

double Divide(std::int64_t lots, std::int64_t orders)
{
    return lots > 0 && orders > 0 ? static_cast<double>(lots) / static_cast<double>(orders) : 0;
}

// Statistics of the day hand GetPeriodValue no earlier row, the others the one before. Sides are
// bids, asks and trades; negative counts become 0, and lines that a statistic lacks are filled
// with 0.
std::array<double, 3> CalcValues(int type, const BidAskRow* before, const BidAskRow& row)
{
    const bool isOfDay =
        type == kDayAverages || type == kDayLots || type == kDayOrders || type == kDayWaiting || type == kDayGap;
    const BidAskRow* const since = isOfDay ? nullptr : before;
    std::array<std::int64_t, 3> lots{}, orders{};
    for (int side = 0; side < 3; ++side) {
        lots[static_cast<std::size_t>(side)] =
            std::max<std::int64_t>(GetPeriodValue(since, row, &BidAskRow::lots, side), 0);
        orders[static_cast<std::size_t>(side)] =
            std::max<std::int64_t>(GetPeriodValue(since, row, &BidAskRow::orders, side), 0);
    }
    const auto real = [](std::int64_t count) { return static_cast<double>(count); };
    switch (type) {
    case kPeriodAverages:
    case kDayAverages: return {Divide(lots[0], orders[0]), Divide(lots[1], orders[1]), Divide(lots[2], orders[2])};
    case kPeriodOrders:
    case kDayOrders: return {real(orders[0]), real(orders[1]), real(orders[2])};
    case kPeriodWaiting:
    case kDayWaiting: return {real(lots[0] - lots[2]), real(lots[1] - lots[2]), 0};
    case kPeriodGap:
    case kDayGap: return {0, 0, real(lots[0] - lots[1])};
    default: return {real(lots[0]), real(lots[1]), real(lots[2])};
    }
}

void Widen(BidAskRange& range, double value)
{
    range.low = std::min(range.low, value);
    range.high = std::max(range.high, value);
}

double Outwards(double value) { return value < 0 ? std::floor(value) : std::ceil(value); }
// A broken value drops further than floor would take it: 7.4 gives trunc(6.4) = 6, while 7 stays
// 7.
double Below(double value) { return std::floor(value) == value ? value : std::trunc(value - 1); }
double RoundUp(double value, double step) { return std::ceil(value / step) * step; }

// Whole ends, so far apart that three steps between them are whole too.
BidAskRange RoundScale(BidAskRange range)
{
    constexpr double kLeast = 3, kCoarse = 30;
    const double reach = range.high - range.low;
    // Factor and multiple depend on the range before rounding. {0, 42} gets steps of 2 and stays
    // 42, then goes up to 60, in thirds of 20; {0, 7} becomes 8, then 9.
    const double factor = reach < 50 ? 2 : range.high < 5 ? 1 : range.high < 10 ? 2 : 5;
    if (range.high <= kLeast && range.low == 0) return {0, kLeast};
    const double multiple = range.high > 300 ? 20 : range.high > 100 ? 10 : 1;
    range = {Below(range.low), Outwards(range.high)};
    if (range.high - range.low > 10) range.low = std::floor(range.low / 10) * 10;
    const double whole = RoundUp(range.high - range.low, factor * multiple);
    return {range.low, range.low + RoundUp(whole, whole >= kCoarse ? kCoarse : 3)};
}
} // namespace

BidAskCurves CalcBidAskCurves(const std::vector<BidAskRow>& rows, int type, bool countsSingly)
{
    BidAskCurves curves;
    const bool isGap = type == kPeriodGap || type == kDayGap, isWaiting = type == kPeriodWaiting || type == kDayWaiting;
    curves.isShown = {!isGap, !isGap, !isWaiting};
    const double unit = IsAverage(type) || countsSingly ? 1 : kTenThousand;
    // False for the averages, lots and orders of the day, whose first row counts towards the main
    // range.
    const bool hasOpening = type <= kPeriodOrders || type >= kPeriodWaiting;

    // Averages of the day differ little: their scale begins near the first ones, not at 0.
    BidAskRange opening, range;
    const bool beginsAtFirst = type == kDayAverages && !countsSingly && !rows.empty();
    if (beginsAtFirst) {
        const std::array<double, 3> first = CalcValues(type, nullptr, rows.front());
        range.low = range.high = *std::ranges::min_element(first);
    }
    for (std::size_t row = 0; row < rows.size(); ++row) {
        const std::array<double, 3> values = CalcValues(type, row > 0 ? &rows[row - 1] : nullptr, rows[row]);
        for (std::size_t line = 0; line < values.size(); ++line) {
            curves.values[line].push_back(values[line] / unit);
            if (curves.isShown[line]) Widen(row == 0 && hasOpening ? opening : range, values[line] / unit);
        }
    }
    // With a single row, or nothing but zeros after it, the opening itself becomes the main range.
    if (range == BidAskRange()) std::swap(range, opening);
    curves.scale = RoundScale(range);
    opening = {Outwards(opening.low), Outwards(opening.high)};
    // With a scale up to 60, an opening of 250.4 gets the band 61 to 251. One of 60.5 would give
    // 61 to 61, so the next line raises its end to 62.
    if (opening.high > curves.scale.high) curves.opening = {std::max(opening.low, curves.scale.high + 1), opening.high};
    if (curves.opening && !(curves.opening->high > curves.opening->low)) curves.opening->high = curves.opening->low + 1;
    return curves;
}
