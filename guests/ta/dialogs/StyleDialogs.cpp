/*
 * Takes the name of a new style, lets the customer pick a stored one, and lets him rename, delete,
 * reorder and tick them. The first two dialogs only read the store and hand back a name, which
 * counts once they have ended with OK. The managing dialog changes the store at once with each
 * action. Its handlers use the row of the list as index into the styles, so Fill rebuilds the list
 * after a deletion or a move.
 */
#include "ta/dialogs/StyleDialogs.h"

#include "pages/FolderList.h"
#include "resources/dialogs/Kchart.h"
#include "resources/texts/Kchart.h"
#include "ui/MessageBox.h"

namespace
{
using Manage = dialog::ManageStyles;

constexpr int kLongestName = 60;

// The customer is told why not.
bool AcceptsName(CWnd& owner, const CKChartStyleStore& store, const CString& name, const CString& former = {})
{
    // A style may keep its own name or change only its case: with the former name "Trend", "TREND"
    // passes even when the store finds it.
    const bool isTaken = store.Contains(name) && CompareNoCase(name, former) != 0;
    if (!name.empty() && !isTaken) return IsValidName(owner, name);
    ShowMessage(&owner, name.empty() ? text::StyleNameEmpty : text::StyleNameTaken, MB_ICONEXCLAMATION);
    return false;
}
} // namespace

CStyleNameDlg::CStyleNameDlg(const CKChartStyleStore& store, CWnd* owner)
    : CDialog(dialog::StyleName::Id, owner), store_(store), edit_(this, dialog::StyleName::Name)
{
    On(dialog::StyleName::Name, EN_CHANGE, &CStyleNameDlg::OnTyped);
}

bool CStyleNameDlg::OnInitDialog()
{
    edit_.SetLimitText(kLongestName);
    return true;
}

void CStyleNameDlg::OnTyped()
{
    // The old text is measured as the new one replaces it, so the message comes on the step from
    // 59 to 60 and not again while the text stays full.
    const bool wasFull = MbLength(std::exchange(name_, edit_.GetWindowText())) >= kLongestName;
    if (!wasFull && MbLength(name_) >= kLongestName) ShowMessage(this, text::StyleNameFull, MB_ICONEXCLAMATION);
}

void CStyleNameDlg::OnOK()
{
    name_ = Trim(edit_.GetWindowText());
    if (AcceptsName(*this, store_, name_)) EndDialog(DialogResult::Ok);
    else edit_.SetFocus();
}

CKChartSelGraDlg::CKChartSelGraDlg(const CKChartStyleStore& store, CWnd* owner)
    : CDialog(dialog::ChooseStyle::Id, owner), store_(store), list_(this, dialog::ChooseStyle::List)
{
    On(dialog::ChooseStyle::List, LBN_DBLCLK, &CKChartSelGraDlg::OnDoubleClick);
}

bool CKChartSelGraDlg::OnInitDialog()
{
    for (const KChartStyle& style : store_.styles)
        list_.AddString(style.name);
    list_.SetCurSel(0);
    GetDlgItem(dialog::ChooseStyle::Ok)->EnableWindow(store_.GetCount() > 0);
    return true;
}

void CKChartSelGraDlg::OnOK()
{
    name_ = list_.GetText(list_.GetCurSel());
    EndDialog(DialogResult::Ok);
}

CKChartGraSetDlg::CKChartGraSetDlg(CKChartStyleStore& store, CWnd* owner)
    : CDialog(Manage::Id, owner), store_(store), list_(this, Manage::List)
{
    using Me = CKChartGraSetDlg;
    On(Manage::List, LVN_ITEMCHANGED, &Me::EnableButtons);
    On(Manage::List, LVN_CHECKCHANGED, &Me::OnChecked);
    On(Manage::List, LVN_ENDLABELEDIT, &Me::OnRenamed);
    On(Manage::Rename, [this] {
        // A list view edits a label only while it has the focus, which the click gave to the
        // button.
        list_.SetFocus();
        list_.EditLabel(list_.GetCurSel());
    });
    On(Manage::Delete, &Me::Delete);
    On(Manage::MoveUp, [this] { Move(-1); });
    On(Manage::MoveDown, [this] { Move(1); });
}

bool CKChartGraSetDlg::OnInitDialog()
{
    constexpr int kScrollBar = 24;
    list_.InsertColumn(0, {}, list_.GetClientRect().Width() - kScrollBar);
    Fill(0);
    return true;
}

void CKChartGraSetDlg::Fill(int selected)
{
    // While this is set OnChecked leaves the store alone, so ticks set here are not taken for the
    // customer's.
    isFilling_ = true;
    list_.DeleteAllItems();
    for (int row = 0; row < store_.GetCount(); ++row)
        list_.SetCheck(list_.InsertItem(row, store_.styles[row].name), store_.styles[row].isInMenu);
    isFilling_ = false;
    list_.SetCurSel(selected);
    EnableButtons();
}

// Delete and Move take the selected row as it is and rely on these states. With three styles, row
// 0 can only go down and row 2 only up.
void CKChartGraSetDlg::EnableButtons(int)
{
    const int row = list_.GetCurSel();
    GetDlgItem(Manage::Rename)->EnableWindow(row >= 0);
    GetDlgItem(Manage::Delete)->EnableWindow(row >= 0);
    GetDlgItem(Manage::MoveUp)->EnableWindow(row > 0);
    GetDlgItem(Manage::MoveDown)->EnableWindow(row >= 0 && row < store_.GetCount() - 1);
}

void CKChartGraSetDlg::OnChecked(int row, bool checked)
{
    if (!isFilling_) store_.styles[row].isInMenu = checked;
}

bool CKChartGraSetDlg::OnRenamed(int row, const CString& typed)
{
    const CString name = MbCut(Trim(typed), kLongestName);
    if (!AcceptsName(*this, store_, name, store_.styles[row].name)) return false;
    store_.styles[row].name = name;
    return true;
}

void CKChartGraSetDlg::Delete()
{
    const int row = list_.GetCurSel();
    store_.styles.erase(store_.styles.begin() + row);
    // Selects the row above: after deleting row 2 that is row 1, after row 0 the new row 0.
    Fill(std::max(row - 1, 0));
    list_.SetFocus();
}

void CKChartGraSetDlg::Move(int by)
{
    const int row = list_.GetCurSel();
    std::swap(store_.styles[row], store_.styles[row + by]);
    Fill(row + by);
}
