// Windows over the last bars that move along a series. A step costs the same however long the window is.
#pragma once

#include "formulas/Formula.h"

#include <algorithm>
#include <limits>

// The sum of a value over the last bars. It adds and subtracts: whole numbers stay exact, fractions leave a trace in
// the last digits.
template <class Value>
class MovingSum
{
public:
    // `value` tells the value of the bar at a position. The window before `from` is read at once.
    MovingSum(int length, int from, Value value) : length_(length), value_(value)
    {
        for (int i = std::max(0, from - length); i < from; ++i)
            sum_ += value_(i);
    }

    double Get() const { return sum_; }

    // Moves on to the next bar, which is the one at i.
    double Take(int i)
    {
        sum_ += value_(i);
        if (i >= length_) sum_ -= value_(i - length_);
        return sum_;
    }

private:
    int length_;
    Value value_;
    double sum_ = 0;
};

// How many bars with a date follow each other up to the newest one, as far as a window reaches back.
class DatedRun
{
public:
    DatedRun(KBars bars, int length, int from) : bars_(bars)
    {
        for (int i = std::max(0, from - length); i < from; ++i)
            Take(i);
    }

    // Moves on to the next bar, which is the one at i.
    int Take(int i) { return count_ = IsDated(bars_[i]) ? count_ + 1 : 0; }

private:
    KBars bars_;
    int count_ = 0;
};

struct Highest {
    static constexpr double kNothing = std::numeric_limits<double>::lowest();
    double operator()(double left, double right) const { return std::max(left, right); }
};
struct Lowest {
    static constexpr double kNothing = std::numeric_limits<double>::max();
    double operator()(double left, double right) const { return std::min(left, right); }
};
struct Total {
    static constexpr double kNothing = 0;
    double operator()(double left, double right) const { return left + right; }
};

// The highest, the lowest or the total of the last values. It never subtracts, so fractions leave no trace either.
//
// The values lie in blocks as long as the window. A window is the end of one block and the beginning of the next: the
// ends are folded when a block is full, the beginning while it grows.
template <class Fold>
class MovingFold
{
public:
    explicit MovingFold(int length) : values_(static_cast<std::size_t>(length) + 1, Fold::kNothing) {}

    double Take(double value)
    {
        if (next_ == values_.size() - 1) {
            for (std::size_t i = next_; i > 1; --i)
                values_[i - 2] = fold_(values_[i - 2], values_[i - 1]);
            next_ = 0;
            beginning_ = Fold::kNothing;
        }
        values_[next_++] = value;
        beginning_ = fold_(beginning_, value);
        return fold_(beginning_, values_[next_]);
    }

private:
    Fold fold_;
    std::vector<double> values_; // up to next_ those of the growing block, from there the folded ends of the last one
    std::size_t next_ = 0;
    double beginning_ = Fold::kNothing;
};

// The highest high and the lowest low of the last dated bars.
class MovingRange
{
public:
    // The window before `from` is read at once.
    MovingRange(KBars bars, int length, int from) : bars_(bars), highs_(length), lows_(length)
    {
        for (int i = std::max(0, from - length + 1); i < from; ++i)
            Take(i);
    }

    // Moves on to the next bar, which is the one at i.
    void Take(int i)
    {
        const CKBar& bar = bars_[i];
        highest_ = highs_.Take(IsDated(bar) ? High(bar) : Highest::kNothing);
        lowest_ = lows_.Take(IsDated(bar) ? Low(bar) : Lowest::kNothing);
    }

    double GetHighest() const { return highest_; }
    double GetLowest() const { return lowest_; }
    double GetMiddle() const { return highest_ == Highest::kNothing ? kNoReal : (highest_ + lowest_) / 2; }

private:
    KBars bars_;
    MovingFold<Highest> highs_;
    MovingFold<Lowest> lows_;
    double highest_ = Highest::kNothing;
    double lowest_ = Lowest::kNothing;
};

// One window: the highest or lowest price of a basis over the dated bars from `from` up to `to`. Without one it is the
// smallest or largest number that there is, and no value when `to` lies behind the last bar.
double HighestPrice(KBars bars, int from, int to, int basis);
double LowestPrice(KBars bars, int from, int to, int basis);
