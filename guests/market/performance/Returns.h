// The returns of several symbols since the beginning of a range, side by side on one axis of days, weeks or months. It
// has no window, and knows nothing of where bars come from.
#pragma once

#include "chart/DateRangeBar.h"
#include "chart/ValueScale.h"
#include "formulas/Formula.h"

#include <optional>

class CReturns
{
public:
    struct Line {
        std::vector<double> values; // percent, one for each place of the axis; kNoReal before the symbol's first bar
        int firstBar = -1;          // -1: none is in the range
        int end = 0;                // behind its last bar in the range
        double basis = kNoReal;     // the first close, on which all are measured

        double Measure(int price) const; // of any day, the range's or not
    };

    // The bars of each symbol in the same period, the oldest first. Empty ones have a line without values.
    CReturns() = default; // without a line
    CReturns(std::span<const KBars> symbols, int frequency, const DateRange& range);

    int GetCount() const { return static_cast<int>(dates_.size()); }
    const std::vector<int>& GetDates() const { return dates_; } // the last trading day of each place
    const std::vector<Line>& GetLines() const { return lines_; }
    // The symbol's bar at a place, or the last one before it. None: it has not begun.
    std::optional<int> FindBar(int line, int place) const;
    bool HasBar(int line, int place) const;      // exactly there
    double GetReturn(int line, int place) const; // up to that bar, in percent; kNoReal without one

    // Around all lines and 0, in whole percents.
    ValueScale MakeScale(int top, int bottom) const;

private:
    struct PeriodDay;
    void FillLine(std::size_t place, KBars bars, int frequency, std::span<const PeriodDay> days);

    std::vector<int> dates_;
    std::vector<Line> lines_;
    std::vector<std::vector<int>> bars_; // by line and place
    std::vector<std::vector<char>> isTraded_;
};
