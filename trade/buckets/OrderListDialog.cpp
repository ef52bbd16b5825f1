/*
 * Asks for the path of an order list file and writes such files, with a message to the user when
 * writing fails.
 */
#include "trade/buckets/OrderListDialog.h"
#include "core/File.h"
#include "resources/texts/OrderLists.h"
#include "ui/MessageBox.h"

CString ChooseOrderListFile(CWnd& owner, CFileDialog::Purpose purpose, const CString& folder, bool withTables)
{
    // Made first, so that the dialog has a folder to open in.
    CreateDirectory(folder);
    CFileDialog dialog({.purpose = purpose,
                        .filter = withTables ? text::ListFileKindsWithTable : text::ListFileKinds,
                        .folder = FindPath(folder)},
                       &owner);
    // An empty path means that he cancelled.
    return dialog.DoModal() == DialogResult::Ok ? dialog.GetPathName() : CString();
}

bool WriteOrderListFile(CWnd* owner, const CString& path, const CString& contents)
{
    if (ReplaceFile(path, contents)) return true;
    ShowMessage(owner, Format(text::ListFileNotWritten, path), MB_ICONSTOP);
    return false;
}
