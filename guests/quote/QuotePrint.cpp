/*
 * Spreads a quote table over sheets of paper and draws them one at a time. The constructor loads a
 * snapshot of the quotes, measures the columns over all rows and cuts them into groups that fit
 * the width; the methods called afterwards are const, so sheets can be drawn in any order and more
 * than once. Sheets run down the rows of one column group before they go on to the next. The pane
 * fetches the data it needs, builds the print while counting pages, and then draws from that same
 * object.
 */
#include "quote/QuotePrint.h"

#include "draw/FieldColors.h"
#include "draw/QuoteCell.h"
#include "printing/PrintInfo.h"
#include "quote/BackProcDlg.h"
#include "quote/QuoteColumns.h"
#include "quote/QuotePaneWnd.h"
#include "symbols/StockList.h"
#include "ui/DC.h"

namespace
{
constexpr int kSpare = 20; // around a text, in both directions
constexpr COLORREF kBlack = RGB(0, 0, 0);

// Neighbours share their line.
void DrawFrame(CDC& dc, const CRect& cell)
{
    // The extra pixel puts the right and bottom lines on the first pixels of the next cells: a
    // cell from 0 to 50 has its right line at 50, where its neighbour draws its left one.
    dc.Draw3dRect({cell.left, cell.top, cell.right + 1, cell.bottom + 1}, kBlack, kBlack);
}
} // namespace

CQuotePrint::CQuotePrint(const CStockList& list, const CKYTitle& title, const CQuoteRows& rows,
                         const IQuoteMessages& messages, const WarrantTrial& trial, bool marksChanges, CSize room)
    : rows_(rows), marksChanges_(marksChanges)
{
    colors_.LoadScheme(kPaperScheme);
    snapshot_.SetMessages(&messages);
    snapshot_.SetTrial(trial);
    snapshot_.LoadListItems(list, title, rows_.GetListIndexes());
    // A height of 1000 with rows of 50 holds 20 lines, less one for the header: 19. At least 1 is
    // kept, as the count is a divisor here and in GetSheet.
    rowsPerPage_ = std::max(1, room.cy / GetRowHeight() - 1); // below the header
    // Rounds up: 40 rows at 19 a sheet give 58 / 19 = 3. An empty table still gets one sheet, with
    // its header.
    rowPages_ = std::max(1, (rows_.GetCount() + rowsPerPage_ - 1) / rowsPerPage_);
    PlanPrintColumns(title, room.cx);
}

int CQuotePrint::GetRowHeight() const { return font_.GetHeight() + kSpare; }
bool CQuotePrint::HasMarks(int field) const { return marksChanges_ && IsChangeField(field); }

// A column is as wide as its caption or its widest cell in the whole table, not on one sheet, so
// it keeps its width on all sheets. Room for the change marks is counted when they will be drawn.
void CQuotePrint::MeasureColumns(const CKYTitle& title)
{
    for (int place = 0; place < title.GetCount(); ++place) {
        const int field = GetTitleFieldValue(title, place, 0);
        Column column{.field = field, .caption = GetColumnName(field)};
        column.width = font_.GetTextExtent(column.caption).cx + kSpare;
        for (int row = 0; row < rows_.GetCount(); ++row) {
            const CString text = snapshot_.GetFieldString(rows_[row].listIndex, field);
            column.width = std::max(column.width, MeasureQuoteCell(font_, field, text, HasMarks(field)) + kSpare);
        }
        columns_.push_back(std::move(column));
    }
}

// Fills columnPageStarts_ so that group k runs from entry k up to entry k + 1; the closing entry
// is the count of columns. Fixed columns that take more than half of the width are not repeated:
// fixedColumns_ then stays 0 and they flow like the others.
void CQuotePrint::PlanPrintColumns(const CKYTitle& title, int pageWidth)
{
    MeasureColumns(title);
    int fixedWidth = 0;
    for (int place = 0; place < GetFixedColumnCount(title); ++place)
        fixedWidth += columns_[place].width;
    if (fixedWidth <= pageWidth / 2) fixedColumns_ = GetFixedColumnCount(title);
    else fixedWidth = 0;

    columnPageStarts_ = {0};
    int used = 0;
    for (int place = 0; place < std::ssize(columns_); ++place) {
        int& width = columns_[place].width;
        // The spare pixel is for the last right line. With a width of 1000 and 300 of fixed
        // columns, others are cut to 699, so that one alone beside them ends at 999 and its line
        // still falls on the paper.
        width = std::min(width, pageWidth - 1 - (place < fixedColumns_ ? 0 : fixedWidth));
        if (used > 0 && used + width >= pageWidth) {
            columnPageStarts_.push_back(place);
            used = fixedWidth;
        }
        used += width;
    }
    columnPageStarts_.push_back(title.GetCount());
}

