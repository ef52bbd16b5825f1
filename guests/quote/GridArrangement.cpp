/*
 * Numbers grids down the columns, but finds neighbours along the rows.
 */
#include "quote/GridArrangement.h"

CGridArrangement::CGridArrangement(int rows, int columns)
    : rows_(std::clamp(rows, 1, kMost)), columns_(std::clamp(columns, 1, kMost))
{
}

CRect CGridArrangement::GetGridRect(int grid, const CRect& area) const
{
    // Pixels that the division leaves over stay empty at the right and the bottom.
    const int width = std::max(area.Width(), 0) / columns_;
    const int height = std::max(area.Height(), 0) / rows_;
    const int left = area.left + GetColumn(grid) * width;
    const int top = area.top + GetRow(grid) * height;
    return {left, top, left + std::max(width - kGap, 0), top + std::max(height - kGap, 0)};
}

int CGridArrangement::GetNeighbourGrid(int grid, Side side) const
{
    // With 2 rows and 3 columns, grid 1 is read as 3; to its right is 4, which is grid 1 + 1 * 2 =
    // 3.
    const int read = GetRow(grid) * columns_ + GetColumn(grid) + (side == Side::Right ? 1 : -1);
    if (read < 0 || read >= GetGridCount()) return -1;
    return read / columns_ + read % columns_ * rows_;
}
