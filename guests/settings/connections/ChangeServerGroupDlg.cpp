#include "settings/connections/ChangeServerGroupDlg.h"

#include "program/FrameMgr.h"
#include "resources/texts/Login.h"
#include "services/KywMgr.h"
#include "settings/connections/ConnectionPart.h"
#include "ui/MessageBox.h"

bool CChangeServerGroupDlg::OnInitDialog()
{
    GetDlgItem(Item::Current)->SetWindowText(GetServerGroupChangeSvc().CurrentServerGroup().ToText());
    groups_ = GetServerGroupChangeSvc().OtherServerGroups();
    for (const ServerGroupName& group : groups_)
        list_.AddString(group.ToText());
    list_.SetCurSel(groups_.empty() ? -1 : 0);
    GetDlgItem(Item::Ok)->EnableWindow(!groups_.empty());
    list_.SetFocus();
    return false;
}

void CChangeServerGroupDlg::OnOK()
{
    const int chosen = list_.GetCurSel();
    if (chosen < 0) return;
    const ServerGroupName group = groups_[chosen];
    const CString current = GetServerGroupChangeSvc().CurrentServerGroup().ToText();
    if (!GetServices()->GetMgrRv().MayChooseServerGroup()) {
        ShowMessage(this, text::GroupFixed, MB_ICONINFORMATION);
        return EndDialog(DialogResult::Cancel);
    }
    const CString question = Format(text::ConfirmGroup, current, group.ToText());
    if (ShowMessage(this, question, MB_OKCANCEL | MB_ICONQUESTION) != DialogResult::Ok)
        return EndDialog(DialogResult::Cancel);
    EndDialog(DialogResult::Ok);
    if (CConnectionPart* const part = GetFrameMgr()->FindPart<CConnectionPart>())
        part->ChangeServerGroup(GetParent(), group);
}

void CServerGroupProgressDlg::Begin(CWnd* owner, const CString& group)
{
    DestroyWindow();
    group_ = group;
    SetOwner(owner);
    if (CreateModeless()) Show(text::GroupChanging);
}

void CServerGroupProgressDlg::Show(TextId pattern)
{
    const CString text = Format(pattern, group_);
    SetWindowText(text);
    GetDlgItem(Item::State)->SetWindowText(text);
}

void CServerGroupProgressDlg::SetConnState(ConnectState state)
{
    constexpr int kLastLook = 1'000;
    if (!GetSafeHwnd()) return;
    if (state == ConnectState::LoggedOut) return DestroyWindow();
    if (state != ConnectState::DataConnected) return;
    group_ = GetServerGroupChangeSvc().CurrentServerGroup().ToText(); // the next one, when that one was dead
    Show(text::GroupChanged);
    end_.StartOnce(kLastLook);
}
