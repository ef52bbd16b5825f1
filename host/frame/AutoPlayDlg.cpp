#include "frame/AutoPlayDlg.h"

#include "resources/dialogs/Settings.h"
#include "resources/texts/Settings.h"

#include <algorithm>

namespace
{
using Item = dialog::AutoPlay;

CString GetText(const CAutoPlayList::Entry& entry) { return Format(text::PageForSeconds, entry.title, entry.seconds); }
} // namespace

CAutoPlayDlg::CAutoPlayDlg(CWnd* owner, std::vector<CAutoPlayList::Entry> offered, CAutoPlayList list)
    : CDialog(Item::Id, owner), offered_(std::move(offered)), list_(std::move(list)), available_(this, Item::Available),
      chosen_(this, Item::Chosen), seconds_(this, Item::Seconds)
{
    using Me = CAutoPlayDlg;
    On(Item::Add, &Me::Add);
    On(Item::Remove, &Me::Remove);
    On(Item::Up, [this] { Move(-1); });
    On(Item::Down, [this] { Move(1); });
    On(Item::Available, LBN_DBLCLK, &Me::OnDoubleClick);
    On(Item::Chosen, LBN_SELCHANGE, &Me::OnSelChange);
    On(Item::Seconds, EN_CHANGE, &Me::OnSecondsChanged);
}

CAutoPlayDlg::~CAutoPlayDlg() = default;

bool CAutoPlayDlg::OnInitDialog()
{
    seconds_.SetRange(1, CAutoPlayList::kLongestTime);
    for (const CAutoPlayList::Entry& each : offered_)
        available_.AddString(each.title);
    available_.SetCurSel(0);
    GetDlgItem(Item::Add)->EnableWindow(!offered_.empty());
    ShowList(0);
    return true;
}

void CAutoPlayDlg::Add()
{
    const int row = available_.GetCurSel();
    if (row < 0) return;
    list_.entries.push_back(offered_[row]);
    ShowList(static_cast<int>(list_.entries.size()) - 1);
}

void CAutoPlayDlg::Remove()
{
    const int row = chosen_.GetCurSel();
    if (row < 0) return;
    list_.entries.erase(list_.entries.begin() + row);
    ShowList(row);
}

void CAutoPlayDlg::Move(int by)
{
    const int row = chosen_.GetCurSel();
    if (row < 0 || row + by < 0 || row + by >= chosen_.GetCount()) return;
    std::swap(list_.entries[row], list_.entries[row + by]);
    ShowList(row + by);
}

void CAutoPlayDlg::OnSecondsChanged()
{
    const int row = chosen_.GetCurSel();
    if (row < 0) return;
    list_.entries[row].seconds = std::clamp(ToInt(seconds_.GetWindowText()), 1, CAutoPlayList::kLongestTime);
    chosen_.SetText(row, GetText(list_.entries[row]));
}

void CAutoPlayDlg::ShowList(int selected)
{
    chosen_.SetCurSel(-1);
    chosen_.ResetContent();
    for (const CAutoPlayList::Entry& each : list_.entries)
        chosen_.AddString(GetText(each));
    chosen_.SetCurSel(std::min(selected, chosen_.GetCount() - 1));
    ShowSelection();
}

void CAutoPlayDlg::ShowSelection()
{
    const int row = chosen_.GetCurSel();
    const bool isChosen = row >= 0 && row < std::ssize(list_.entries);
    GetDlgItem(Item::Remove)->EnableWindow(isChosen);
    GetDlgItem(Item::Up)->EnableWindow(isChosen && row > 0);
    GetDlgItem(Item::Down)->EnableWindow(isChosen && row + 1 < chosen_.GetCount());
    seconds_.EnableWindow(isChosen);
    if (isChosen) seconds_.SetWindowText(std::to_string(list_.entries[row].seconds));
}
