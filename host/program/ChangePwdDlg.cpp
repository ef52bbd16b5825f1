/*
 * Asks for the old password and twice for the new one, and hands the new one over once the entries
 * pass. OnOK drives it: FromControls runs DoDataExchange, which refuses bad entries, then the
 * virtual ChangePwd makes the change and OnOK reports the outcome. The old password is compared
 * here with the one given to the constructor.
 */
#include "program/ChangePwdDlg.h"

#include "KYSProxy/KYSProxy.h"
#include "resources/texts/Login.h"
#include "services/KywMgr.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kLongestOld = 16;
constexpr int kLongestNew = 12;
} // namespace

CChangePwdDlg::CChangePwdDlg(CWnd* owner, Account account, CString password)
    : CDialog(Item::Id, owner), account_(std::move(account)), password_(std::move(password))
{
}

bool CChangePwdDlg::OnInitDialog()
{
    GetDlgItem(Item::Account)->SetWindowText(account_.id);
    GetDlgItem(Item::Name)->SetWindowText(account_.name);
    for (CBalloonEdit* const edit : {&oldEdit_, &newEdit_, &againEdit_})
        edit->SetWarning(text::CapitalsOnly, text::MindTheCase);
    GetDlgItem(Item::Message)->SetWindowText(text::MindTheCase);
    GetDlgItem(Item::OldPassword)->SetFocus();
    // False leaves the focus on the old password, where it was just set.
    return false;
}

void CChangePwdDlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::OldPassword, old_, kLongestOld);
    dx(Item::NewPassword, new_, kLongestNew);
    dx(Item::Again, again_, kLongestNew);
    if (!dx.IsSaving()) return;
    const auto check = [&dx](bool isWrong, ControlId<CEdit> where, const CString& reason) {
        if (isWrong) dx.Refuse(where.value, reason);
    };
    const auto need = [this, &check](CString& text, ControlId<CEdit> where, auto caption) {
        text = Trim(text);
        check(text.empty(), where, GetDlgItem(caption)->GetWindowText() + CString(text::PasswordEmpty));
    };
    // Empty entries are refused ahead of the comparisons. Trimming comes first, so blanks alone
    // count as empty and outer blanks do not become part of the new password.
    need(old_, Item::OldPassword, Item::OldCaption);
    need(new_, Item::NewPassword, Item::NewCaption);
    need(again_, Item::Again, Item::AgainCaption);
    check(old_ != password_, Item::OldPassword, text::OldPasswordWrong);
    check(new_ != again_, Item::NewPassword, text::PasswordsDiffer);
}

bool CChangePwdDlg::ChangePwd(const CString& password, CString& trouble)
{
    if (KYSIsLogin() && GetServices()->GetMgrKys().ApplyNewPassword(password)) return true;
    trouble = KYSIsLogin() ? KYSLastError() : CString(text::NeedsLogin);
    return false;
}

void CChangePwdDlg::OnOK()
{
    if (!FromControls()) return;
    CString trouble;
    const bool isChanged = ChangePwd(new_, trouble);
    // From here on an empty trouble means plain success. A change with a remark shows the remark
    // as a warning and still closes the dialog; a failure leaves it open for another try.
    if (!isChanged && trouble.empty()) trouble = text::PasswordNotChanged;
    if (trouble.empty()) ShowMessage(this, text::PasswordChanged, MB_ICONINFORMATION | MB_TOPMOST);
    else ShowMessage(this, trouble, MB_ICONEXCLAMATION | MB_TOPMOST);
    if (isChanged) EndDialog(DialogResult::Ok);
}
