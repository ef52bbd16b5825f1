// Worked examples, small enough to reckon by hand.
#include "formulas/tests/Formulas.h"

namespace
{
// Compared like any number: the slot must hold no value, be it written so or never written.
constexpr double kNone = kNoReal;
// Check finds this mark with ==, which works for infinity but would not for a NaN.
constexpr double kAny = std::numeric_limits<double>::infinity(); // not looked at

// One run of a formula and what it must answer. The key in expected is the position of a bar, and
// its list begins at slot 0. Bars that are not named and slots behind the end of a list are not
// checked, so a formula may keep more than an example shows.
struct Example {
    const char* formula;
    std::vector<int> params;
    std::vector<TestBar> bars;
    std::map<int, std::vector<double>> expected; // the first slots of some bars
};

// Bars without any height, so that only the change from close to close can have an effect.
std::vector<TestBar> Closes(const std::vector<int>& closes)
{
    std::vector<TestBar> bars;
    for (const int close : closes)
        bars.push_back({close, close, close, close});
    return bars;
}

// Steady bars, each 10 higher than the last: bar 0 runs from -1 to 12 and closes at 10, bar 1 from
// 9 to 22 and closes at 20. Every close is 10 above its open.
std::vector<TestBar> Rise(int count)
{
    std::vector<TestBar> bars;
    for (int i = 0; i < count; ++i)
        bars.push_back({.open = 10 * i, .high = 10 * i + 12, .low = 10 * i - 1, .close = 10 * i + 10});
    return bars;
}

// Bars for the formulas that read further series instead of prices; nothing but the extras is set.
std::vector<TestBar> Extras(const std::vector<std::vector<double>>& extras)
{
    std::vector<TestBar> bars;
    for (const std::vector<double>& values : extras)
        bars.push_back({.extras = values});
    return bars;
}

// Runs each example over its whole series and compares the slots that it names. The message
// carries formula, bar and slot, as all examples of a test share the same line of code.
void Check(const std::vector<Example>& examples)
{
    for (const Example& example : examples) {
        const std::string name = example.formula;
        // New for each example and without values, so nothing is left over from the one before.
        CTAResults results(example.bars.size());
        // A formula that refuses ends Check at once, and the examples behind it in the same list
        // do not run.
        ASSERT_TRUE(GetFormula(name).whole(MakeBars(example.bars), results, example.params)) << name;
        for (const auto& [bar, slots] : example.expected) {
            for (int slot = 0; slot < std::ssize(slots); ++slot) {
                if (slots[slot] == kAny) continue;
                // The margin lets expected values be written with four decimals.
                EXPECT_NEAR(results[bar].GetValue(slot), slots[slot], 5e-5)
                    << name << ", bar " << bar << ", slot " << slot;
            }
        }
    }
}

// Over all three bars prices span 8 to 12 and the last close is at the top, which is 100 percent.
// At bar 1 they span 8 to 11, and the close of 10 lies at 66.6667.
const std::vector<TestBar> kThree = {
    {.high = 10, .low = 8, .close = 9}, {.high = 11, .low = 9, .close = 10}, {.high = 12, .low = 10, .close = 12}};

// Slots behind the lines show the sums: 60 behind the average 20. WMA weighs the newest bar most:
// (10 + 2 * 20 + 3 * 30) / 6. For BBand the closes 100 and 110 have the average 105 and the
// deviation 5; 200 and 100 are hundredths of it, so two bands lie above at 10 and 20 and two below
// at 5 and 10. The 9.841 of BBandWidth averages the widths 0, 9.5238 and 20.
TEST(Examples, Averages)
{
    const std::vector<TestBar> volumes = {{.volume = 100}, {.volume = 300}, {.volume = 200}};
    Check({
        {"SMA",
         {3, 0, 0},
         Closes({10, 20, 30, 40}),
         {{0, {kNone, 10}}, {1, {kNone, 30}}, {2, {20, 60}}, {3, {30, 90}}}},
        {"EMA", {3, 1, 0}, Closes({10, 20, 30, 40}), {{1, {kNone}}, {2, {20}}, {3, {30}}}},
        {"WMA", {3, 2, 0}, Closes({10, 20, 30, 40}), {{1, {kNone}}, {2, {140 / 6.0}}, {3, {200 / 6.0}}}},
        {"VolumeMA", {1, 2, 3, 0, 0}, volumes, {{1, {300, 200, kNone, 0, 0}}, {2, {200, 250, 200, 0, 0, 200, 500}}}},
        {"MAChannel", {2, 3, 3, 1}, Closes({100, 100}), {{0, {kNone, kNone, kNone, 100}}, {1, {103, 100, 97, 200}}}},
        {"BBand", {2, 200, 100, 2}, Closes({100, 110}), {{0, {kNone, kNone}}, {1, {125, 115, 105, 100, 95, 210}}}},
        {"BBand", {2, 200, 200, 1}, Closes({90, 110, 110}), {{2, {110, 110, 110}}}},
        {"BBand",
         {2, 100, 100, 1},
         {{.close = 10}, {.date = 0}, {.close = 30}},
         {{1, {kNone}}, {2, {kNone, kNone, kNone}}}},
        // The close stands at its upper band, then at its lower one.
        {"BBandWidth", {2, 100, 100, 3}, Closes({100, 110, 90}), {{1, {9.5238, kNone, 100}}, {2, {20, 9.841, 0}}}},
    });
}

// Bias: the close 12 lies 0.5 above the average 11.5, which is 100 / 23 percent. DPO compares with
// an average from two bars earlier: 40 - 15 = 25. MAM takes the average 50 less the one two bars
// before, 20, and so has no value at bar 3, where that earlier window is not yet full.
TEST(Examples, DistancesFromAverages)
{
    // The last two volumes make an average of 0, by which PVC cannot divide; it expects 0 there.
    const std::vector<TestBar> volumes = {{.volume = 100}, {.volume = 300}, {}, {}};
    Check({
        {"MAOsc", {1, 2}, Closes({10, 20, 26}), {{0, {kNone, 10, 10}}, {1, {5, 20, 30}}, {2, {3, 26, 46}}}},
        {"Bias", {2, 0, 3}, Closes({11, 12}), {{0, {kNone, kNone, kNone}}, {1, {100 / 23.0, kNone, kNone}}}},
        {"Bias36", {1, 2}, Closes({11, 12}), {{0, {kNone}}, {1, {-100 / 23.0}}}},
        {"DPO", {2}, Closes({10, 20, 30, 40}), {{2, {kNone, 50, 25}}, {3, {25, 70, 35}}}},
        {"MAM", {3, 2}, Closes({10, 20, 30, 40, 80}), {{3, {kNone}}, {4, {30}}}},
        {"PVC", {2}, volumes, {{0, {kNone}}, {1, {50}}, {2, {-100}}, {3, {0}}}},
    });
}

TEST(Examples, Overlays)
{
    // The middle is 10 throughout, so only the first bar of each line matters. Averages over 13, 8
    // and 5 bars, shifted by 8, 5 and 3, begin at 20, 12 and 7.
    const std::vector<TestBar> still(21, {.high = 12, .low = 8});
    // SAR starts at the low 10 and moves by 2 percent of the way to 12, giving 10.04, then by 4
    // percent of the way to 20, giving 10.4384. The low of 10 breaks through that: the line jumps
    // to the old extreme 20, the factor returns to 20 thousandths and the direction becomes -1.
    const std::vector<TestBar> turn = {{.high = 12, .low = 10}, {.high = 20, .low = 11}, {.high = 15, .low = 10}};
    Check({
        {"Alligator", {}, still, {{6, {kNone, kNone, kNone}}, {7, {kNone, kNone, 10}}, {12, {kNone, 10}}, {20, {10}}}},
        {"SAR", {2, 2, 2}, Rise(12), {{0, {kAny, kAny, 20}}, {1, {kAny, kAny, 40}}, {9, {kAny, kAny, 200}}}},
        {"SAR", {3, 3, 1}, Rise(12), {{3, {kAny, kAny, 120}}, {4, {kAny, kAny, 100}}}},
        {"SAR",
         {2, 2, 2},
         turn,
         {{0, {10, 10, 20, 12, 1}}, {1, {10.04, 10.04, 40, 20, 1}}, {2, {10.4384, 20, 20, 10, -1}}}},
        {"CDP", {}, {{.high = 110, .low = 90, .close = 100}, {}}, {{0, {kNone, kNone}}, {1, {120, 110, 100, 90, 80}}}},
        // By 1,500 points of an index: it has moved by 1,200.
        {"ZigZag", {150'000, 1, 3}, {{.close = 2'300'000}, {.close = 2'420'000}}, {{1, {2'300'000, 0, -1, 0}}}},
    });
}

// K and D start at 50 and take in a third of each new value: K = 50 * 2 / 3 + 100 / 3 = 66.6667, D
// = 55.5556. The last parameter of KDJ chooses the third line: 1 for 3K - 2D = 88.8889, 2 for 3D -
// 2K = 33.3333, 0 for none. Without any range KD stays at 50 and WilliamsR at -50, while RSV has
// no value.
TEST(Examples, Stochastics)
{
    Check({
        {"KD", {3, 3, 3}, kThree, {{0, {kNone, kNone, kNone}}, {1, {50, 50, kNone}}, {2, {66.6667, 55.5556, 100}}}},
        {"KD", {2, 1, 1}, Closes({5, 5}), {{0, {50, 50, kNone}}, {1, {50, 50, 50}}}},
        {"FastKD", {2, 2}, kThree, {{0, {50, 50, kNone}}, {1, {66.6667, 58.3333, kNone}}}},
        {"KDJ", {3, 3, 3, 1}, kThree, {{0, {kNone, kNone, kNone, kNone}}, {2, {66.6667, 55.5556, 88.8889, 100}}}},
        {"KDJ", {3, 3, 3, 2}, kThree, {{1, {50, 50, 50, kNone}}, {2, {66.6667, 55.5556, 33.3333, 100}}}},
        {"KDJ", {3, 3, 3, 0}, kThree, {{2, {66.6667, 55.5556, kNone, 100}}}},
        {"RSV", {3}, kThree, {{1, {kNone}}, {2, {100}}}},
        {"RSV", {2}, Closes({5, 5}), {{1, {kNone}}}},
        {"WilliamsR", {3, 0, 1}, kThree, {{1, {kNone, kNone, -50}}, {2, {0, kNone, 0}}}},
        {"WilliamsR", {1, 2, 3}, Closes({5, 5}), {{1, {-50, -50, kNone}}}},
    });
}

// The averages of MACD start at the first close and move by 2/3 and 1/2 of the distance: at bar 1
// they are 11.3333 and 11, and 2/3 of their difference is 0.2222. MTM averages its changes 3 and 5
// to 4. After a close of 0 there is nothing to divide by, and MO expects 1.
TEST(Examples, Momentum)
{
    const std::vector<int> closes = {10, 12, 14, 16};
    const std::vector<TestBar> volumes = {{.volume = 100}, {.volume = 150}, {}, {.volume = 7}};
    Check({
        {"MACD", {2, 3, 2}, Closes(closes), {{0, {kNone, kNone, kNone, 10, 10, 0}}, {3, {0.7870, 0.6852, 0.1019}}}},
        {"MACD", {2, 3, 2}, Closes(closes), {{1, {kNone, kNone, kNone, 11.3333, 11, 0.2222}}, {2, {kNone}}}},
        {"MTM", {2}, Closes({10, 11, 13, 16}), {{1, {kNone, kNone}}, {2, {3, kNone}}, {3, {5, 4}}}},
        {"ACC", {1}, Closes({10, 11, 13}), {{1, {kNone}}, {2, {1}}}},
        {"MO", {1}, Closes({100, 110, 0, 5}), {{0, {kNone}}, {1, {110}}, {2, {0}}, {3, {1}}}},
        {"RC", {2, 2}, Closes({100, 100, 110, 110, 110}), {{1, {kNone}}, {3, {.1, kNone, .1}}, {4, {0, .0333, .0333}}}},
        {"VRC", {1}, volumes, {{0, {kNone}}, {1, {50}}, {2, {-100}}, {3, {0}}}},
        {"TRIX",
         {1, 3},
         Closes({100, 110, 110, 110}),
         {{0, {kNone}}, {1, {10, kNone}}, {2, {0, kNone}}, {3, {0, 1.8182}}}},
    });
}

TEST(Examples, Strength)
{
    // All closes are equal, so the gap in the dates is the only thing that can change the answer.
    std::vector<TestBar> gap = Closes({50, 50, 50, 50, 50});
    gap[2].date = 0;
    // AR: both highs lie 2 above the open and both lows 1 below, 4 against 2. BR has only the
    // second bar to compare: 2 above the close before against 1 below.
    const std::vector<TestBar> two = {{10, 12, 9, 11}, {11, 13, 10, 12}};
    // A rise through the whole bar, a fall through the whole bar, and a bar without height, which
    // lands on 50 instead of dividing by 0.
    const std::vector<TestBar> bodies = {{8, 12, 8, 12}, {12, 12, 8, 8}, {9, 9, 9, 9}};
    // In Psy the step from 0 to 5 at the end does not count as a rise. In HLOsc the high is 2
    // above the close before and the true range is 3, so 66.6667.
    Check({
        {"RSI", {2, 3}, Closes({100, 100, 104, 104}), {{1, {kNone, kNone}}, {2, {97.0588, kNone, kNone}}}},
        {"RSI", {2, 3}, Closes({50, 50, 50, 50}), {{1, {kNone}}, {2, {50, kNone}}, {3, {50, 50}}}},
        {"RSI", {2, 2}, gap, {{2, {kNone}}, {3, {0, 0}}, {4, {0, 0}}}},
        {"RSI", {2, 9}, Closes({1, 2, 3}), {{2, {kNone, kNone}}}},
        {"Psy",
         {2, 3},
         Closes({10, 11, 12, 12, 0, 5}),
         {{1, {kNone}}, {2, {100, kNone}}, {3, {50, 66.6667}}, {5, {0, 0}}}},
        {"AR", {2}, two, {{0, {kNone, 0, 0}}, {1, {200, 0, 0}}}},
        {"BR", {2}, two, {{0, {kNone, 0, 0}}, {1, {200, 0, 0}}}},
        {"AR", {1}, Closes({10, 0}), {{0, {1000}}, {1, {-1}}}},
        {"BR", {1}, Closes({10, 0}), {{0, {1000}}, {1, {-1}}}},
        {"ADOsc", {}, bodies, {{0, {100, 0, 0}}, {1, {0, 0, 0}}, {2, {50, 0, 0}}}},
        {"HLOsc",
         {1},
         {{.close = 10}, {0, 12, 9, 11}, {0, 11, 11, 11}},
         {{0, {kNone}}, {1, {66.6667, kNone}}, {2, {0}}}},
    });
}

TEST(Examples, Volatility)
{
    // The gaps count: the true ranges are 2, then 15 - 11 = 4, then 14 - 8 = 6, so the averages
    // over two bars are 3 and 5.
    const std::vector<TestBar> jumps = {{0, 12, 10, 11}, {0, 15, 13, 14}, {0, 9, 8, 8}};
    // Equal heights keep every ratio at 1, so the index is simply the number of days summed. There
    // are just enough bars for one value.
    const std::vector<TestBar> even(34, {.high = 104, .low = 100});
    // VHF over 42 days: the closes lie 410 apart while the way is 420. In twelfths the closes for
    // CCI are 120, 240 and 480, the distances 120 and 240, so the index is 240 / (360 / 2 * 0.015)
    // = 88.8889.
    Check({
        {"ATR", {2}, jumps, {{0, {kNone, kNone, kNone, 2, 2}}, {1, {3, kNone, kNone, 4, 6}}, {2, {5}}}},
        {"MI", {9, 25}, even, {{32, {kNone, 4, 4, 1}}, {33, {25}}}},
        {"MI", {1, 1}, Closes({7, 7}), {{1, {0}}}},
        {"VHF", {42}, Rise(43), {{41, {kNone, 10}}, {42, {41 / 42.0, 10}}}},
        {"VHF", {2}, Closes({10, 11, 10, 10, 10}), {{2, {0.5}}, {3, {0}}, {4, {1}}}},
        {"CCI", {2, 1, 0}, Closes({10, 20, 40}), {{1, {kNone, 0, kNone}}, {2, {88.8889, 0, kNone}}}},
        // Nothing of the old moves is left in a price that stands still.
        {"CCI", {3, 2, 2}, Closes({10, 21, 47, 30, 30, 30, 30, 30}), {{7, {0, 0, 0}}}},
    });
}

// The second bar goes 3 higher with a true range of 4, so 75. The third goes 1 higher but 3 lower
// with a range of 8; only the larger move counts, so 37.5. Closes that stand still show the
// starting values, which fade to 0 over a long series.
TEST(Examples, DirectionalMovement)
{
    const std::vector<TestBar> moves = {{0, 10, 8, 9}, {0, 13, 9, 12}, {0, 14, 6, 10}};
    Check({
        {"DMI", {1}, moves, {{0, {kNone, kNone, kNone, 20}}, {1, {75, 0, 100}}, {2, {0, 37.5, 100}}}},
        {"DMI", {2}, Closes({100, 100, 100}), {{0, {kNone}}, {1, {20, 20, 10}}, {2, {20, 20, 5}}}},
        {"DMI", {2}, std::vector<TestBar>(2000, {9, 9, 9, 9}), {{1999, {0, 0, 0}}}},
        {"DMIOsc", {1}, moves, {{0, {kNone}}, {1, {75, 75, 0, 100}}, {2, {-37.5, 0, 37.5, 100}}}},
    });
}

// The third slot tells the direction: 1 up, 2 down, 3 neither. TowerLine stays up at 12, as this
// is still above the lowest of the three closes before, 11, and turns down at 9. A close that only
// equals the highest does not start a rise.
TEST(Examples, PriceLines)
{
    Check({
        {"TowerLine",
         {3},
         Closes({10, 12, 11, 13, 12, 9}),
         {{2, {11, 11, 3}}, {3, {11, 13, 1}}, {4, {13, 12, 1}}, {5, {12, 9, 2}}}},
        {"TowerLine", {3}, Closes({10, 12, 11, 12}), {{3, {11, 12, 3}}}},
        // Two lines are not enough to turn down.
        {"NewPriceLine",
         {3},
         Closes({10, 10, 12, 13, 9}),
         {{1, {10, 10, 3, kNone, kNone, -1}},
          {2, {12, 10, 1, 10, 12, 1}},
          {3, {13, 12, 1, 12, 13, 1}},
          {4, {13, 13, 3, 12, 13, -1}}}},
        {"NewPriceLine",
         {3},
         Closes({10, 10, 12, 13, 14, 9}),
         {{4, {14, 13, 1, 13, 14, 1}}, {5, {13, 9, 2, 13, 9, 1}}}},
        {"NewPriceLine", {3}, Closes({10, 9, 8, 11}), {{1, {10, 9, 2, 10, 9, 1}}, {3, {11, 9, 1, 9, 11, 1}}}},
        {"NewPriceLine",
         {3},
         Closes({kNoInt, 10, 9, kNoInt, 8}),
         {{0, {kNone, kNone, kNone}}, {1, {10, 10, 3}}, {4, {kNone, kNone, 3}}}},
    });
}

// The rows are chosen so that each special case appears once beside a plain one: no height, no
// change, no volume and a close of 0.
TEST(Examples, Volumes)
{
    const std::vector<TestBar> places = {
        {0, 12, 8, 12, 100}, {0, 12, 8, 8, 100}, {0, 12, 8, 10, 100}, {0, 9, 9, 9, 100}};
    // The volume 5 of the first bar is in no sum, as that bar has no direction.
    const std::vector<TestBar> changes = {
        {.close = 10, .volume = 5}, {.close = 11, .volume = 7}, {.close = 10, .volume = 3}, {.close = 10, .volume = 4}};
    const std::vector<TestBar> moves = {{0, 10, 8, 9, 1}, {0, 14, 10, 9, 2}, {0, 14, 10, 9, 4}, {0, 12, 8, 9, 0}};
    // Each bar has a single price, so the typical price is that price and the money is 20 * 2 = 40
    // risen and 15 * 4 = 60 fallen.
    const std::vector<TestBar> money = {{0, 10, 10, 10, 1}, {0, 20, 20, 20, 2}, {0, 15, 15, 15, 4}};
    Check({
        {"VAOsc", {}, places, {{0, {100}}, {1, {-100}}, {2, {0}}, {3, {0}}}},
        {"TAPI", {}, {{.close = 8, .volume = 100}, {.volume = 100}}, {{0, {12.5}}, {1, {kNone}}}},
        {"VR", {2}, changes, {{1, {kNone}}, {2, {233.3333, 7, 3, 0, 7, 10}}, {3, {40, 0, 3, 4, 3, 100}}}},
        {"VR", {1}, changes, {{1, {1000}}, {2, {0}}, {3, {100}}}},
        {"EMV", {2}, moves, {{0, {kNone}}, {1, {6, kNone}}, {2, {0, 3}}, {3, {0, 0}}}},
        {"MFI", {2}, money, {{1, {kNone}}, {2, {40, 15, 40, 60, 0, 60}}}},
        {"MFI", {1}, Closes({10, 20}), {{1, {50}}}},
    });
}

// The last parameter names the first bar.
TEST(Examples, Accumulations)
{
    // The close rises 2 above the close before, which is below the low, then falls 1 below the
    // earlier close: 0, 2, 1.
    const std::vector<TestBar> ways = {{0, 11, 9, 10}, {0, 13, 11, 12}, {0, 12, 10, 11}};
    // The price rises by 10 percent in both series, but here the volume shrinks and in the next
    // one it grows. NVI moves only in the first case, PVI only in the second.
    const std::vector<TestBar> less = {{.close = 100, .volume = 9}, {.close = 110, .volume = 5}};
    const std::vector<TestBar> more = {{.close = 100, .volume = 9}, {.close = 110, .volume = 50}};
    // The middle bar closes at its high, so VA adds all of its volume. VVA looks at the body, 2 of
    // a height of 4, and adds half. The flat bars add nothing.
    const std::vector<TestBar> bodies = {{9, 9, 9, 9, 100}, {10, 12, 8, 12, 100}, {9, 9, 9, 9, 100}};
    const std::vector<TestBar> closes = {
        {.close = 10, .volume = 1}, {.close = 20, .volume = 2}, {.close = 25, .volume = 3}};
    // With parameter 2, OBV and ADI are shifted to be 0 at bar 2: the running volumes 5, 12 and 9
    // become -7, 0 and -3. A bar behind the end of the series shifts nothing, so the 5 stays.
    Check({
        {"WAD", {0}, ways, {{0, {0}}, {1, {2}}, {2, {1}}}},
        {"NVI", {0}, less, {{0, {1}}, {1, {1.1}}}},
        {"NVI", {0}, more, {{1, {1}}}},
        {"PVI", {0}, more, {{0, {1}}, {1, {1.1}}}},
        {"PVI", {0}, less, {{1, {1}}}},
        {"PVT", {0}, more, {{0, {0}}, {1, {5}}}},
        {"VA", {0}, bodies, {{0, {0}}, {1, {100}}, {2, {100}}}},
        {"VVA", {0}, bodies, {{0, {0}}, {1, {50}}, {2, {50}}}},
        {"CV", {1}, closes, {{0, {kNone}}, {1, {40}}, {2, {55}}}},
        {"CVI", {}, Extras({{5, 3}, {1, 4}}), {{0, {2}}, {1, {-1}}}},
        // The third of four bars has an even position, so the lines are 0 there.
        {"OBV",
         {2},
         {{.close = 1}, {.close = 2, .volume = 5}, {.close = 3, .volume = 7}, {.close = 2, .volume = 3}},
         {{0, {0}}, {1, {-7, -12}}, {2, {0}}, {3, {-3}}}},
        {"ADI", {2}, Closes({10, 11, 12, 11}), {{0, {0, 0}}, {1, {-1, 1}}, {2, {0, 2}}, {3, {-1, 1}}}},
        {"OBV", {300}, {{.close = 1}, {.close = 2, .volume = 5}}, {{1, {5, 0, 0}}}},
    });
}

TEST(Examples, DataSeries)
{
    // Both 0 and kNoInt stand for a missing date, and neither bar may get a value although its
    // extras are there.
    std::vector<TestBar> undated = Extras({{5, 3}, {5, 3}});
    undated[0].date = 0;
    undated[1].date = kNoInt;
    // At bar 2 the sums over two bars are 8 to 4 and 6 to 3, both ratios 2, so the result is 1.
    const std::vector<TestBar> thrust = Extras({{4, 2, 3, 3}, {4, 2, 3, 3}, {4, 2, 3, 0}, {4, 2, 3, 0}});
    // The undated bar interrupts the series: values stop at bar 5 and are back at bar 8, the third
    // bar after it.
    std::vector<TestBar> bulls(10, {.extras = {30, 10}});
    bulls[5].date = 0;
    bulls[8].extras = {10, 30};
    // The order of the difference varies: InOutVolume takes the second less the first,
    // BuySellCount the first less the second. For ExtraDiffMA the differences are 1, 3 and 5, with
    // the sums 4 and 8 behind the averages 2 and 4. A 0 in ExtraSeries is expected as no value.
    Check({
        {"InOutVolume", {}, Extras({{300, 500}}), {{0, {300, 500, 200}}}},
        {"BuySellCount", {}, Extras({{300, 500}}), {{0, {300, 500, -200}}}},
        {"BidAsk", {}, Extras({{300, 500}, {300, 500}}), {{0, {kNone}}, {1, {300, 500, -200}}}},
        {"InOutRatio", {}, Extras({{300, 100}, {0, 0}}), {{0, {25}}, {1, {kNone}}}},
        {"OpenBid", {}, Extras({{5, 1}, {7, 1}, {4, 1}}), {{0, {5, 0}}, {1, {7, 2}}, {2, {4, -3}}}},
        {"OpenAsk", {}, Extras({{1, 5}, {1, 7}}), {{0, {5, 0}}, {1, {7, 2}}}},
        {"AvgTradeVolume", {}, Extras({{7}, {}}), {{0, {7, kNone}}, {1, {0}}}},
        {"Spread", {}, Extras({{7}}), {{0, {-7}}}},
        {"Spread", {}, undated, {{0, {kNone}}, {1, {kNone}}}},
        {"TrustOpenInterest", {}, Extras({{7}}), {{0, {7, kNone}}}},
        {"ExtraSeries", {}, Extras({{1234.5}, {0}}), {{0, {1234.5}}, {1, {kNone}}}},
        {"BTEADTHTHRUST", {2}, thrust, {{0, {kNone}}, {1, {2}}, {2, {4 / 2.0 / (6 / 3.0)}}, {3, {1}}}},
        {"BTEADTHTHRUST", {1}, Extras({{4, 2, 3, 0}}), {{0, {0}}}},
        {"BullBearRatio", {3}, bulls, {{2, {kNone}}, {3, {75}}, {5, {kNone}}, {7, {kNone}}, {8, {25}}, {9, {50}}}},
        {"ExtraDiffMA",
         {2, 0},
         Extras({{1, 2}, {1, 4}, {1, 6}}),
         {{0, {kNone, kNone, 1, 1, 0}}, {1, {2, kNone, 3, 4}}, {2, {4, kNone, 5, 8}}}},
    });
}
} // namespace
