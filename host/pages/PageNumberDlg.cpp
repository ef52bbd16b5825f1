/*
 * Two dialogs over the one page number table that GetPageNumbers returns. The first lists the
 * user's numbers, one in each row, and assigns or removes pages; the second shows all numbers and
 * prints them. In the first, a row and its number differ by kFirstUserPageNumber. A change goes
 * into the table, is saved right after and then announced; isChanged_ stays set after a failed
 * save, so that the next one tries again.
 */
#include "pages/PageNumberDlg.h"

#include "KYSProxy/KYSProxy.h"
#include "base/AppSettings.h"
#include "model/PageNumbers.h"
#include "pages/PageDialogs.h"
#include "printing/ListPrinting.h"
#include "resources/dialogs/Pages.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"

namespace
{
using Control = dialog::PageNumbers;

constexpr int kAssignPicture = 11;
constexpr int kRemovePicture = 12;
constexpr int kTitleColumn = 1;
constexpr int kScrollBarRoom = 20;
constexpr ListColumn kListColumns[] = {
    {text::PageNumber, 12}, {text::PageOfNumber, 24}, {text::PageNumber, 12}, {text::PageOfNumber, 24}};

CString GetTitle(int number)
{
    CString link;
    CString title;
    // Where the edition is 0, a reserved number shows an empty title and the table is not asked.
    if (!IsReservedNumber(number) || GetAppSettings().edition != 0) GetPageNumbers().GetEntry(number, link, title);
    return title;
}

// A third for the number, the rest for the title.
void AddColumns(CListCtrl& list, int first, int width)
{
    // The title gets the difference, not two thirds, so that rounding loses nothing: a width of
    // 100 gives 33 and 67.
    list.InsertColumn(first, text::PageNumber, width / 3);
    list.InsertColumn(first + kTitleColumn, text::PageOfNumber, width - width / 3);
}
} // namespace

CPageNumberDlg::CPageNumberDlg(CWnd* owner) : CPageDlg(Control::Id, owner), numbers_(this, Control::Numbers)
{
    using Me = CPageNumberDlg;
    On(Control::AssignPage, &Me::AssignPage);
    On(Control::RemovePage, &Me::RemovePage);
    On(Control::Overview, &Me::ShowOverview);
    On(Control::Numbers, LVN_ITEMCHANGED, &Me::OnSelectRow);
}

void CPageNumberDlg::OnOpen()
{
    SetResize(kTopRight, {Control::AssignPage.value, Control::RemovePage.value});
    SetResize(kWhole, {Control::Numbers.value});
    SetResize(kBottomLeft, {Control::Overview.value});
    const CImageList pictures(bitmap::ListButtons);
    GetDlgItem(Control::AssignPage)->SetBitmap(pictures.GetImage(kAssignPicture));
    GetDlgItem(Control::RemovePage)->SetBitmap(pictures.GetImage(kRemovePicture));

    AddColumns(numbers_, 0, numbers_.GetClientRect().Width() - kScrollBarRoom);
    // One row for each number, in order and without gaps. The other methods rely on this when they
    // add the row to kFirstUserPageNumber.
    for (int number = kFirstUserPageNumber; number < kPageNumberCount; ++number)
        numbers_.InsertItem(numbers_.GetItemCount(), std::to_string(number));
    // Before the titles are shown, so that they come from the file as it is now.
    GetPageNumbers().Reload();
    ShowTitles();
    numbers_.SetCurSel(0);
    numbers_.SetFocus();
}

void CPageNumberDlg::OnSelectRow(int row)
{
    const auto hasPage = [](int each) { return GetPageNumbers().HasUserEntry(kFirstUserPageNumber + each); };
    // The row can be negative when none is selected. Assigning concerns this one row, while
    // removing concerns the whole selection and needs just one row in it with a page.
    GetDlgItem(Control::AssignPage)->EnableWindow(row >= 0 && !IsReservedNumber(kFirstUserPageNumber + row));
    GetDlgItem(Control::RemovePage)->EnableWindow(std::ranges::any_of(numbers_.GetSelItems(), hasPage));
}

void CPageNumberDlg::ShowTitles()
{
    for (int row = 0; row < numbers_.GetItemCount(); ++row)
        numbers_.SetItemText(row, kTitleColumn, GetTitle(kFirstUserPageNumber + row));
}

