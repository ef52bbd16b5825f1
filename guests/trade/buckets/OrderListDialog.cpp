/*
 * Lets the user choose a file for an order list and writes its contents, telling a spreadsheet
 * table from the other kind by the file's extension alone.
 */
#include "trade/buckets/OrderListDialog.h"
#include "core/File.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Services.h"
#include "ui/MessageBox.h"

bool IsOrderTable(const CString& path) { return MakeUpper(path).ends_with(".CSV"); }

// Who works with a spreadsheet finds its kind first the next time.
CString ChooseOrderListFile(CWnd& owner, CFileDialog::Purpose purpose, const CString& folder, bool withTables)
{
    // Shared by all lists until the program ends. It changes only after OK in a dialog that offers
    // tables, so cancelling keeps the former kind in front.
    static bool wasTable = false;
    const CString list = text::ListFileKind, table = text::ListFileTableKind;
    CreateDirectory(folder);
    CFileDialog dialog({.purpose = purpose,
                        .filter = !withTables ? list
                                  : wasTable  ? table + list
                                              : list + table,
                        .folder = FindPath(folder)},
                       &owner);
    if (dialog.DoModal() != DialogResult::Ok) return {};
    if (withTables) wasTable = IsOrderTable(dialog.GetPathName());
    return dialog.GetPathName();
}

bool WriteOrderListFile(CWnd* owner, const CString& path, const CString& contents)
{
    // The path is named in the message, and false tells the caller that nothing was saved.
    if (ReplaceFile(path, contents)) return true;
    ShowMessage(owner, Format(text::NotSaved, path), MB_ICONSTOP);
    return false;
}
