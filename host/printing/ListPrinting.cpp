#include "printing/ListPrinting.h"

#include "printing/PrintDialog.h"
#include "ui/Lists.h"

namespace
{
constexpr int kScale = 6;
constexpr int kRowHeight = 22;
constexpr int kTextMargin = 3;

void DrawRow(CDC& dc, int line, int width, std::span<const ListColumn> columns, const auto& getText)
{
    int shares = 0;
    for (const ListColumn& column : columns)
        shares += column.share;
    CRect cell{0, line * kRowHeight, 1, (line + 1) * kRowHeight + 1};
    for (int column = 0; column < std::ssize(columns); ++column) {
        cell.left = cell.right - 1;
        cell.right += (width - 1) * columns[column].share / shares;
        dc.Draw3dRect(cell, {}, {});
        dc.DrawText(getText(column),
                    cell.Inflate(-kTextMargin, -1),
                    DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
}
} // namespace

void PrintList(CWnd& dialog, const CListCtrl& list, std::span<const ListColumn> columns)
{
    if (!CKYPrintDialog(&dialog, {}).AskToPrint()) return;
    CPrintInfo info{.sheet = GetPrinterSettings().GetSheetSize()};
    const int width = info.GetRoom().Width() / kScale;
    const int rowsPerPage = std::max(1, info.GetRoom().Height() / kScale / kRowHeight - 1);
    info.pageCount = std::max(1, (list.GetItemCount() + rowsPerPage - 1) / rowsPerPage);
    PrintAndTell(dialog, dialog.GetWindowText(), info.pageCount, [&](CDC& dc, int page) {
        if (!list.GetSafeHwnd()) return false;
        info.page = page;
        DrawHeaderAndFooter(dc, info, dialog.GetWindowText());
        ScaleToSheet(dc, info, kScale);
        dc.SetBkMode(TRANSPARENT);
        DrawRow(dc, 0, width, columns, [&](int column) { return CString(columns[column].title); });
        const int first = (page - 1) * rowsPerPage;
        for (int row = first; row < std::min(first + rowsPerPage, list.GetItemCount()); ++row)
            DrawRow(dc, row - first + 1, width, columns, [&](int column) { return list.GetItemText(row, column); });
        return true;
    });
}
