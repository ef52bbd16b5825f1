#include "program/RefreshAllDlg.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/Reload.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "program/FrameMgr.h"
#include "resources/texts/Login.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"

namespace
{
constexpr Message<void(bool isDone)> WM_WORKER_DONE{1448};
constexpr int kAtOnce = 400; // milliseconds: a window that is gone again so soon would only flicker
constexpr int kLook = 200;

void NotifyAppInitState(AppInitState state)
{
    KYSAppInitState(state);
    KYSCall(ProgramEvent::InitStateChanged);
}

void TellEnd(bool isDone)
{
    GetLoginInfo().areSettingsUpdated = isDone;
    NotifyAppInitState(isDone ? AppInitState::Done : AppInitState::Failed);
    GetFrameMgr()->AddCommLog(Connection::Quotes,
                              CString(text::SystemSettings) + CString(isDone ? text::UpdateDone : text::UpdateCancelled));
}

CString GetExchangeName(int id)
{
    const std::vector<ExchangeInfo> exchanges = RvGetExch();
    const auto found = std::ranges::find(exchanges, id, &ExchangeInfo::id);
    return found != exchanges.end() ? found->name : std::to_string(id);
}
} // namespace

bool CRefreshAllDlg::Begin(CWnd* above, const CWnd& login)
{
    CFrameMgr& frames = *GetFrameMgr();
    CMgrRv& data = frames.GetServices().GetMgrRv();
    if (GetLoginInfo().areSettingsUpdated) return false;
    if (KYSGetAppInitState() == AppInitState::None) NotifyAppInitState(AppInitState::Running);
    data.Connect();
    if (data.GetState() != ConnectState::DataLost) {
        if (RvAwaitTables(kAtOnce, CEvent())) return TellEnd(true), false;
        auto made = std::make_unique<CRefreshAllDlg>(frames, above, login);
        if (made->CreateModeless()) return GiveToWindow(std::move(made)).SetForegroundWindow(), true;
    }
    NotifyAppInitState(AppInitState::Failed); // the main windows say why
    return false;
}

CRefreshAllDlg::CRefreshAllDlg(CFrameMgr& frames, CWnd* above, const CWnd& login)
    : CDialog(Item::Id, above), frames_(frames), data_(frames.GetServices().GetMgrRv()), login_(login.GetSafeHwnd())
{
    using Me = CRefreshAllDlg;
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_WORKER_DONE, &Me::OnDone);
    On(Item::Skip, &Me::OnCancel);
}

void CRefreshAllDlg::Finish(Outcome outcome)
{
    if (KYSIsLogin()) {
        TellEnd(outcome == Outcome::Done);
        if (outcome == Outcome::Failed) frames_.GetNotices().ShowPlainNotice(text::SystemSettings, text::TablesAreLate);
    }
    PostMessage(login_, WM_SETTINGSUPDATED());
    EndDialog(DialogResult::Ok);
}

bool CRefreshAllDlg::OnInitDialog()
{
    GetDlgItem(Item::Busy)->SetRange(0, 0);
    data_.AddNotifyWnd(GetSafeHwnd());
    worker_ = CWorkerThread([window = GetSafeHwnd()](const CEvent& stop) {
        PostMessage(window, WM_WORKER_DONE(RvAwaitTables(patience, stop)));
    });
    slow_.StartOnce(skipAfter);
    clock_.Start(kLook);
    return false;
}

void CRefreshAllDlg::OnDestroy()
{
    worker_.Stop(kForever);
    data_.RemoveNotifyWnd(GetSafeHwnd());
    CDialog::OnDestroy();
}

// Each table is told once it is here.
int CRefreshAllDlg::OnRvNotify(const RvNotify& notify)
{
    switch (notify.code) {
    case RvCode::SystemStatus:
        if (data_.GetState() != ConnectState::DataConnected) break;
        Report(text::ExchangeGroups);
        RvGetNewsCategoryInfos(); // nobody else has asked for them yet
        break;
    case RvCode::SpreadTableChange: Report(text::SystemConfiguration); break;
    case RvCode::GroupTypeChange: Report(text::SymbolGroups); break;
    case RvCode::NewsCategoryChange: Report(text::NewsGroups); break;
    case RvCode::ExchChange:
    case RvCode::ExchChangeEnd:
    case RvCode::ExchSymbolChange:
        Report(Format("%s : %s", CString(text::SymbolData), GetExchangeName(notify.GetExchange())));
        break;
    default: break;
    }
    return 0;
}

void CRefreshAllDlg::Report(const CString& line)
{
    if (told_.insert(line).second) GetDlgItem(Item::Report)->AppendLine(line);
}

void CRefreshAllDlg::OnDone(bool isDone) { Finish(isDone ? Outcome::Done : Outcome::Failed); }

void CRefreshAllDlg::OfferToSkip()
{
    GetDlgItem(Item::Skip)->ShowWindow(true);
    GetDlgItem(Item::Skip)->SetFocus();
}

// Nobody waits for the tables of a login that has ended.
void CRefreshAllDlg::FollowLogin()
{
    if (!KYSIsLogin()) Finish(Outcome::Skipped);
}

void CRefreshAllDlg::OnCancel()
{
    if (GetDlgItem(Item::Skip)->IsWindowVisible()) Finish(Outcome::Skipped);
}
