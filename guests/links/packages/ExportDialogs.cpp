/*
 * Lets the customer choose pages or watch lists, and then the file they are to be exported to.
 * Each dialog ties its OK button to the selection and asks for the file only within OnOK, so
 * cancelling that question leaves the dialog open. The results stay in members, which the caller
 * reads once the dialog has ended with OK.
 */
#include "links/packages/ExportDialogs.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "kyCommon/FileDialog.h"
#include "links/PageFolders.h"
#include "resources/dialogs/Pages.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Pages.h"
#include "symbols/StockMgr.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"

namespace
{
using Lists = dialog::ExportSymbolLists;

CKYFolderListCtrl::Scope GetScope()
{
    return {.root = GetUserPageFolder(), .extension = text::PageExtension, .isReadOnly = true};
}

// Where he wants it; empty: nowhere.
CString AskForFile(CWnd* owner, TextId title, const CString& filter)
{
    CFileDialog dialog({.purpose = CFileDialog::Purpose::Save, .title = title, .filter = filter}, owner);
    return dialog.DoModal() == DialogResult::Ok ? dialog.GetPathName() : CString();
}
} // namespace

CExportPageDlg::CExportPageDlg(CWnd* owner) : CFolderDlg(dialog::ExportPages::Id, owner, GetScope()) {}

void CExportPageDlg::OnOpen()
{
    GetList().SetMultiStyle();
    CFolderDlg::OnOpen();
}

void CExportPageDlg::OnListChanged()
{
    // The base class goes first, so that the state given to the OK button here is the one that
    // stays.
    CFolderDlg::OnListChanged();
    GetOkButton().EnableWindow(!GetList().GetSelItems().empty());
}

void CExportPageDlg::OnOK()
{
    // OnOK can run more than once, as an empty selection or a cancelled file dialog leaves this
    // dialog open. Without clearing, a second try would add the same files again.
    files_.clear();
    for (const CString& path : GetList().GetSelectedPaths()) {
        const std::vector<CString> pages =
            FolderExists(path) ? GetPaths(ListPageFiles(path, text::PageExtension)) : std::vector<CString>{path};
        files_.insert(files_.end(), pages.begin(), pages.end());
    }
    // Reached when the chosen folders hold no page files. One empty folder beside one with three
    // pages gives three files and no message.
    if (files_.empty()) return static_cast<void>(ShowMessage(this, text::NoPagesInFolder, MB_ICONEXCLAMATION));
    const CString path = AskForFile(this, text::ExportPages, CString(text::PageFiles) + "|*.kyo|");
    if (!path.empty()) Finish(path);
}

CExportSymbolListDlg::CExportSymbolListDlg(CWnd* owner) : CPageDlg(Lists::Id, owner), list_(this, Lists::Lists)
{
    On(Lists::SelectAll, [this] { CheckAll(true); });
    On(Lists::SelectNone, [this] { CheckAll(false); });
    On(Lists::Lists, LVN_CHECKCHANGED, &CExportSymbolListDlg::OnChecked);
}

CExportSymbolListDlg::~CExportSymbolListDlg() = default;

void CExportSymbolListDlg::OnOpen()
{
    constexpr int kTickAll = 6, kTickNone = 7, kScrollBarRoom = 20;
    const CImageList pictures(bitmap::ListButtons);
    GetDlgItem(Lists::SelectAll)->SetBitmap(pictures.GetImage(kTickAll));
    GetDlgItem(Lists::SelectNone)->SetBitmap(pictures.GetImage(kTickNone));

    // Narrower than the list, so that a vertical scroll bar does not cover the column or bring a
    // horizontal one.
    list_.InsertColumn(0, {}, list_.GetClientRect().Width() - kScrollBarRoom);
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    KYSymbolListInfo info;
    for (int index = 0; lists.GetKYSymbolListInfo(index, info, kListUser); ++index) {
        const CString mark = lists.IsSystemList(info.id) ? CString(text::SystemMark) : CString();
        list_.InsertItem(index, info.name + mark);
        // ReadChosen takes ids_[row], so ids_ must keep the order of the rows. Sorting or removing
        // rows without it would export the wrong lists.
        ids_.push_back(info.id);
    }
    UpdateOkButton();
    list_.SetFocus();
}

void CExportSymbolListDlg::CheckAll(bool checked)
{
    for (int row = 0; row < list_.GetItemCount(); ++row)
        list_.SetCheck(row, checked);
    UpdateOkButton();
}

std::vector<CString> CExportSymbolListDlg::ReadChosen() const
{
    std::vector<CString> chosen;
    for (int row = 0; row < list_.GetItemCount(); ++row)
        if (list_.GetCheck(row)) chosen.push_back(ids_[row]);
    return chosen;
}

void CExportSymbolListDlg::OnOK()
{
    // An empty path_ means that the file dialog was cancelled. The base OnOK is then not called,
    // and the next try sets both members anew.
    chosen_ = ReadChosen();
    path_ = AskForFile(this, text::ExportLists, CString(text::ListFiles) + "|*.ksl|");
    if (!path_.empty()) CPageDlg::OnOK();
}
