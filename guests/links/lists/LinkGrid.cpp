/*
 * Turns item numbers into cells and back, and finds the item that a key leads to. Everything rests
 * on the two numbers given to Set and on the row count derived from them. Move picks the kind of
 * step: steps along and across the order count in item numbers, while a page step goes through
 * cells.
 */
#include "links/lists/LinkGrid.h"

#include "ui/Input.h"

#include <algorithm>

void CLinkGrid::Set(int items, int columns)
{
    items_ = items;
    columns_ = columns;
}

CLinkGrid::Cell CLinkGrid::GetCell(int item) const
{
    // Divides by the column or row count, so it needs a filled grid. Ten items in four columns
    // make three rows; by columns, item 7 is row 1, column 2.
    if (order_ == Order::Rows) return {.row = item / columns_, .column = item % columns_};
    return {.row = item % GetRowCount(), .column = item / GetRowCount()};
}

std::optional<int> CLinkGrid::GetItem(Cell cell) const
{
    if (cell.row < 0 || cell.row >= GetRowCount() || cell.column < 0 || cell.column >= columns_) return {};
    const int item = order_ == Order::Rows ? cell.row * columns_ + cell.column : cell.column * GetRowCount() + cell.row;
    return item < items_ ? std::optional(item) : std::nullopt;
}

std::optional<int> CLinkGrid::Move(std::optional<int> from, int key, int rowsInView) const
{
    if (GetRowCount() == 0) return {};
    const bool byRows = order_ == Order::Rows;
    if (key == VK_SPACE || key == (byRows ? VK_RIGHT : VK_DOWN)) return Step(from, 1);
    if (!from) return {};
    if (key == (byRows ? VK_LEFT : VK_UP)) return Step(from, -1);
    if (key == (byRows ? VK_UP : VK_LEFT)) return MoveInLine(*from, -1);
    if (key == (byRows ? VK_DOWN : VK_RIGHT)) return MoveInLine(*from, 1);
    if (key == VK_PRIOR) return MovePage(*from, -rowsInView);
    if (key == VK_NEXT) return MovePage(*from, rowsInView);
    return {};
}

// In the order of the items, and from the last to the first.
std::optional<int> CLinkGrid::Step(std::optional<int> from, int by) const
{
    // Adding items_ keeps the sum from going negative: of ten items, 0 steps back to (0 - 1 + 10)
    // % 10 = 9.
    return from ? (*from + by + items_) % items_ : 0;
}

// Across that order, and around in the same row or column.
int CLinkGrid::MoveInLine(int from, int by) const
{
    const int stride = order_ == Order::Rows ? columns_ : GetRowCount();
    const int to = from + by * stride;
    if (to >= 0 && to < items_) return to;
    const int first = from % stride;
    // Backwards it takes the last item of the line: from 1 with stride 4 and ten items, 1 + 8 / 4
    // * 4 = 9.
    return by > 0 ? first : first + (items_ - 1 - first) / stride * stride;
}

int CLinkGrid::MovePage(int from, int rows) const
{
    Cell cell = GetCell(from);
    cell.row = std::clamp(cell.row + rows, 0, GetRowCount() - 1);
    // Ends at row 0 at the latest, because the column of an existing item always has one there.
    while (!GetItem(cell)) // the end of its column or of the last row may be missing
        --cell.row;
    return *GetItem(cell);
}
