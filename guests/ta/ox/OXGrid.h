// Where the boxes of an O/X chart lie: columns side by side, and a row for each level of the price. Rows scroll; those
// above and below the window go on, so that a line keeps its slope.
#pragma once

#include "core/Geometry.h"

#include <algorithm>

struct COXGrid {
    CRect chart; // whole cells
    int cell = 8;
    int boxSize = 1;
    int top = 0; // the highest level and the lowest one to which it scrolls
    int bottom = 0;
    int firstRow = 0; // in view, counted from the highest level

    int GetRows() const { return chart.Height() / cell; }
    int GetColumns() const { return chart.Width() / cell; }
    bool IsTooSmall() const { return GetRows() < 3 || GetColumns() < 3; }
    int CountLevels() const { return (top - bottom) / boxSize + 1; }

    int GetLevel(int row) const { return top - boxSize * (firstRow + row); }
    int GetLowest() const { return GetLevel(GetRows() - 1); }
    bool Shows(int level) const { return level <= GetLevel(0) && level >= GetLowest(); }

    int ColumnToX(int column) const { return chart.left + column * cell; }
    int XToColumn(int x) const { return (x - chart.left) / cell; }
    int LevelToY(double level) const { return chart.top + static_cast<int>((GetLevel(0) - level) / boxSize * cell); }
    int YToLevel(int y) const { return GetLevel(std::clamp((y - chart.top) / cell, 0, std::max(GetRows() - 1, 0))); }

    // The rows in view keep their levels.
    void Widen(int highest, int lowest)
    {
        const int rows = std::max((highest - top) / boxSize, 0);
        top += rows * boxSize;
        bottom = std::min(bottom, lowest);
        firstRow += rows;
    }
    bool ScrollRows(int rows) // down when positive. False: it stays
    {
        const int spare = GetRows() - CountLevels(); // fewer levels stand in the middle
        const int first = spare > 0 ? -(spare / 2) : std::clamp(firstRow + rows, 0, -spare);
        return std::exchange(firstRow, first) != first;
    }
    void ShowLevel(int level) // by as little as needed
    {
        if (level > GetLevel(0)) ScrollRows((GetLevel(0) - level) / boxSize);
        if (level < GetLowest()) ScrollRows((GetLowest() - level) / boxSize);
    }
};
