#include "kyUI/CheckListSelectDlg.h"

#include "resources/dialogs/Choices.h"

namespace
{
using Item = dialog::CheckListSelect;
}

CCheckListSelectDlg::CCheckListSelectDlg(CWnd* owner) : CDialog(Item::Id, owner), list_(this, Item::Items) {}
CCheckListSelectDlg::~CCheckListSelectDlg() = default;

bool CCheckListSelectDlg::OnInitDialog()
{
    for (const auto& [text, state] : items_) {
        const int row = list_.AddString(text);
        list_.SetCheck(row, state == State::Checked);
        list_.Enable(row, state != State::Disabled);
    }
    return true;
}

void CCheckListSelectDlg::OnOK()
{
    for (int row = 0; row < std::ssize(items_); ++row) {
        State& state = items_[row].second;
        const State now = list_.GetCheck(row) ? State::Checked : State::Unchecked;
        if (state != State::Disabled && std::exchange(state, now) != now) isChanged_ = true;
    }
    if (std::ranges::count(items_, State::Checked, [](const auto& item) { return item.second; }) > 0)
        EndDialog(DialogResult::Ok);
    else if (onEmptyChoice_) onEmptyChoice_();
}

std::vector<std::pair<CString, bool>> CCheckListSelectDlg::GetResults() const
{
    std::vector<std::pair<CString, bool>> results;
    for (const auto& [text, state] : items_) {
        if (state == State::Checked || (state == State::Unchecked && !isChanged_))
            results.emplace_back(text, state == State::Checked);
    }
    return results;
}
