// What all formulas of technical analysis share. A formula turns a series of bars into a series of results, bar by
// bar; it keeps nothing else, so it may run on any thread.
//
// Most formulas come twice. The whole form computes every bar. The range form computes only the bars from `from` up to
// `to`, after new data at the right end: it goes on from the results before them, which have to be those of the same
// formula, and costs the same however long the series is. Both give the same lines.
//
// The answer is false when nothing was computed: there is no bar, a window has no length, or a range form cannot go on
// from what stands before it. The caller then computes the whole series.
//
// The caller prepares the results: one for each bar, without a value. A bar without a date is passed over and leaves
// its result so; an average has no value while its window holds one.
#pragma once

#include "formulas/KBar.h"
#include "formulas/TAResult.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <initializer_list>

using KBars = std::span<const CKBar>;

// Those of the bars that a formula is given.
class TAResults
{
public:
    TAResults() = default;
    TAResults(CTAResults& series, std::size_t first = 0) : series_(&series), first_(first) {}

    CTAResult operator[](std::size_t bar) const { return (*series_)[first_ + bar]; }
    TAResults GetBehind(std::size_t bars) const { return {*series_, first_ + bars}; }

private:
    CTAResults* series_ = nullptr;
    std::size_t first_ = 0;
};

// They come out of stored pages. One that is missing is 0, and none is larger than a series could have use for; one
// that is an amount, and no number of bars, has no such limit.
class TAParams : public std::span<const int>
{
public:
    static constexpr int kLargest = 100'000;
    using span::span;
    TAParams(span values) : span(values) {}
    int operator[](std::size_t place) const { return std::clamp(GetAmount(place), -kLargest, kLargest); }
    int GetAmount(std::size_t place) const { return place < size() ? data()[place] : 0; }
};

using WholeFormula = bool(KBars bars, TAResults results, TAParams params);
using RangeFormula = bool(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to);

// The whole form of a formula whose range form can start at the first bar.
template <RangeFormula range>
bool CalcWhole(KBars bars, TAResults results, TAParams params)
{
    const int count = static_cast<int>(bars.size());
    return range(bars, results, params, count, 0, count);
}

// The first step of every range form. False: there is no bar.
inline bool LimitRange(KBars bars, int& from, int& to)
{
    to = std::clamp(to, 0, static_cast<int>(bars.size()));
    from = std::clamp(from, 0, to);
    return !bars.empty();
}

inline bool IsDated(const CKBar& bar) { return IsValidPositive(bar.GetDate()); }

// The prices of a bar to reckon with: a missing one counts as 0.
inline int ToPrice(int price) { return price == kNoInt ? 0 : price; }
inline double Open(const CKBar& bar) { return ToPrice(bar.GetOpen()); }
inline double High(const CKBar& bar) { return ToPrice(bar.GetHigh()); }
inline double Low(const CKBar& bar) { return ToPrice(bar.GetLow()); }
inline double Close(const CKBar& bar) { return ToPrice(bar.GetClose()); }

// Which price of a bar a formula uses; the numbers are stored in settings.
enum PriceBasis {
    PriceClose,
    PriceHigh,
    PriceLow,
    PriceTypical,  // of close, high and low
    PriceWeighted, // the close counts twice
    PriceAverage,  // of all four
    PriceVolume = 7
};

// A price as the mean of what its basis adds up. It is 0 for any other basis, and when a price that it needs is
// missing.
struct BarPrice {
    double sum = 0;
    int count = 1;
};

inline BarPrice ReadBarPrice(const CKBar& bar, int basis)
{
    const auto add = [](std::initializer_list<int> prices) {
        std::int64_t sum = 0;
        for (const int price : prices) {
            if (price == kNoInt) return BarPrice();
            sum += price;
        }
        return BarPrice{static_cast<double>(sum), static_cast<int>(prices.size())};
    };
    switch (basis) {
    case PriceClose: return add({bar.GetClose()});
    case PriceHigh: return add({bar.GetHigh()});
    case PriceLow: return add({bar.GetLow()});
    case PriceTypical: return add({bar.GetClose(), bar.GetHigh(), bar.GetLow()});
    case PriceWeighted: return add({bar.GetClose(), bar.GetClose(), bar.GetHigh(), bar.GetLow()});
    case PriceAverage: return add({bar.GetClose(), bar.GetHigh(), bar.GetLow(), bar.GetOpen()});
    case PriceVolume: return {bar.GetVolume()};
    default: return {};
    }
}

inline double GetBarPrice(const CKBar& bar, int basis)
{
    const BarPrice price = ReadBarPrice(bar, basis);
    return price.sum / price.count;
}

// In twelfths each price is a whole number, so sums of them stay exact over any number of bars.
inline double GetBarTwelfths(const CKBar& bar, int basis)
{
    const BarPrice price = ReadBarPrice(bar, basis);
    return price.sum * (12 / price.count);
}

// Reckoned without a branch, which prices would lead astray at every other bar.
inline double AboveZero(double value) { return (value + std::abs(value)) / 2; }

// How far a bar reaches, with the close before it.
inline double CalcTrueRange(KBars bars, int i)
{
    const double high = High(bars[i]);
    const double low = Low(bars[i]);
    const double before = i == 0 ? low : Close(bars[i - 1]);
    return high - low + AboveZero(before - high) + AboveZero(low - before);
}

// The last result before a position that holds a value in a slot: where a line goes on after bars that were passed
// over. It is empty when there is none.
CTAResult GetLastResult(TAResults results, int slot, int before);
inline double GetLastValue(TAResults results, int slot, int before)
{
    return GetLastResult(results, slot, before).GetValue(slot);
}
