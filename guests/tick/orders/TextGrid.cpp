/*
 * Draws rows of labelled cells in two passes: the first finds the widest text of each column over
 * all rows, the second draws with those widths and one common gap. Rows may differ in their number
 * of cells.
 */
#include "tick/orders/TextGrid.h"

#include "tick/views/Cells.h"
#include "tick/views/TickChildWnd.h"
#include "ui/DC.h"

#include <algorithm>

void DrawTextGrid(CDC& dc, const CTickChildWnd& view, const CRect& area, const std::vector<GridRow>& rows)
{
    constexpr int kGap = 6;
    // An indent is counted in full-width characters, so one such character is measured as its
    // unit.
    const int letter = view.GetTextWidth(FontKind::Text, "國");
    const auto getFont = [](GridRow::Kind kind) {
        return kind == GridRow::Kind::Titles ? FontKind::Text : FontKind::Digits;
    };
    std::vector<int> widths(1);
    for (const GridRow& row : rows) {
        // Column 0 holds the labels, so cell n of a row belongs to width n + 1.
        widths.resize(std::max(widths.size(), row.cells.size() + 1));
        widths[0] = std::max(widths[0], row.indent * letter + view.GetTextWidth(FontKind::Text, row.label.text));
        for (std::size_t column = 0; column < row.cells.size(); ++column)
            widths[column + 1] =
                std::max(widths[column + 1], view.GetTextWidth(getFont(row.kind), row.cells[column].text));
    }
    const int gap = FitColumns(area.Width(), widths, kGap), height = view.GetRowHeight();
    CRect line{area.left, area.top, area.right, area.top + height};
    for (const GridRow& row : rows) {
        // A row that would be cut at the bottom is not drawn, nor are those after it.
        if (line.bottom > area.bottom) return;
        int left = line.left + widths[0] + gap;
        DrawCellText(dc,
                     view.GetModeFont(FontKind::Text),
                     row.label.text,
                     {line.left + row.indent * letter, line.top, std::min(left, line.right), line.bottom},
                     row.label.ink);
        for (std::size_t column = 0; column < row.cells.size(); ++column) {
            const int right = left + widths[column + 1];
            DrawCellText(dc,
                         view.GetModeFont(getFont(row.kind)),
                         row.cells[column].text,
                         {left, line.top, std::min(right, line.right), line.bottom},
                         row.cells[column].ink,
                         DT_RIGHT);
            left = right + gap;
        }
        line = line.Offset({0, height});
    }
}
