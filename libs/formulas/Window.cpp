/*
 * Folds the prices of one window anew with each call, for a caller that needs no moving window.
 */
#include "formulas/Window.h"

namespace
{
template <class Fold>
double FoldPrices(KBars bars, int from, int to, int basis, double nothing)
{
    // A negative end becomes a huge number in this cast and is refused too. The start is not
    // checked.
    if (static_cast<std::size_t>(to) > bars.size()) return kNoReal;

    double folded = Fold::kNothing;
    for (int i = from; i < to; ++i)
        if (IsDated(bars[i])) folded = Fold()(folded, GetBarPrice(bars[i], basis));
    return folded == Fold::kNothing ? nothing : folded;
}
} // namespace

double HighestPrice(KBars bars, int from, int to, int basis)
{
    return FoldPrices<Highest>(bars, from, to, basis, std::numeric_limits<double>::min());
}

double LowestPrice(KBars bars, int from, int to, int basis)
{
    return FoldPrices<Lowest>(bars, from, to, basis, std::numeric_limits<double>::max());
}
