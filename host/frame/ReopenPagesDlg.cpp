/*
 * Shows a checked row for each slot that has a link, and on OK gathers the rows still checked into
 * the set of slots that IsChosen reads after the dialog has closed.
 */
#include "frame/ReopenPagesDlg.h"

#include "resources/dialogs/Settings.h"
#include "resources/texts/Settings.h"

CReopenPagesDlg::CReopenPagesDlg(CWnd* owner, std::span<const TitledLink> pages)
    : CDialog(dialog::ReopenPages::Id, owner), pages_(pages.begin(), pages.end()),
      list_(this, dialog::ReopenPages::Pages)
{
}

CReopenPagesDlg::~CReopenPagesDlg() = default;

bool CReopenPagesDlg::OnInitDialog()
{
    for (int slot = 0; slot < std::ssize(pages_); ++slot) {
        if (pages_[slot].link.empty()) continue;
        // Slots without a link get no row, so the slot travels as item data: with links in slots 0
        // and 2, row 1 carries 2.
        const int row = list_.AddString(Format(text::PageOfWorkspace, slot + 1, pages_[slot].title), slot);
        list_.SetCheck(row, true);
    }
    return true;
}

void CReopenPagesDlg::OnOK()
{
    for (int row = 0; row < list_.GetCount(); ++row)
        if (list_.GetCheck(row)) chosen_.insert(static_cast<int>(list_.GetItemData(row)));
    CDialog::OnOK();
}
