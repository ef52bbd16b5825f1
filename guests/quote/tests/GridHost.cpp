/*
 * Sets up a bare window around one quote grid, for tests that need no page. The constructor
 * creates the window, then the grid, then loads the lines into the field engine and fits the
 * columns. Market news goes through the engine to the grid, and what the grid reports is added to
 * one text that tests read.
 */
#include "quote/tests/GridHost.h"

#include "quote/QuoteColumns.h"
#include "symbols/StockMgr.h"

GridHost::GridHost(std::vector<CString> lines, const CString& fields, CSize size)
    : lines_(std::move(lines)), title_("test", "", 10, fields)
{
    constexpr ControlId<CWnd> kGrid{1};
    On(WM_RVNOTIFY, &GridHost::OnRvDataNotify);
    On(kGrid, LGN_CELLCLICK, &GridHost::OnCellClick);
    fonts.SetFontSize(16);
    Create({.rect = {0, 0, size.cx, size.cy}, .style = WS_POPUP | WS_VISIBLE, .topmost = true});
    grid.Create(*this, GetClientRect(), kGrid.value);
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    engine.LoadFieldItems(lines_, GetTitleFields(title_));
    FitColumns();
}

GridHost::~GridHost()
{
    // Undoes the constructor's registration while the window handle is still valid.
    GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    DestroyWindow();
}

void GridHost::FitColumns()
{
    std::vector<int> widths;
    for (int column = 0; column < title_.GetCount(); ++column) {
        const int field = GetTitleFieldValue(title_, column, 0);
        // The widest of caption and texts wins, plus room for the cursor mark: caption 40, texts
        // 30 and 55, mark 6 give 61.
        int width = grid.GetHeaderCaptionWidth(field);
        for (int row = 0; row < GetGridRowCount(); ++row)
            width = std::max(width, grid.MeasureCell(field, engine.GetFieldString(row, field)));
        widths.push_back(width + grid.GetCursorMarkWidth(column));
    }
    grid.SetColumns(title_, widths);
    grid.SetFixedColumnCount(1);
}

CPoint GridHost::GetTextPoint(int line, int column) const
{
    const CRect cell = grid.GetCellRect(line, column);
    return {cell.left + grid.GetCursorMarkWidth(column) + 8, cell.CenterPoint().y};
}

int GridHost::OnRvDataNotify(const RvNotify& notify)
{
    if (engine.OnDataNotify(notify)) grid.RedrawChangedCells();
    return 0;
}

void GridHost::OnCellClick(int line)
{
    told += Format("click %d;", line);
    grid.SetCursorRow(line);
}

QuoteGridRow GridHost::GetGridRow(int row) const
{
    const std::string_view line = lines_[row];
    // ":A" becomes a heading "A". Any other line keeps its own number as its item in the engine,
    // so rows and items agree.
    return line.starts_with(':') ? QuoteGridRow{.caption = line.substr(1)} : QuoteGridRow{.item = row};
}
