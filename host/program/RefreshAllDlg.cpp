#include "program/RefreshAllDlg.h"

#include <algorithm>

CRefreshAllDlg::CRefreshAllDlg(CWnd* above, const CWnd& worker) : CDialog(Item::Id, above), worker_(worker)
{
    On(Item::Skip, &CRefreshAllDlg::OnCancel);
}

bool CRefreshAllDlg::OnInitDialog()
{
    GetDlgItem(Item::Busy)->SetRange(0, 0);
    for (const CString& line : lines_)
        GetDlgItem(Item::Report)->AppendLine(line);
    if (maySkip_) OfferToSkip();
    return false;
}

void CRefreshAllDlg::Report(const CString& line)
{
    if (std::ranges::find(lines_, line) != lines_.end()) return;
    lines_.push_back(line);
    if (CEdit* const report = GetDlgItem(Item::Report)) report->AppendLine(line);
}

void CRefreshAllDlg::OfferToSkip()
{
    maySkip_ = true;
    CButton* const skip = GetDlgItem(Item::Skip);
    if (!skip) return;
    skip->ShowWindow(true);
    skip->SetFocus();
}

void CRefreshAllDlg::OnCancel()
{
    if (maySkip_) PostMessage(worker_.GetSafeHwnd(), WM_SKIPUPDATE());
}
