/*
 * Asks for the name, the place and, if wanted, the page number of a new favorite, and lets the
 * customer arrange those he has. Both dialogs work on the same folder and extension. The number is
 * only chosen here, not stored: the caller fetches it with GetPageNumber and enters it once the
 * link file is written.
 */
#include "links/favorites/FavoriteDialogs.h"

#include "base/UserFolders.h"
#include "model/PageNumbers.h"
#include "pages/PageNumberDlg.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Dialogs.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"

namespace
{
CKYFolderListCtrl::Scope GetScope() { return {.root = GetUserFavoriteFolder(), .extension = text::LinkExtension}; }
} // namespace

CAddFavoriteDlg::CAddFavoriteDlg(CWnd* owner, const CString& name)
    : CSaveFileDlg(dialog::AddFavorite::Id, owner, GetScope(), name), hasNumber_(this, dialog::AddFavorite::HasNumber),
      number_(this, dialog::AddFavorite::Number)
{
    On(dialog::AddFavorite::HasNumber, &CAddFavoriteDlg::EnableNumber);
}

CAddFavoriteDlg::~CAddFavoriteDlg() = default;

void CAddFavoriteDlg::OnOpen()
{
    CSaveFileDlg::OnOpen();
    SetResize(kBottomLeft, {dialog::AddFavorite::HasNumber.value, dialog::AddFavorite::Number.value});
    GetPageNumbers().Reload();
    // A negative result means that no number is free. Then the last one is proposed, and
    // ChooseNumber asks before it is replaced.
    const int free = GetPageNumbers().FirstFreeUserNumber();
    number_.SetRange(kFirstUserPageNumber, kPageNumberCount - 1);
    number_.SetWindowText(std::to_string(free >= 0 ? free : kPageNumberCount - 1));
    EnableNumber();
}

void CAddFavoriteDlg::EnableNumber() { number_.EnableWindow(hasNumber_.GetCheck()); }

CString CAddFavoriteDlg::GetOkText() const { return text::OkButton; }

void CAddFavoriteDlg::Save(const CString& path)
{
    // Without the check mark ChooseNumber isn't called and no number is asked about. If it returns
    // false, the dialog stays open for another number.
    if (!hasNumber_.GetCheck() || ChooseNumber()) Finish(path);
    else number_.SetFocus();
}

bool CAddFavoriteDlg::ChooseNumber()
{
    const int number = ToInt(number_.GetWindowText());
    // The range of the field doesn't replace this check, since a typed text can lie outside it.
    if (number < kFirstUserPageNumber || number >= kPageNumberCount) {
        ShowMessage(
            this, Format(text::NumberOutOfRange, kFirstUserPageNumber, kPageNumberCount - 1), MB_ICONEXCLAMATION);
        return false;
    }
    GetPageNumbers().Reload(); // another program may have given it away meanwhile
    if (GetPageNumbers().HasUserEntry(number)) {
        const DialogResult answer = ShowMessage(this, text::ConfirmNumber, MB_YESNOCANCEL | MB_ICONEXCLAMATION);
        // Yes goes on to take the number over. Cancel returns true without setting chosen_, and No
        // returns false.
        if (answer != DialogResult::Yes) return answer == DialogResult::Cancel; // then it goes without a number
    }
    chosen_ = number;
    return true;
}

COrganizeFavoriteDlg::COrganizeFavoriteDlg(CWnd* owner) : CFolderDlg(dialog::OrganizeFavorites::Id, owner, GetScope())
{
    On(dialog::OrganizeFavorites::PageNumbers, [this] { CPageNumberDlg(this).DoModal(); });
}

void COrganizeFavoriteDlg::OnOpen()
{
    CFolderDlg::OnOpen();
    SetResize(kBottomLeft, {dialog::OrganizeFavorites::PageNumbers.value});
}

void COrganizeFavoriteDlg::OnListChanged()
{
    CFolderDlg::OnListChanged();
    const CKYFolderListCtrl::Entry* const entry = GetList().GetCurSelInfo();
    SetOkText(entry && entry->isFolder ? text::OpenButton : text::DoneButton);
}

void COrganizeFavoriteDlg::OnOK()
{
    // With a folder selected, OK opens it and the dialog stays. This matches the button text set
    // in OnListChanged.
    if (EnterSelectedFolder()) GetList().SetFocus();
    else CFolderDlg::OnOK();
}
