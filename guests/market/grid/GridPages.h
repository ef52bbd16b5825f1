// Which symbols of a list a grid shows. It scrolls by symbols, down or, when it has one row, to the right; the last
// page is always full.
#pragma once

#include "ui/ScrollBar.h"

struct GridPages {
    int count = 0; // of the list
    int columns = 1;
    int rows = 1;
    int start = 0; // the symbol in the first cell

    int GetCellCount() const { return columns * rows; }
    int GetShownCount() const { return std::clamp(count - start, 0, GetCellCount()); }
    bool IsPaged() const { return count > GetCellCount(); }
    bool IsLevel() const { return rows == 1; }
    int GetLastStart() const { return std::max(count - GetCellCount(), 0); }

    int GetStartFor(int index) const; // of the page that has this symbol; the present one when it has it
    int GetStartAfter(ScrollCode step, int dragged) const;
    int GetStartAfterTurn() const; // when the pages turn by themselves
    std::optional<ScrollCode> GetStep(const Key& key) const;
};
