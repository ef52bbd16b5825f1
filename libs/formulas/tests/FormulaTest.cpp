/*
 * Checks rules that the formulas of GetFormulas must keep together, and then some results of
 * single formulas against known numbers. MakeWalk supplies repeatable bars, and the Series tests
 * run once for each kind of gap in them. A formula has a whole form, which fills the results in
 * one go, and mostly a range form, which goes on from results already there. The range form may
 * answer false, and then the caller has to start again with the whole form on blank results.
 * GivesTheSameLinesAtOnceAndBarByBar plays that caller and compares both ways.
 */
#include "formulas/tests/Formulas.h"

#include "formulas/Accumulation.h"
#include "formulas/Average.h"
#include "formulas/Band.h"
#include "formulas/Distance.h"
#include "formulas/Overlay.h"
#include "formulas/Stochastic.h"
#include "formulas/Volatility.h"

#include <random>

namespace
{
enum class Gap { None, Date, Close, Prices };

// Bars that walk at random, then stand still without volume, then walk on. Some have a gap.
std::vector<CKBar> MakeWalk(int count, Gap gap)
{
    // The seed is fixed, and the remainder is taken by hand because the standard fixes what
    // mt19937 yields but not what its distributions make of it. So the bars are the same with
    // every library.
    std::mt19937 random(11);
    const auto pick = [&](int most) { return static_cast<int>(random() % static_cast<unsigned>(most + 1)); };
    std::vector<TestBar> bars;
    int close = 5'000;
    for (int i = 0; i < count; ++i) {
        // Of 400 bars, those from 200 to 299 stand still: high, low and close equal the open and
        // the volume is 0, so ranges and sums of volume in a window can become zero divisors.
        const bool isStill = i >= count / 2 && i < count * 3 / 4;
        const int open = close;
        if (!isStill) close += pick(200) - 100;
        const int wick = isStill ? 0 : 30;
        bars.push_back({.open = open,
                        .high = std::max(open, close) + pick(wick),
                        .low = std::min(open, close) - pick(wick),
                        .close = close,
                        .volume = isStill ? 0.0 : pick(1'000),
                        .extras = {pick(50) + 1.0, pick(50) + 1.0, pick(50) + 1.0, pick(50) + 1.0}});
        // Bars 36, 73, 110 and so on get the gap, never the first one. The walk itself goes on
        // from the variable close, so prices after a gap join those before it.
        if (i % 37 != 36) continue;
        if (gap == Gap::Date) bars.back() = {.date = 0};
        if (gap == Gap::Close) bars.back().close = kNoInt;
        if (gap == Gap::Prices) bars.back() = {kNoInt, kNoInt, kNoInt, kNoInt};
    }
    return MakeBars(bars);
}

bool IsSame(double left, double right)
{
    // The tolerance is relative: 5,000 may be off by 0.000005, but beside an exact 0 only 0
    // passes. The plain comparison also lets equal infinities through, whose difference would be
    // NaN.
    return left == right || std::abs(left - right) <= 1e-9 * std::max(std::abs(left), std::abs(right));
}

class Series : public testing::TestWithParam<Gap>
{
protected:
    const std::vector<CKBar> bars_ = MakeWalk(400, GetParam());
};

// A live chart feeds bar by bar. The newest bar changes with each trade, and sometimes older ones come again.
TEST_P(Series, GivesTheSameLinesAtOnceAndBarByBar)
{
    for (const TestedFormula& formula : GetFormulas()) {
        CTAResults atOnce(bars_.size());
        ASSERT_TRUE(formula.whole(bars_, atOnce, formula.params)) << formula.name;

        std::vector<CKBar> live;
        CTAResults results;
        int refused = 0;
        // Has the range form redo the last bars, as many as asked for. If it refuses or there is
        // none, the whole form starts over on new results, so that nothing of the refused attempt
        // remains.
        const auto calculate = [&](int redone) {
            const int count = static_cast<int>(live.size());
            const int from = std::max(0, count - redone);
            if (formula.range && formula.range(live, results, formula.params, count, from, count)) return;
            ++refused;
            results = CTAResults(live.size());
            formula.whole(live, results, formula.params);
        };
        for (const CKBar& bar : bars_) {
            // Each bar comes first in an unfinished state, with other prices and half its volume,
            // and is then replaced by the final one. A range form that added the newest bar to a
            // total already containing it would count it twice and differ at the end.
            live.push_back(bar);
            results.Resize(live.size());
            if (bar.GetClose() != kNoInt) live.back().SetClose(bar.GetLow());
            live.back().SetHigh(bar.GetOpen());
            live.back().SetVolume(bar.GetVolume() / 2);
            calculate(1);
            live.back() = bar;
            // At every sixteenth bar the last five are redone, so a range form must also go back
            // behind results it has already written.
            calculate(live.size() % 16 == 0 ? 5 : 1);
        }

        for (std::size_t i = 0; i < bars_.size(); ++i)
            for (int slot = 0; slot < formula.lines; ++slot)
                ASSERT_PRED2(IsSame, results[i].GetValue(slot), atOnce[i].GetValue(slot))
                    << formula.name << ", bar " << i << ", slot " << slot;
        // There are 800 calls for 400 bars. Starting over gives right lines too, so without this
        // limit a range form that refused each time would pass.
        EXPECT_TRUE(!formula.range || refused < 100) << formula.name << " hardly ever goes on from what it has";
    }
}

// "No value" is a large negative number; what is reckoned with it is large too.
TEST_P(Series, NeverReckonsWithMissingValues)
{
    for (const TestedFormula& formula : GetFormulas()) {
        CTAResults results(bars_.size());
        formula.whole(bars_, results, formula.params);
        for (std::size_t i = 0; i < bars_.size(); ++i)
            for (int slot = 0; slot < kMostSlots; ++slot) {
                const double value = results[i].GetValue(slot);
                ASSERT_TRUE(value == kNoReal || std::abs(value) < 1e8)
                    << formula.name << ", bar " << i << ": " << value;
            }
    }
}

INSTANTIATE_TEST_SUITE_P(Gaps, Series, testing::Values(Gap::None, Gap::Date, Gap::Close, Gap::Prices));

TEST(Formulas, RefuseEmptySeries)
{
    for (const TestedFormula& formula : GetFormulas()) {
        EXPECT_FALSE(formula.whole({}, {}, formula.params)) << formula.name;
        // An empty range counts as a refusal here, since calling an empty std::function would
        // throw.
        EXPECT_FALSE(formula.range && formula.range({}, {}, formula.params, 0, 0, 0)) << formula.name;
    }
}

TEST(Formulas, StayInsideTheirSeries)
{
    const std::vector<CKBar> all = MakeWalk(101, Gap::None);
    // The view ends at bar 100 although one more bar lies behind it. The results begin at place 1
    // of the room, so places 0 and 101 lie just outside the 100 bars and must stay without a
    // value.
    const KBars bars = KBars(all).first(100);
    for (const TestedFormula& formula : GetFormulas()) {
        if (!formula.range) continue;
        CTAResults room(102);
        const TAResults results(room, 1);
        formula.whole(bars, results, formula.params);
        // One range ends a bar too late, the next begins a bar too early. Their answers are not
        // looked at, only that neither writes past the edges.
        formula.range(bars, results, formula.params, 100, 99, 101);
        formula.range(bars, results, formula.params, 100, -1, 100);
        EXPECT_FALSE(formula.range({}, {}, formula.params, 1, 1, 2)) << formula.name;
        for (int slot = 0; slot < kMostSlots; ++slot) {
            EXPECT_EQ(room.GetValue(slot, 0), kNoReal) << formula.name;
            EXPECT_EQ(room.GetValue(slot, 101), kNoReal) << formula.name;
        }
    }
}

// A history that is shorter than the chart, with a hole in it, of a price that never moves.
TEST(Formulas, DoNotTakeBarsWithoutADateForPrices)
{
    std::vector<TestBar> still(300, {10'000, 10'010, 9'990, 10'000, 5});
    // The first 100 bars have no date and only zeros, and bar 200 has no date but a close of 7.
    // Counted as a price, that 7 would pull an average of 60 down to (59 * 10,000 + 7) / 60 =
    // 9,833.45.
    std::fill_n(still.begin(), 100, TestBar{.date = 0});
    still[200] = {.close = 7, .date = 0};
    const std::vector<CKBar> bars = MakeBars(still);
    // The values follow from the still bar: the true range is 10,010 - 9,990 = 20, the close lies
    // at 10 / 20 = 50 percent of it, and two averages of the same price differ by 0.
    const struct {
        RangeFormula* formula;
        std::vector<int> params;
        double value;
    } kCases[] = {
        {CalcSMARange, {60, 0, PriceClose}, 10'000},
        {CalcEMARange, {60, 0, PriceClose}, 10'000},
        {CalcWMARange, {60, 0, PriceClose}, 10'000},
        {CalcVolumeMA, {20, 0, 0, 0, 0}, 5},
        {CalcBBand, {20, 200, 200, 8}, 10'000},
        {CalcMAOsc, {5, 20}, 0},
        {CalcATRRange, {14}, 20},
        {CalcAlligatorRange, {}, 10'000},
        {CalcKDRange, {9, 3, 3}, 50},
    };
    for (const auto& each : kCases) {
        CTAResults results(bars.size());
        // One bar per call, so each result can rest only on the bars and on what earlier calls
        // left.
        for (int i = 0; i < std::ssize(bars); ++i) {
            ASSERT_TRUE(each.formula(bars, results, each.params, 300, i, i + 1));
            const double value = results[i].GetValue(0);
            ASSERT_TRUE(value == kNoReal || std::abs(value - each.value) < 1e-6)
                << &each - kCases << ", bar " << i << ": " << value;
        }
        // A missing value is accepted above while a line warms up, so the last bar must have one.
        // Otherwise a formula that gave nothing would pass.
        EXPECT_NE(results.GetValue(0, bars.size() - 1), kNoReal) << &each - kCases;
    }
}

TEST(Formulas, KeepNoRestOfFractionalVolumes)
{
    std::vector<TestBar> traded(60, {.close = 100});
    // Trading stops after bar 39. The last ten bars have no volume, so their sum must be exactly
    // 0, while a running sum that adds and subtracts numbers like 0.103 may keep a tiny rest.
    for (int i = 0; i < 40; ++i)
        traded[i] = {.close = 100 + i * 7 % 5, .volume = 0.1 * (i + 1) + 0.003};
    const std::vector<CKBar> bars = MakeBars(traded);
    CTAResults results(bars.size());
    CalcPVCRange(bars, results, std::array{10}, 60, 0, 60);
    EXPECT_EQ(results.GetValue(0, bars.size() - 1), 0);
    for (int period = 20; period < 59; ++period) {
        // The whole form works up to bar 59, and the range form must then be able to redo that bar
        // instead of refusing.
        CalcOBV(bars, results, std::array{period}, 59);
        EXPECT_TRUE(CalcOBVRange(bars, results, std::array{period}, 60, 59, 60)) << period;
    }
}

// Parameters come out of stored pages.
TEST(Formulas, BearParametersThatMakeNoSense)
{
    const std::vector<CKBar> bars = MakeWalk(50, Gap::None);
    // Five equal parameters cover the longest list in the table, that of VolumeMA. 1,000 is more
    // than the 50 bars, and 2,000,000,000 is so near the limit of int that adding two of them
    // would overflow.
    for (const TestedFormula& formula : GetFormulas())
        for (const int value : {0, -3, 1'000, 2'000'000'000}) {
            CTAResults results(bars.size());
            formula.whole(bars, results, std::vector(5, value));
            for (std::size_t i = 0; i < bars.size(); ++i)
                ASSERT_TRUE(std::isfinite(results.GetValue(0, i))) << formula.name << " with " << value;
        }
}

// With more digits the lines of directional movement would differ from those that customers know.
TEST(Formulas, KeepDirectionalMovementInSinglePrecision)
{
    const std::vector<CKBar> bars = MakeWalk(100, Gap::None);
    CTAResults results(bars.size());
    GetFormula("DMI").whole(bars, results, std::array{14});
    // Going to float and back changes a double unless it already fits single precision, so
    // equality proves that these three slots were rounded.
    for (std::size_t i = 0; i < bars.size(); ++i)
        for (int slot = 4; slot < 7; ++slot)
            EXPECT_EQ(results.GetValue(slot, i), static_cast<float>(results.GetValue(slot, i)));
}

TEST(Formulas, ReadThePriceOfABar)
{
    const std::vector<CKBar> bars = MakeBars({{96, 110, 90, 100, 7}, {96, 110, 90, kNoInt, 7}});
    // Each pair holds the price with a close and without one. Basis 5 gives (96 + 110 + 90 + 100)
    // / 4 = 99. Without a close, high, low and volume can still be read, and the others give 0
    // instead of reckoning with kNoInt.
    const std::vector<std::pair<double, double>> prices = {
        {100, 0}, {110, 110}, {90, 90}, {100, 0}, {100, 0}, {99, 0}, {0, 0}, {7, 7}, {0, 0}};
    for (int basis = 0; basis < std::ssize(prices); ++basis) {
        EXPECT_EQ(GetBarPrice(bars[0], basis), prices[basis].first) << basis;
        EXPECT_EQ(GetBarPrice(bars[1], basis), prices[basis].second) << "without a close, " << basis;
    }
}

TEST(Formulas, KeepWhatEachBarHasThoughLaterOnesNeedMoreSlots)
{
    CTAResults results(3);
    results[0].SetValues(1, 2, 3);
    // SetValues replaces what the bar had: slot 1 held 2 and is without a value afterwards.
    results[0].SetValues(4);
    // The setter takes the value first and then the slot, while GetValue of the whole series takes
    // the slot first and then the bar. Here bar 1 gets 5 in slot 7, and slots nobody filled read
    // as kNoReal.
    results[1].SetValue(5, 7);
    EXPECT_EQ(results.GetCount(), 3U);
    EXPECT_EQ(results.GetValue(0, 0), 4);
    EXPECT_EQ(results.GetValue(1, 0), kNoReal);
    EXPECT_EQ(results.GetValue(7, 1), 5);
    EXPECT_EQ(results.GetValue(6, 1), kNoReal);
    EXPECT_EQ(results.GetValue(8, 1), kNoReal);
    EXPECT_EQ(results.GetValue(0, 2), kNoReal);
}
} // namespace
