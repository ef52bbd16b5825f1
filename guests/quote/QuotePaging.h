// Which rows of a table are in view, and where its cursor is. A screen is what all grids show together.
#pragma once

#include "quote/GridArrangement.h"
#include "quote/QuoteRows.h"

class CQuotePaging
{
public:
    explicit CQuotePaging(const CQuoteRows& rows) : rows_(rows) {}

    void SetScreen(const CGridArrangement& grids, int rowsPerGrid);
    int GetVisibleRowTotal() const { return rowsPerGrid_ * grids_.GetGridCount(); }
    bool RowsOverflow() const { return rows_.GetCount() > GetVisibleRowTotal(); }

    // --- The view. It never begins so far down that it ends with empty lines.
    int GetFirstRow() const;
    int GetFirstRow(int grid) const { return GetFirstRow() + grid * rowsPerGrid_; }
    int GetGridOfRow(int row) const; // -1: it is not in view
    void ScrollTo(int firstRow);
    void ScrollBy(int rows) { ScrollTo(GetFirstRow() + rows); }
    void TurnPage(); // after the last screen comes the first one
    void ScrollToCursor();

    // The rows whose quotes are kept at hand: a screen above those in view, and one below.
    struct Range {
        int first = 0;
        int count = 0;
    };
    Range GetRowsAroundView() const;

    // --- The cursor. It stands on a symbol, the nearest one to where it is put; -1 when there is none.
    int GetCursor() const { return rows_.FindNearestSymbolRow(cursor_, RowStep::Down); }
    void SetCursor(int row, RowStep step = RowStep::Down);
    bool HasSymbolBeyondCursor(RowStep step) const;
    // The view follows.
    void StepCursor(RowStep step);
    void PageCursor(RowStep step);
    void MoveToNeighbourGrid(CGridArrangement::Side side);
    void RevealCursor(); // by as few rows as it takes

private:
    const CQuoteRows& rows_;
    CGridArrangement grids_;
    int rowsPerGrid_ = 0;
    int wantedFirstRow_ = 0; // holds again when the window or the list is back at its size
    int cursor_ = 0;
};
