/*
 * Calculates what a strategy of futures and options may earn or lose by the end of a holding
 * period. CalcStrategyStat checks the input, fixes the period and the range of levels, and packs
 * both volatilities' results into a Strategy and a deviation. WeighChances then averages the
 * result over the likely levels, WalkLevels looks for extremes and break-evens point by point, and
 * MakeSeries fills the curves if they are wanted. All of them take their results from
 * Strategy::GetPayOff, so a change there reaches every figure but the premium and the greeks.
 */
#include "kyTrade/OptionCalcEng.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace OptionCalcEng
{
namespace
{
using Item = COptionCalcEng::Item;

constexpr double kMostReach = 50'000; // points to each side
constexpr double kCent = 0.005;       // less is neither profit nor loss

// Results within half a cent of zero have no side, so rounding errors make no break-evens.
int GetSide(double money) { return std::abs(money) < kCent ? 0 : money > 0 ? 1 : -1; }
int GetSign(const Item& item) { return item.isBought ? 1 : -1; }
// The normal distribution: 0 deviations give erfc(0) / 2 = 0.5. With erfc the small chances far
// below keep their precision.
double GetChanceBelow(double deviations) { return std::erfc(-deviations / std::numbers::sqrt2) / 2; }

struct Strategy {
    OptionTerms GetTerms(const Item& item, double level, int daysLeft) const
    {
        return {
            .isCall = item.isCall, .spot = level, .strike = item.strike, .years = GetYearsLeft(daysLeft), .rate = rate};
    }

    double GetPayOff(const Item& item, double level) const
    {
        // Valued at the end of the holding period: an option that has ended by then is worth its
        // intrinsic value, another its theoretical price for the days left. A call of strike 100
        // bought at 3, volume 2, 50 per point, brings (10 - 3) * 2 * 50 = 700 at level 110; sold,
        // it costs as much.
        const OptionTerms terms = GetTerms(item, level, item.days - holdingDays);
        const double worth = !item.isOption             ? level
                             : item.days <= holdingDays ? terms.GetIntrinsicValue()
                                                        : GetTheoryPrice(terms, volatility);
        return (worth - item.price) * GetSign(item) * item.volume * item.moneyPerPoint;
    }

    double GetPayOff(double level) const
    {
        double sum = 0;
        for (const Item& item : items)
            sum += GetPayOff(item, level);
        return sum;
    }

    std::span<const Item> items;
    int holdingDays = 0;
    double volatility = 0;
    double rate = 0;
};

void Add(OptionGreeks& sum, const OptionGreeks& greeks, double weight)
{
    using G = OptionGreeks;
    // Only the greeks listed here are summed.
    for (const auto greek : {&G::delta, &G::gamma, &G::theta, &G::vega, &G::rho})
        sum.*greek += greeks.*greek * weight;
}

// The level at the end is lognormal, and on average what it is now.
void WeighChances(const Strategy& strategy, double spot, double deviation, StatData& stat)
{
    constexpr double kReach = 6; // deviations
    constexpr int kSlices = 2400;
    constexpr double kSlice = 2 * kReach / kSlices;
    for (int slice = 0; slice < kSlices; ++slice) {
        const double from = slice * kSlice - kReach;
        const double chance = GetChanceBelow(from + kSlice) - GetChanceBelow(from);
        // Each slice, 12 / 2400 = 0.005 deviations wide, is valued at its middle. Taking off
        // deviation / 2 before multiplying keeps the average level at spot; without it the mean
        // would drift upwards.
        const double payOff = strategy.GetPayOff(spot * std::exp((from + kSlice / 2 - deviation / 2) * deviation));
        stat.expectedReturn += payOff * chance;
        if (payOff > kCent) stat.profitProbability += chance;
    }
}

// Options that live on come to their last result by and by. This is the first level at which no dollar is lacking.
int FindEnd(const Strategy& strategy, int edge, int far)
{
    const double last = strategy.GetPayOff(far);
    // Bisection that works downwards as well as upwards: far stays a level whose result is within
    // 1 of the last one, and edge moves towards it until they are neighbours. The edge itself is
    // not tested.
    while (std::abs(far - edge) > 1) {
        const int middle = std::midpoint(edge, far);
        (std::abs(strategy.GetPayOff(middle) - last) < 1 ? far : edge) = middle;
    }
    return far;
}

// Beyond all strikes a strategy's result either stays as it is or goes on for ever. A gain or a loss that does not go
// on counts wherever it lies: a spread deep in the money can lose what it costs, however unlikely that is. Where the
// best or the worst holds for a stretch, its level is the one nearest to today's.
void WalkLevels(const Strategy& strategy, double spot, int lowest, int highest, StatData& stat)
{
    struct Point {
        double level, payOff;
    };
    // The sign is 1 when looking for the best and -1 for the worst. Results within half a cent
    // count as equal, and then the level nearer to spot wins.
    const auto isBetter = [spot](const Point& point, const Point& known, int sign) {
        const double gain = (point.payOff - known.payOff) * sign;
        return gain > kCent || (gain > -kCent && std::abs(point.level - spot) < std::abs(known.level - spot));
    };
    int bottom = lowest, top = highest;
    for (const Item& item : strategy.items)
        if (item.isOption) {
            bottom = std::min(bottom, static_cast<int>(item.strike));
            top = std::max(top, static_cast<int>(item.strike));
        }
    // Once all options have ended, a straight line leads on from there. Else it still bends, and not before far away.
    constexpr int kFar = 10;
    const bool isStraight = std::ranges::all_of(
        strategy.items, [&](const Item& item) { return !item.isOption || item.days <= strategy.holdingDays; });
    // With bottom 18000 and top 22000, options that live on are followed to 1800 and 220000.
    const int endBelow = isStraight ? bottom : std::max(bottom / kFar, 1), endAbove = isStraight ? top : top * kFar;
    // Both slopes are the change per point going outwards: a bought put has a positive fall, a
    // sold call a negative rise.
    const double fall = strategy.GetPayOff(endBelow - 1) - strategy.GetPayOff(endBelow);
    const double rise = strategy.GetPayOff(endAbove + 1) - strategy.GetPayOff(endAbove);
    const auto getRange = [&](int sign) {
        // A side on which the result keeps growing in this direction has no extreme, so the search
        // stops at the edge of the shown range; otherwise it goes on to the outermost strike. For
        // a sold call losses are searched up to highest, gains up to top.
        return std::pair(fall * sign < kCent ? bottom : lowest, rise * sign < kCent ? top : highest);
    };
    const std::pair gains = getRange(1), losses = getRange(-1);
    // Zero where the ends still bend: a straight line must not be drawn on to a break-even there.
    const int sideBelow = isStraight ? GetSide(fall) : 0, sideAbove = isStraight ? GetSide(rise) : 0;

    const auto getPoint = [&](int level) { return Point{1.0 * level, strategy.GetPayOff(level)}; };
    Point best = getPoint(gains.first), worst = getPoint(losses.first), before = getPoint(bottom);
    int side = GetSide(before.payOff); // on which it was last
    // The line below bottom crosses zero if it heads for the other side. With -500 at 100 and a
    // fall of 50 that is at 100 - 10 = 90; levels of zero or less don't count.
    if (side * sideBelow < 0 && bottom + before.payOff / fall > 0)
        stat.breakEvens.push_back(bottom + before.payOff / fall);
    if (side == 0) side = sideBelow;
    for (int level = bottom + 1; level <= top; ++level) {
        const Point point = getPoint(level);
        const auto isIn = [level](const auto& range) { return level > range.first && level <= range.second; };
        if (isIn(gains) && isBetter(point, best, 1)) best = point;
        if (isIn(losses) && isBetter(point, worst, -1)) worst = point;
        // Levels at zero leave side as it was, so touching zero and turning back is no break-even.
        // A real change is interpolated: -30 at 100 and 20 at 101 give 100 + 30 / 50 = 100.6.
        if (const int now = GetSide(point.payOff); now != 0) {
            if (now * side < 0)
                stat.breakEvens.push_back(before.level + before.payOff / (before.payOff - point.payOff));
            side = now;
        }
        before = point;
    }
    // Here before is the point at top: -200 with a rise of 50 breaks even 4 points higher.
    if (side * sideAbove < 0) stat.breakEvens.push_back(top - before.payOff / rise);
    const auto takeEnd = [&](int edge, int far, double slope) {
        const Point end{1.0 * FindEnd(strategy, edge, far), strategy.GetPayOff(far)};
        // A slope that still gains rules the end out as best, one that still loses rules it out as
        // worst.
        if (slope < kCent && isBetter(end, best, 1)) best = end;
        if (slope > -kCent && isBetter(end, worst, -1)) worst = end;
    };
    if (!isStraight) {
        takeEnd(bottom, endBelow, fall);
        takeEnd(top, endAbove, rise);
    }
    stat.profitTarget = best.payOff;
    stat.targetLevel = best.level;
    // The risk is given as a positive amount, while profitTarget can be negative if even the best
    // result is a loss.
    stat.maximumRisk = worst.payOff < -kCent ? -worst.payOff : 0;
    stat.riskLevel = worst.level;
    stat.losesOnlyBeyond = stat.maximumRisk == 0 && std::min(fall, rise) <= -kCent;
    stat.earnsOnlyBeyond = stat.profitTarget < kCent && std::max(fall, rise) >= kCent;
}

Series MakeSeries(const Strategy& strategy, int lowest, int highest)
{
    // One row for each leg and a last one, at index legs, for their sum. The items must not be
    // empty, which the caller has checked.
    const std::size_t legs = strategy.items.size(), points = highest - lowest + 1;
    const double smallest = std::ranges::min(strategy.items, {}, &Item::moneyPerPoint).moneyPerPoint;
    Series series{lowest, highest};
    series.payOff.assign(legs + 1, std::vector<double>(points));
    series.greeks.assign(legs + 1, std::vector<OptionGreeks>(points));
    for (std::size_t leg = 0; leg < legs; ++leg) {
        const Item& item = strategy.items[leg];
        for (int level = lowest; level <= highest; ++level) {
            const int i = level - lowest;
            series.payOff[legs][i] += series.payOff[leg][i] = strategy.GetPayOff(item, level);
            // Greeks are taken with all the days an option has left now, unlike the results, which
            // are for the end of the holding period.
            const OptionGreeks bought = item.isOption
                                            ? GetGreeks(strategy.GetTerms(item, level, item.days), strategy.volatility)
                                            : OptionGreeks{.delta = 1};
            Add(series.greeks[leg][i], bought, GetSign(item));
            // A leg's own row is for one contract; the sum counts volume and size in units of the
            // smallest contract. Beside one of 50 per point, one of 200 counts 4 times.
            Add(series.greeks[legs][i], bought, GetSign(item) * item.volume * item.moneyPerPoint / smallest);
        }
    }
    return series;
}

bool IsUsable(double value)
{
    constexpr double kAbsurd = 1e8;
    // NaN fails both comparisons and so is refused too.
    return value > 0 && value < kAbsurd;
}
} // namespace

std::optional<StatData> COptionCalcEng::CalcStrategyStat(std::span<const Item> items, const Outlook& outlook,
                                                         Series* series) const
{
    const auto isWhole = [](const Item& item) { return item.moneyPerPoint > 0 && (!item.isOption || item.strike > 0); };
    const auto figures = {outlook.spot, outlook.optionVolatility, outlook.spotVolatility, outlook.ranges};
    if (items.empty() || !std::ranges::all_of(items, isWhole) || !std::ranges::all_of(figures, IsUsable))
        return std::nullopt;

    const int firstEnd = std::ranges::min(items, {}, &Item::days).days;
    // The period never passes the first end. Holding 10 days with legs that end in 5 and 40 gives
    // 5, and the longer leg is then priced with 35 days left.
    const int days = outlook.holdingDays > 0 ? std::min(outlook.holdingDays, firstEnd) : firstEnd;
    const Strategy strategy{items, days, outlook.optionVolatility, rate_};
    const double deviation = outlook.spotVolatility * std::sqrt(GetYearsLeft(days));
    const double reach = std::min(outlook.spot * deviation * outlook.ranges, kMostReach);
    // Levels stay at 1 or above, and there are at least two of them. Spot 20000, deviation 0.05
    // and 2 ranges reach 2000 points, so 18000 to 22000.
    const int lowest = std::max(static_cast<int>(std::floor(outlook.spot - reach)), 1);
    const int highest = std::max(static_cast<int>(std::ceil(outlook.spot + reach)), lowest + 1);

    StatData stat;
    // Premium received counts as positive, premium paid as negative; futures have none.
    for (const Item& item : items)
        if (item.isOption) stat.premium -= item.price * GetSign(item) * item.volume * item.moneyPerPoint;
    WeighChances(strategy, outlook.spot, deviation, stat);
    WalkLevels(strategy, outlook.spot, lowest, highest, stat);
    if (series) *series = MakeSeries(strategy, lowest, highest);
    return stat;
}
} // namespace OptionCalcEng
