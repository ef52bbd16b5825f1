#include "kyCommon/ProgressDlg.h"

#include "resources/dialogs/Program.h"

namespace
{
using Item = dialog::ProgressBox;
constexpr int kPercent = 100;
} // namespace

CProgressDlg::CProgressDlg(CWnd* owner) : CDialog(Item::Id, owner), owner_(owner) {}

bool CProgressDlg::OnInitDialog()
{
    const CString stored = GetDlgItem(Item::State)->GetWindowText();
    label_ = stored.substr(0, stored.find(':'));
    GetDlgItem(Item::Progress)->SetRange(0, kPercent);
    ShowPercent();
    return true;
}

// The customer goes on where he was, also when it was not modal. One that ends at once gets the keyboard only now, and
// would take it away.
void CProgressDlg::OnDestroy()
{
    CWnd* const active = GetActiveWindow();
    CWnd* const window = owner_ ? owner_->GetTopLevel() : nullptr;
    if (window && (active == this || active == window)) window->SetForegroundWindow();
    CDialog::OnDestroy();
}

void CProgressDlg::ShowProgress(int done, int total)
{
    if (total <= 0) return;
    percent_ = static_cast<int>(std::int64_t{std::clamp(done, 0, total)} * kPercent / total);
    if (!GetSafeHwnd()) return; // it shows this when it opens
    ShowPercent();
    if (done < total) return;
    Close();
    OnEnd(ProgressEnd::Reached);
}

void CProgressDlg::ShowPercent()
{
    GetDlgItem(Item::Progress)->SetPos(percent_);
    GetDlgItem(Item::State)->SetWindowText(Format("%s: %d%%", label_, percent_));
}

void CProgressDlg::OnCancel()
{
    CDialog::OnCancel();
    OnEnd(ProgressEnd::Cancelled);
}

void CProgressDlg::OnEnd(ProgressEnd end)
{
    if (owner_) SendMessage(owner_->GetSafeHwnd(), WM_PROGRESSEND(end));
}
