/*
 * Shows a stretch of the shared ring as one table, where row r stands for the ring's place
 * firstPlace_ + r. It sets up the columns and paints the grounds of the rows; the base class
 * writes the cells.
 */
#include "alerts/trades/TradeListColumnWnd.h"

#include "alerts/pane/DUDPaneWnd.h"
#include "alerts/pane/NowColumns.h"
#include "draw/ColorSet.h"
#include "ui/DC.h"

CTradeListColumnWnd::CTradeListColumnWnd(DUDPaneWnd& pane, const CTradeRowRing& ring) : CTradeGridWnd(pane), ring_(ring)
{
    SetColumnResizable(false);
}

void CTradeListColumnWnd::SetColumns(const std::vector<int>& fields, bool hasMarks)
{
    // Starts again with widths that fit the titles only; the owner widens them for the rows
    // afterwards.
    ClearColumns();
    SetFields(fields);
    hasMarks_ = hasMarks;
    const CFontRef& font = pane_.GetFontRef(FontKind::Text);
    SetFont(font.GetFont());
    for (const int field : fields) {
        const CString title = GetFieldTitle(field);
        AddColumn({.title = title,
                   .width = MeasureHeaderCell(font.GetTextExtent(title).cx),
                   .isText = IsNowTextField(field),
                   .isNumber = !IsNowTextField(field)});
    }
}

NowCell CTradeListColumnWnd::GetCell(const CTradeRow& row, int column) const
{
    NowCell cell = CTradeGridWnd::GetCell(row, column);
    // Even takes away the mark of a change but leaves its text and colour.
    if (!hasMarks_) cell.mark = Direction::Even;
    return cell;
}

// The newest trade stands on a ground of its own.
void CTradeListColumnWnd::DrawBackground(CDC& dc, const CRect& clip)
{
    CListGridWnd::DrawBackground(dc, clip);
    for (int row = 0; row < GetVisibleRowCount(); ++row) {
        const bool isNewest = firstPlace_ + row == ring_.GetNewest();
        // Rows 0, 2, 4 keep the ground that the base class has just painted, unless one is the
        // newest.
        if (!isNewest && row % 2 == 0) continue;
        const color::Slot ground = isNewest ? color::NewValueGround : color::EvenRow;
        dc.FillSolidRect(Intersect(clip, GetRowRect(row)), GetColors().GetColor(ground));
    }
}
