// Places items in columns of equal width, and knows where the keys lead. Without a window.
#pragma once

#include <optional>

class CLinkGrid
{
public:
    enum class Order { Rows, Columns }; // the next item stands to the right, or below
    explicit CLinkGrid(Order order) : order_(order) {}

    void Set(int items, int columns);
    int GetColumnCount() const { return columns_; }
    int GetRowCount() const { return columns_ > 0 ? (items_ + columns_ - 1) / columns_ : 0; }

    struct Cell {
        int row = 0;
        int column = 0;
        friend bool operator==(const Cell&, const Cell&) = default;
    };
    Cell GetCell(int item) const;
    std::optional<int> GetItem(Cell cell) const;

    // Where a key leads from an item, or from none. The page keys move by the rows in view; none: the key does nothing.
    std::optional<int> Move(std::optional<int> from, int key, int rowsInView) const;

private:
    std::optional<int> Step(std::optional<int> from, int by) const;
    int MoveInLine(int from, int by) const;
    int MovePage(int from, int rows) const;

    Order order_;
    int items_ = 0;
    int columns_ = 0;
};
