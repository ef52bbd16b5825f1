/*
 * Keeps a list box and the entries behind it in step while the customer moves and renames rows.
 * The constructor numbers the entries, OnInitDialog fills the box from them, and from then on row
 * i of the box shows entries_[i]. Move and Rename change both sides and end in Select, which also
 * decides which of the two arrows can be pressed.
 */
#include "pages/ReorderDlg.h"

#include "pages/TabRenameDlg.h"
#include "resources/dialogs/Pages.h"
#include "resources/pictures/Strips.h"
#include "ui/Bitmap.h"

namespace
{
using Item = dialog::Reorder;

constexpr int kUpPicture = 3;
constexpr int kDownPicture = 4;
} // namespace

CReorderDlg::CReorderDlg(CWnd* owner, const std::vector<CString>& names) : CReorderDlg(Item::Id, owner, names, 0) {}

CReorderDlg::CReorderDlg(DialogId id, CWnd* owner, const std::vector<CString>& names, int selected)
    : CDialog(id, owner), selected_(selected), names_(this, Item::Names), up_(this, Item::Up), down_(this, Item::Down)
{
    // The size before the push is the name's place in the given order, so three names get 0, 1 and
    // 2. Move swaps whole entries, so the number travels with its name and tells the caller where
    // it came from.
    for (const CString& name : names)
        entries_.push_back({name, static_cast<int>(entries_.size())});
    On(Item::Up, [this] { Move(-1); });
    On(Item::Down, [this] { Move(1); });
    On(Item::Rename, &CReorderDlg::Rename);
    On(Item::Names, LBN_SELCHANGE, &CReorderDlg::UpdateButtons);
}

CReorderDlg::~CReorderDlg() = default;

bool CReorderDlg::OnInitDialog()
{
    const CImageList pictures(bitmap::ListButtons);
    up_.SetBitmap(pictures.GetImage(kUpPicture));
    down_.SetBitmap(pictures.GetImage(kDownPicture));
    if (CButton* const rename = GetDlgItem(Item::Rename)) rename->ShowWindow(true);
    for (const Entry& entry : entries_)
        names_.AddString(entry.name);
    Select(selected_);
    // False tells Windows to leave the focus where Select has put it, on the list.
    return false;
}

void CReorderDlg::Move(int by)
{
    const int from = names_.GetCurSel();
    const int to = from + by;
    // A missing selection needs its own test: from row -1 a step down gives row 0, which the tests
    // of the target alone would accept.
    if (from < 0 || to < 0 || to >= names_.GetCount()) return;
    std::swap(entries_[from], entries_[to]);
    for (const int row : {from, to})
        names_.SetText(row, entries_[row].name);
    Select(to);
}

void CReorderDlg::Rename()
{
    const int row = std::max(names_.GetCurSel(), 0);
    std::vector<CString> taken;
    for (const Entry& entry : entries_)
        taken.push_back(entry.name);
    CTabRenameDlg dialog(this, entries_[row].name, std::move(taken));
    if (dialog.DoModal() == DialogResult::Ok) {
        entries_[row].name = dialog.GetName();
        names_.SetText(row, dialog.GetName());
    }
    Select(row);
}

void CReorderDlg::Select(int row)
{
    names_.SetCurSel(row);
    names_.SetFocus();
    UpdateButtons(row);
}

void CReorderDlg::UpdateButtons(int row)
{
    up_.EnableWindow(row > 0);
    down_.EnableWindow(row >= 0 && row < names_.GetCount() - 1);
}
