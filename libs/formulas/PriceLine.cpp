/*
 * Computes two charts of the close: a box for each close whose colour changes on a breakout, and
 * lines that are added only when the close goes beyond earlier ones. The tower line rebuilds its
 * window of boxes from the results before `from`. The new price line keeps its state in
 * PriceLines, which DrawLines feeds bar by bar and which writes enough into each result for a
 * later range to rebuild it. Both depend on bars being handled in ascending order.
 */
#include "formulas/PriceLine.h"

#include "formulas/Window.h"

namespace
{
enum Color { Rising = 1, Falling = 2, Undecided = 3 };

bool HasClose(const CKBar& bar) { return IsDated(bar) && bar.GetClose() != kNoInt; }

// The lines of a new price line chart, as far as the next close has to know them.
class PriceLines
{
public:
    // At least one line must be added before the first Take, because direction and limits come
    // from the newest line.
    explicit PriceLines(int lookBack) : lookBack_(lookBack), highs_(lookBack), lows_(lookBack) {}

    void Add(double start, double end, int position)
    {
        start_ = start;
        end_ = end;
        position_ = position;
        ++count_;
        highest_ = highs_.Take(std::max(start, end));
        lowest_ = lows_.Take(std::min(start, end));
    }

    // Answers whether the close draws a line.
    bool Take(double close, int position)
    {
        const bool isRising = end_ > start_;
        const bool isFurther = isRising ? close > end_ : close < end_;
        // A fall has to wait until there are enough lines to leave behind, a rise has not.
        const bool isReversal = isRising ? count_ >= lookBack_ && close < lowest_ : close > highest_;
        if (isFurther || isReversal) Add(isFurther ? end_ : start_, close, position);
        return isFurther || isReversal;
    }

    void Write(CTAResult result, bool isNew) const
    {
        // Without a new line, top and bottom both lie at the newest end. The slots behind the
        // colour still describe that newest line, so any later bar can lead back to it.
        if (!isNew) result.SetValues(end_, end_, Undecided, start_, end_, -1, position_);
        else if (end_ > start_) result.SetValues(end_, start_, Rising, start_, end_, 1, position_);
        else result.SetValues(start_, end_, Falling, start_, end_, 1, position_);
    }

private:
    int lookBack_;
    MovingFold<Highest> highs_;
    MovingFold<Lowest> lows_;
    double start_ = 0;
    double end_ = 0;
    int position_ = 0;
    int count_ = 0;
    double highest_ = 0;
    double lowest_ = 0;
};

// The chart ends at a bar without a date, and has no lines behind one without a close.
void DrawLines(KBars bars, TAResults results, PriceLines& lines, int from, int to)
{
    int i = from;
    // Take runs before the body of Write, so a line that this close draws is already the newest
    // one when the result is written.
    for (; i < to && HasClose(bars[i]); ++i)
        lines.Write(results[i], lines.Take(bars[i].GetClose(), i));

    if (i < to && IsDated(bars[i])) results[i++].SetValues(kNoReal, kNoReal, kNoReal, kNoReal, kNoReal, kNoReal);
    // A later close does not revive the chart. The missing start in slot 3 also makes a range that
    // begins behind such a bar compute everything anew.
    for (; i < to && IsDated(bars[i]); ++i)
        results[i].SetValues(kNoReal, kNoReal, Undecided, kNoReal, kNoReal, -1);
}
} // namespace

bool CalcTowerLineRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int lookBack = params[0];
    if (lookBack < 1) return false;

    MovingFold<Highest> highs(lookBack);
    MovingFold<Lowest> lows(lookBack);
    double highest = Highest::kNothing;
    double lowest = Lowest::kNothing;
    const auto take = [&](int i) {
        const double start = results[i].GetValue(0);
        const double end = results[i].GetValue(1);
        // A bar without a close still uses up a place in the window, but with a value that cannot
        // win.
        highest = highs.Take(HasClose(bars[i]) ? std::max(start, end) : Highest::kNothing);
        lowest = lows.Take(HasClose(bars[i]) ? std::min(start, end) : Lowest::kNothing);
    };
    for (int i = std::max(0, from - lookBack); i < from; ++i)
        take(i);

    const CTAResult last = GetLastResult(results, 1, from);
    double before = last.GetValue(1);
    double color = last.GetValue(2);
    for (int i = from; i < to; ++i) {
        if (HasClose(bars[i])) {
            const double close = bars[i].GetClose();
            // The first bars get flat boxes, from the close to itself. With a look-back of 3 and
            // closes of 10, 12, 11, the next close of 13 exceeds 12 and rises; a close of 11.5
            // would leave the colour undecided.
            if (i < lookBack || before == kNoReal) {
                before = close;
                color = Undecided;
            } else if (close > highest) color = Rising;
            else if (close < lowest) color = Falling;
            results[i].SetValues(before, close, color);
            before = close;
        }
        // Comes after the comparison, so that a close is measured against earlier boxes and not
        // against its own.
        take(i);
    }
    return true;
}

bool CalcNewPriceLine(KBars bars, TAResults results, TAParams params)
{
    if (bars.empty() || params[0] < 1 || !IsDated(bars[0])) return false;

    // Until the close changes for the first time there is no line.
    const int count = static_cast<int>(bars.size());
    double first = kNoReal;
    int i = 0;
    for (; i < count && IsDated(bars[i]); ++i) {
        const double close = bars[i].GetClose();
        if (first == kNoReal) first = close;
        if (close != first && close != kNoReal) break;
        if (first == kNoReal) results[i].SetValues(kNoReal, kNoReal, kNoReal, kNoReal, kNoReal, kNoReal);
        else results[i].SetValues(first, first, Undecided, kNoReal, kNoReal, -1);
    }
    if (i == count || !IsDated(bars[i])) return true;

    PriceLines lines(params[0]);
    // Closes of 10, 10, 12 make the first line run from 10 to 12 at position 2.
    lines.Add(first, bars[i].GetClose(), i);
    lines.Write(results[i], true);
    DrawLines(bars, results, lines, i + 1, count);
    return true;
}

bool CalcNewPriceLineRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    if (from < 1 || results[from - 1].GetValue(3) == kNoReal) return CalcNewPriceLine(bars, results, params);
    if (params[0] < 1) return false;

    // Each result knows where the newest line was, so the last ones are found without a search.
    std::vector<int> positions;
    double position = results[from - 1].GetValue(6);
    while (position >= 0 && std::ssize(positions) < params[0]) {
        positions.push_back(static_cast<int>(position));
        // The result just before a line still names the line before it, so each step jumps from
        // one line to the next older one.
        position = position > 0 ? results[positions.back() - 1].GetValue(6) : kNoReal;
    }

    PriceLines lines(params[0]);
    // The oldest goes first, to restore the order of the windows. The count then ends at the
    // look-back at most, which is enough, as it is only tested for having reached it.
    for (auto at = positions.rbegin(); at != positions.rend(); ++at)
        lines.Add(results[*at].GetValue(3), results[*at].GetValue(4), *at);
    DrawLines(bars, results, lines, from, to);
    return true;
}
