/*
 * Checks the search for the highest and lowest price between two bars, and the folds that keep the
 * extreme or total of the last values as new ones arrive.
 */
#include "formulas/Window.h"

#include "formulas/tests/Formulas.h"

#include <limits>
#include <numeric>

namespace
{
TEST(Window, FindsTheExtremesOfDatedBars)
{
    // The undated third bar has both the highest high and the lowest low, and must not win.
    const std::vector<CKBar> bars =
        MakeBars({{.high = -5, .low = -9}, {.high = -3, .low = -4}, {.high = 7, .low = -20, .date = 0}});
    EXPECT_EQ(HighestPrice(bars, 0, 3, PriceHigh), -3);
    EXPECT_EQ(LowestPrice(bars, 0, 3, PriceLow), -9);
    // Without a dated bar the limits of double come back; min() is the smallest positive normal
    // number, not a negative one. A window that ends behind the series gives kNoReal.
    EXPECT_EQ(HighestPrice(bars, 2, 3, PriceHigh), std::numeric_limits<double>::min());
    EXPECT_EQ(LowestPrice(bars, 1, 1, PriceLow), std::numeric_limits<double>::max());
    EXPECT_EQ(HighestPrice(bars, 0, 4, PriceHigh), kNoReal);
}

TEST(Window, FoldsTheLastValuesWhileItMoves)
{
    const std::vector<double> values = {3, 1, 4, 1, 5, 9, 2, 6, 5, 3, 5, 8, 9, 7,
                                        9, 3, 2, 3, 8, 4, 6, 2, 6, 4, 3, 3, 8};
    for (int length = 1; length < 9; ++length) {
        MovingFold<Highest> highest(length);
        MovingFold<Lowest> lowest(length);
        MovingFold<Total> total(length);
        for (int i = 0; i < std::ssize(values); ++i) {
            // The window is shorter at the start: for length 3 and i = 1 it holds two values.
            // Whole numbers keep the totals exact, so plain equality will do.
            const auto window = std::span(values).subspan(std::max(0, i + 1 - length), std::min(i + 1, length));
            EXPECT_EQ(highest.Take(values[i]), std::ranges::max(window)) << length << ", " << i;
            EXPECT_EQ(lowest.Take(values[i]), std::ranges::min(window)) << length << ", " << i;
            EXPECT_EQ(total.Take(values[i]), std::accumulate(window.begin(), window.end(), 0.0)) << length << ", " << i;
        }
    }
}
} // namespace