void CPageNumberDlg::AssignPage()
{
    COpenPageDlg dialog(this);
    const DialogResult answer = dialog.DoModal();
    const int row = numbers_.GetCurSel();
    // Noted before the table is read again, to tell later whether the number got another page
    // while the dialog was open.
    const CString seen = numbers_.GetItemText(row, kTitleColumn);
    // Reloading would drop changes that are not in the file yet, so it happens only after a
    // successful save.
    if (Save()) GetPageNumbers().Reload();
    ShowTitles(); // he may have renamed pages there, and another program may have given numbers away
    const CString title = GetTitle(kFirstUserPageNumber + row);
    const auto mayReplace = [&] {
        // Asks only about a page that he has not seen in this row. If the row was empty and now
        // reads "Stocks", he is asked; if it read "Stocks" before as well, he chose to replace it.
        return title.empty() || title == seen ||
               ShowMessage(this, text::ConfirmNumber, MB_YESNO | MB_ICONEXCLAMATION) == DialogResult::Yes;
    };
    // Stands after the refresh, because the titles may have changed even when he cancelled.
    if (answer != DialogResult::Ok || !mayReplace()) return;
    SetPage(row, dialog.GetPath());
    Save();
}

void CPageNumberDlg::RemovePage()
{
    // An empty path clears the entry. All selected rows are cleared first and then saved together.
    for (const int row : numbers_.GetSelItems())
        SetPage(row, {});
    Save();
}

void CPageNumberDlg::SetPage(int row, const CString& path)
{
    GetPageNumbers().SetUserEntry(kFirstUserPageNumber + row, path);
    // The title is read back from the table, since what was given is a path.
    numbers_.SetItemText(row, kTitleColumn, GetTitle(kFirstUserPageNumber + row));
    isChanged_ = true;
    numbers_.SetFocus();
    // The selection is the same as before, but whether its rows have pages may not be, so the
    // buttons are set again.
    OnSelectRow(numbers_.GetCurSel());
}

void CPageNumberDlg::ShowOverview() { CPageNumberListDlg(this).DoModal(); }

// At once: whoever hears of the change reads the file again, for all.
bool CPageNumberDlg::Save()
{
    if (!isChanged_) return true;
    if (!GetPageNumbers().Save()) {
        ShowMessage(this, Format(text::NotSaved, CString(text::PageNumber)), MB_ICONEXCLAMATION);
        return false;
    }
    isChanged_ = false;
    // Only after the file is written, as the listeners read it. The flag is cleared by then.
    KYSCall(ProgramEvent::PageNumbersChanged);
    return true;
}

void CPageNumberDlg::OnOK()
{
    // A failed save keeps the dialog open. OnCancel tries to save too, but closes whatever comes
    // of it.
    if (Save()) CPageDlg::OnOK();
}

void CPageNumberDlg::OnCancel()
{
    Save();
    CPageDlg::OnCancel();
}

CPageNumberListDlg::CPageNumberListDlg(CWnd* owner)
    : CPageDlg(dialog::PageNumberList::Id, owner), list_(this, dialog::PageNumberList::List)
{
    On(dialog::PageNumberList::Print, [this] { PrintList(*this, list_, kListColumns); });
}

// Two numbers in each row.
void CPageNumberListDlg::OnOpen()
{
    constexpr int kSecondHalf = 2; // its first column
    SetResize(kWhole, {dialog::PageNumberList::List.value});
    SetResize(kBottomRight, {dialog::PageNumberList::Print.value});
    GetDlgItem(dialog::PageNumberList::Print)->SetBitmap(CImageList(bitmap::PrintButtons).GetImage(0));
    // Room for the scroll bar is taken off once, then both halves get the same width.
    const int half = (list_.GetClientRect().Width() - kScrollBarRoom) / 2;
    AddColumns(list_, 0, half);
    AddColumns(list_, kSecondHalf, half);
    // Each step fills four columns: for number 4 they hold "4", its title, "5" and its title.
    for (int number = 0; number < kPageNumberCount; number += 2) {
        const int row = list_.InsertItem(list_.GetItemCount(), std::to_string(number));
        list_.SetItemText(row, kTitleColumn, GetTitle(number));
        list_.SetItemText(row, kSecondHalf, std::to_string(number + 1));
        list_.SetItemText(row, kSecondHalf + kTitleColumn, GetTitle(number + 1));
    }
    list_.SetFocus();
}
