// How the grids of one table stand beside and below each other. Each goes on where the one before it ends.
#pragma once

#include "core/Geometry.h"

class CGridArrangement
{
public:
    static constexpr int kMost = 5; // of rows, and of columns
    static constexpr int kGap = 2;  // at the right of each grid and below it

    enum class Side { Left, Right };

    CGridArrangement() = default;
    CGridArrangement(int rows, int columns); // any numbers: the nearest possible ones hold

    int GetGridCount() const { return rows_ * columns_; }
    CRect GetGridRect(int grid, const CRect& area) const;
    // As one reads: past the end of a row comes the beginning of the next one. -1 at both ends.
    int GetNeighbourGrid(int grid, Side side) const;

    friend bool operator==(const CGridArrangement&, const CGridArrangement&) = default;

private:
    int GetRow(int grid) const { return grid % rows_; }
    int GetColumn(int grid) const { return grid / rows_; }

    int rows_ = 1;
    int columns_ = 1;
};
