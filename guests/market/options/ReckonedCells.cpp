/*
 * Keeps reckoned values row by row in one flat array, and marks a cell as changed only when its
 * text differs, so a move too small for the format leaves no mark.
 */
#include "market/options/ReckonedCells.h"

#include "core/Thread.h"

void CReckonedCells::Reset(int rows, int columns)
{
    columns_ = columns;
    // Forgets values, marks and times alike; every cell starts as missing.
    cells_.assign(static_cast<std::size_t>(rows) * columns, {});
}

void CReckonedCells::Set(int row, int column, double value, const char* format, Track track)
{
    Cell& cell = cells_[row * columns_ + column];
    if (value == cell.value) return;
    CString text = value == kNoReal ? CString(kNoText) : Format(format, value);
    cell.value = value;
    if (text == cell.text) return;
    cell.text = std::move(text);
    cell.isChanged = true;
    // A value that goes missing changes the text but does not light up.
    if (track == Track::WithLight && value != kNoReal) cell.changedAt = GetTickCount();
}

void CReckonedCells::SetDrawn()
{
    for (Cell& cell : cells_)
        cell.isChanged = false;
}
