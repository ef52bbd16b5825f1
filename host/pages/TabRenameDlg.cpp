/*
 * Asks for a name and closes with OK only if it is neither empty nor taken. After a refusal the
 * dialog stays open with an empty field, and GetName still gives the former name.
 */
#include "pages/TabRenameDlg.h"

#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"

using Item = dialog::Rename;

CTabRenameDlg::CTabRenameDlg(CWnd* owner, CString name, std::vector<CString> taken)
    : CDialog(Item::Id, owner), name_(std::move(name)), taken_(std::move(taken)), edit_(this, Item::Name)
{
}

CTabRenameDlg::~CTabRenameDlg() = default;

bool CTabRenameDlg::OnInitDialog()
{
    edit_.SetWindowText(name_);
    edit_.SetFocus();
    edit_.SelectAll();
    return false;
}

void CTabRenameDlg::OnOK()
{
    const CString name = Trim(edit_.GetWindowText());
    // The former name may be kept although taken_ can contain it: CReorderDlg passes the names of
    // all its rows, the renamed one included.
    const bool isTaken = name != name_ && std::ranges::find(taken_, name) != taken_.end();
    if (name.empty() || isTaken) {
        ShowMessage(this, isTaken ? text::SameName : text::NoName, MB_ICONEXCLAMATION);
        edit_.SetWindowText({});
        edit_.SetFocus();
        return;
    }
    name_ = name;
    CDialog::OnOK();
}
