#include "settings/connections/CommStatusDlg.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "core/Machine.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "resources/texts/Login.h"
#include "services/KywMgr.h"
#include "services/ServerGroupChange.h"
#include "settings/connections/ChangeServerGroupDlg.h"
#include "ui/Topmost.h"

namespace
{
constexpr int kPeriod = 500;
} // namespace

CCommStatusDlg::CCommStatusDlg() : CXTResizeDialog(Item::Id)
{
    On(Item::ChangeGroup, &CCommStatusDlg::ChooseServerGroup);
}

void CCommStatusDlg::Show(CWnd* owner)
{
    if (GetSafeHwnd()) return BringForward(*this);
    SetOwner(owner);
    CreateModeless();
}

bool CCommStatusDlg::OnInitDialog()
{
    SetResize(kWide,
              {Item::State.value,
               Item::ServerGroup.value,
               Item::LoginServer.value,
               Item::QuoteServerA.value,
               Item::QuoteServerB.value,
               Item::DataServer.value,
               Item::WebServer.value});
    SetResize(kBottomLeft, {Item::ChangeGroup.value});
    SetResize(kBottomRight, {Item::Ok.value});
    const CString address = GetLocalAddress();
    GetDlgItem(Item::LocalAddress)->SetWindowText(address.empty() ? "Undefined" : address);
    ShowState();
    BringUpToDate();
    clock_.Start(kPeriod);
    return true;
}

void CCommStatusDlg::SetConnState(ConnectState state)
{
    state_ = state;
    if (state == ConnectState::DataConnected) connected_ = CTime::GetCurrentTime();
    if (state == ConnectState::LoggedOut) connected_ = {};
    if (GetSafeHwnd()) ShowState();
}

void CCommStatusDlg::ShowState()
{
    CString state = GetConnectionStateText(state_);
    if (state_ == ConnectState::DataConnected && RvRTGetPullState()) state += "(HTTP)";
    GetDlgItem(Item::State)->SetWindowText(state);
    GetDlgItem(Item::ConnectTime)->SetWindowText(connected_ == CTime() ? "" : connected_.Format("%Y/%m/%d %H:%M:%S"));
}

// While the line is down the program goes from one server to the next, which changes no state.
void CCommStatusDlg::BringUpToDate()
{
    RefreshServerInfo();
    ShowFrames();
}

void CCommStatusDlg::RefreshServerInfo()
{
    const bool isLoggedIn = state_ >= ConnectState::LoggedIn;
    const auto show = [this, isLoggedIn](ControlId<CStatic> item, const CString& server) {
        GetDlgItem(item)->SetWindowText(isLoggedIn ? server : CString());
    };
    const LoginServerRecord login = GetServices()->GetMgrKys().GetActiveServer();
    const RvServerInfo servers = KYSGetRvSInfo();
    show(Item::LoginServer, login.host + " - " + login.path);
    const CString push = servers.push.empty() ? CString() : Format("%s:%d", servers.push, servers.pushPort);
    const bool isHouse = push.empty() && servers.pull.empty();
    show(Item::QuoteServerA, isHouse ? CString(text::HouseMarket) : push);
    show(Item::QuoteServerB, servers.pull);
    show(Item::DataServer, isHouse ? CString(text::HouseMarket) : servers.database);
    show(Item::WebServer, servers.html);
    show(Item::ServerGroup, GetServerGroupChangeSvc().CurrentServerGroup().ToText());
    GetDlgItem(Item::ChangeGroup)->EnableWindow(isLoggedIn && GetServerGroupChangeSvc().ServerGroupCount() > 1);
}

void CCommStatusDlg::ShowFrames()
{
    const FrameSummary summary = RvGetFrameSummary();
    if (const int time = summary.lastTime; time != 0) {
        const CString text = Format("%02d:%02d:%02d", time / 10'000, time / 100 % 100, time % 100);
        GetDlgItem(Item::DataTime)->SetWindowText(text);
    }
    GetDlgItem(Item::Frames)->SetWindowText(std::to_string(summary.frames));
    GetDlgItem(Item::Bytes)->SetWindowText(std::to_string(summary.bytes));
    GetDlgItem(Item::Errors)->SetWindowText(std::to_string(summary.errors));
}

void CCommStatusDlg::ChooseServerGroup()
{
    CWnd* const owner = GetSafeHwnd() ? static_cast<CWnd*>(this) : GetFrameMgr()->GetActiveFrame();
    CChangeServerGroupDlg dialog(owner);
    GetFrameMgr()->DoModalDialog(dialog);
}
