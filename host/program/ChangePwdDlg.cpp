#include "program/ChangePwdDlg.h"

#include "KYSProxy/KYSProxy.h"
#include "resources/texts/Login.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kLongestOld = 16;
constexpr int kLongestNew = 12;
} // namespace

CChangePwdDlg::CChangePwdDlg(CWnd* owner, CString account, CString password)
    : CDialog(Item::Id, owner), account_(std::move(account)), password_(std::move(password))
{
}

template <class Control>
CRect CChangePwdDlg::GetPlace(ControlId<Control> id) const
{
    const CPoint corner = ClientToScreen({0, 0});
    return GetDlgItem(id)->GetWindowRect().Offset({-corner.x, -corner.y});
}

// Whoever logs in here has one account, and no other name: the rows below it move up.
bool CChangePwdDlg::OnInitDialog()
{
    const auto move = [this, rise = GetPlace(Item::OldCaption).top - GetPlace(Item::NameCaption).top](auto id,
                                                                                                      bool grows) {
        CRect place = GetPlace(id);
        place.top -= rise;
        if (!grows) place.bottom -= rise;
        GetDlgItem(id)->MoveWindow(place);
    };
    GetDlgItem(Item::NameCaption)->ShowWindow(false);
    for (const auto caption : {Item::OldCaption, Item::NewCaption, Item::AgainCaption})
        move(caption, false);
    for (const auto edit : {Item::OldPassword, Item::NewPassword, Item::Again})
        move(edit, false);
    move(Item::Message, true);

    CComboBox& accounts = *GetDlgItem(Item::Accounts);
    accounts.AddString(account_);
    accounts.SetCurSel(0);
    accounts.EnableWindow(false);
    for (CBalloonEdit* const edit : {&oldEdit_, &newEdit_, &againEdit_})
        edit->SetWarning(text::CapitalsOnly, text::MindTheCase);
    GetDlgItem(Item::Message)->SetWindowText(text::MindTheCase);
    GetDlgItem(Item::OldPassword)->SetFocus();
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
    need(old_, Item::OldPassword, Item::OldCaption);
    need(new_, Item::NewPassword, Item::NewCaption);
    need(again_, Item::Again, Item::AgainCaption);
    check(old_ != password_, Item::OldPassword, text::OldPasswordWrong);
    check(new_ != again_, Item::NewPassword, text::PasswordsDiffer);
}

bool CChangePwdDlg::ChangePwd(const CString& password, CString& reason)
{
    if (KYSIsLogin() && KYSChangePwd(password)) return true;
    reason = KYSIsLogin() ? KYSLastError() : CString(text::NeedsLogin);
    return false;
}

void CChangePwdDlg::OnOK()
{
    if (!FromControls()) return;
    if (CString reason; !ChangePwd(new_, reason)) {
        ShowMessage(this, reason.empty() ? CString(text::PasswordNotChanged) : reason, MB_ICONEXCLAMATION | MB_TOPMOST);
        return;
    }
    ShowMessage(this, text::PasswordChanged, MB_ICONINFORMATION | MB_TOPMOST);
    EndDialog(DialogResult::Ok);
}
