/*
 * Works out the rows in view and moves the cursor among them. The wished first row is kept as it
 * was asked for and limited only when read, so changes in the rows or the screen need no call
 * here. Moves set the cursor first and then bring the view after it. Until SetScreen has given a
 * size, a screen has no rows and the view does not follow.
 */
#include "quote/QuotePaging.h"

void CQuotePaging::SetScreen(const CGridArrangement& grids, int rowsPerGrid)
{
    grids_ = grids;
    rowsPerGrid_ = std::max(rowsPerGrid, 0);
}

// --- The view

int CQuotePaging::GetFirstRow() const
{
    // With 50 rows and a screen of 20, a wish for 45 gives 30. With 10 rows the difference is
    // negative and the result is 0.
    return std::max(std::min(wantedFirstRow_, rows_.GetCount() - GetVisibleRowTotal()), 0);
}

int CQuotePaging::GetGridOfRow(int row) const
{
    const int line = row - GetFirstRow();
    // The division is reached only if the screen has rows, so rowsPerGrid_ is not 0 there.
    return line >= 0 && line < GetVisibleRowTotal() ? line / rowsPerGrid_ : -1;
}

void CQuotePaging::ScrollTo(int firstRow) { wantedFirstRow_ = std::max(firstRow, 0); }

void CQuotePaging::TurnPage()
{
    const int next = GetFirstRow() + GetVisibleRowTotal();
    // With 50 rows and a screen of 20, the view starts at 0, 20, 30 and then 0 again.
    ScrollTo(next < rows_.GetCount() ? next : 0);
}

// Screens are counted from the first row.
void CQuotePaging::ScrollToCursor()
{
    const int cursor = GetCursor(), screen = GetVisibleRowTotal();
    // Whole screens: cursor 45 with a screen of 20 scrolls to 40.
    if (cursor >= 0 && screen > 0) ScrollTo(cursor / screen * screen);
}

CQuotePaging::Range CQuotePaging::GetRowsAroundView() const
{
    constexpr int kScreens = 3;
    const int first = std::max(GetFirstRow() - GetVisibleRowTotal(), 0);
    return {.first = first, .count = std::min(kScreens * GetVisibleRowTotal(), rows_.GetCount() - first)};
}

// --- The cursor

void CQuotePaging::SetCursor(int row, RowStep step) { cursor_ = std::max(rows_.FindNearestSymbolRow(row, step), 0); }

bool CQuotePaging::HasSymbolBeyondCursor(RowStep step) const
{
    return GetCursor() >= 0 && rows_.FindSymbolRow(GetCursor() + static_cast<int>(step), step) >= 0;
}

void CQuotePaging::StepCursor(RowStep step)
{
    // Asked before the cursor moves: a visible one pulls the view along by single rows, one out of
    // sight brings its whole screen.
    const bool wasInView = GetGridOfRow(GetCursor()) >= 0;
    SetCursor(GetCursor() + static_cast<int>(step), step);
    if (wasInView) RevealCursor();
    else ScrollToCursor();
}

// The cursor keeps its place in the view, so that no row is passed over and the way back shows the same ones.
void CQuotePaging::PageCursor(RowStep step)
{
    const int first = GetFirstRow(), screen = GetVisibleRowTotal();
    if (step == RowStep::Down && first + screen >= rows_.GetCount()) return;
    SetCursor(GetCursor() + static_cast<int>(step) * screen, step);
    ScrollTo(first + static_cast<int>(step) * screen);
    RevealCursor();
}

void CQuotePaging::MoveToNeighbourGrid(CGridArrangement::Side side)
{
    const int from = GetGridOfRow(GetCursor());
    if (from < 0) return;
    const int line = GetCursor() - GetFirstRow(from);
    for (int grid = grids_.GetNeighbourGrid(from, side); grid >= 0; grid = grids_.GetNeighbourGrid(grid, side)) {
        // The last grids may be partly filled; one without this line is passed over in the same
        // direction.
        if (GetFirstRow(grid) + line >= rows_.GetCount()) continue;
        SetCursor(GetFirstRow(grid) + line);
        return RevealCursor();
    }
}

// The first symbol comes with the headings above it, which the cursor itself can never reach.
void CQuotePaging::RevealCursor()
{
    const int cursor = GetCursor(), screen = GetVisibleRowTotal();
    if (cursor < 0 || screen == 0) return;
    // With a screen of 20 and the view at 0, cursor 25 moves the view to 6.
    if (!HasSymbolBeyondCursor(RowStep::Up) && cursor < screen) ScrollTo(0);
    else ScrollTo(std::clamp(GetFirstRow(), cursor - screen + 1, cursor));
}