// With 3 row pages of 19 rows, page 5 is column group 4 / 3 = 1 and row page 4 % 3 = 1, so it
// starts at row 19. The first group contains the fixed columns anyway, hence 0 there. The page
// must lie between 1 and GetPageCount().
CQuotePrint::Sheet CQuotePrint::GetSheet(int page) const
{
    const int columnPage = (page - 1) / rowPages_;
    const int firstRow = (page - 1) % rowPages_ * rowsPerPage_;
    return {.firstRow = firstRow,
            .endRow = std::min(firstRow + rowsPerPage_, rows_.GetCount()),
            .fixedColumns = columnPage == 0 ? 0 : fixedColumns_,
            .firstColumn = columnPageStarts_[columnPage],
            .endColumn = columnPageStarts_[columnPage + 1]};
}

CString CQuotePrint::GetText(int row, int column) const
{
    return rows_[row].IsSymbol() ? snapshot_.GetFieldString(rows_[row].listIndex, columns_[column].field)
                                 : rows_[row].caption;
}

void CQuotePrint::PrintPage(CDC& dc, int page) const
{
    const Sheet sheet = GetSheet(page);
    const int height = GetRowHeight();
    const auto getLine = [&](int row, int left, int right) {
        return CRect{left, 0, right, height}.Offset({0, (row - sheet.firstRow + 1) * height});
    };
    const CDCFontSelector font(dc, font_.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);

    int left = 0;
    // With 1 fixed column and a group from 5 to 8, places 0, 5, 6 and 7 are drawn; skipped ones do
    // not move left.
    for (int place = 0; place < sheet.endColumn; ++place) {
        if (place >= sheet.fixedColumns && place < sheet.firstColumn) continue;
        const Column& column = columns_[place];
        const int right = left + column.width;
        PrintText(dc, column.caption, {left, 0, right, height}, IsTextField(column.field) ? DT_LEFT : DT_RIGHT);
        for (int row = sheet.firstRow; row < sheet.endRow; ++row)
            if (rows_[row].IsSymbol()) PrintCell(dc, rows_[row].listIndex, column.field, getLine(row, left, right));
        left = right;
    }
    // Headings span all columns, and left holds the full width only after the loop above.
    for (int row = sheet.firstRow; row < sheet.endRow; ++row)
        if (!rows_[row].IsSymbol()) PrintText(dc, rows_[row].caption, getLine(row, 0, left), DT_LEFT);
}

void CQuotePrint::PrintText(CDC& dc, const CString& text, const CRect& cell, unsigned side) const
{
    const CColorText ink(dc, kBlack);
    DrawFrame(dc, cell);
    dc.DrawText(text, cell.Inflate(-kCellTextMargin - 1, -1), side | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

void CQuotePrint::PrintCell(CDC& dc, int item, int field, const CRect& cell) const
{
    DrawFrame(dc, cell);
    // The frame is already drawn, so the grid has no gap where a value is missing.
    const QuoteFieldCell* const value = snapshot_.FindCell(item, field);
    if (!value) return;
    const CStockKey& key = snapshot_.FindItem(item)->GetKeyOf(field);
    const CRect room = cell.Inflate(-1, -kSpare / 3);
    if (field == field::DayBar) return DrawDayBar(dc, colors_, key, room);

    // kNoInt must be ruled out first, or its sign would choose a colour. A change of 5 prints in
    // the rise colour, -5 in the fall colour, 0 in black.
    const bool isColored = IsChangeField(field) && value->value != kNoInt && value->value != 0;
    const QuoteValue shown{.text = value->text,
                           .value = value->value,
                           .color =
                               isColored ? colors_.GetColor(value->value > 0 ? color::Rise : color::Fall) : kBlack};
    const CQuoteFieldEngine::Range range = snapshot_.GetRange(field);
    DrawQuoteCell(dc,
                  colors_,
                  font_,
                  key,
                  {.field = field,
                   .rect = room,
                   .shown = shown,
                   .hasMarks = HasMarks(field),
                   .lowest = double(range.lowest),
                   .highest = double(range.highest)});
}

// --- The pane's part

int CQuotePaneWnd::GetPrintPageCount(CSize room)
{
    // The pane can be destroyed while the dialog fetches, so self is tested before any member is
    // touched again.
    const WndPtr<CQuotePaneWnd> self(this);
    if (!CBackProcDlg(this).Fetch(JoinNeededIDs(*list_, GetTitleFields(title_))) || !self || !IsReady()) return 0;
    print_ = std::make_unique<CQuotePrint>(
        *list_, title_, rows_, signals_, engine_.GetTrial(), GetSettings().showUpDownSymbol, room);
    return print_->GetPageCount();
}

void CQuotePaneWnd::PrintDraw(CDC& dc, int page)
{
    if (print_) print_->PrintPage(dc, page);
}
