#include "program/RefreshAllWorker.h"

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
constexpr int kLook = 200;

CMgrRv& GetData() { return GetServices()->GetMgrRv(); }

void NotifyAppInitState(AppInitState state)
{
    KYSAppInitState(state);
    KYSCall(ProgramEvent::InitStateChanged);
}

CString GetExchangeName(int id)
{
    const std::vector<ExchangeInfo> exchanges = RvGetExch();
    const auto found = std::ranges::find(exchanges, id, &ExchangeInfo::id);
    return found != exchanges.end() ? found->name : std::to_string(id);
}
} // namespace

CRefreshAllWorker* CRefreshAllWorker::Begin(CWnd* above, CWnd& login)
{
    if (GetLoginInfo().areSettingsUpdated) return nullptr;
    if (KYSGetAppInitState() == AppInitState::None) NotifyAppInitState(AppInitState::Running);
    GetData().Connect();
    if (GetData().GetState() != ConnectState::DataLost) {
        auto made = std::make_unique<CRefreshAllWorker>(above);
        if (made->Create({.parent = &login, .style = WS_CHILD})) return &GiveToWindow(std::move(made));
    }
    NotifyAppInitState(AppInitState::Failed); // the main windows say why
    return nullptr;
}

CRefreshAllWorker::CRefreshAllWorker(CWnd* above) : progress_(above, *this)
{
    using Me = CRefreshAllWorker;
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_WORKER_DONE, &Me::OnDone);
    On(WM_SKIPUPDATE, &Me::OnSkip);
}

bool CRefreshAllWorker::OnCreate()
{
    GetData().AddNotifyWnd(GetSafeHwnd());
    worker_ = CWorkerThread([window = GetSafeHwnd()](const CEvent& stop) {
        PostMessage(window, WM_WORKER_DONE(RvAwaitTables(patience, stop)));
    });
    late_.StartOnce(showAfter);
    slow_.StartOnce(skipAfter);
    clock_.Start(kLook);
    return true;
}

void CRefreshAllWorker::OnDestroy()
{
    worker_.Stop(kForever);
    GetData().RemoveNotifyWnd(GetSafeHwnd());
    progress_.DestroyWindow();
    if (!KYSIsLogin()) NotifyAppInitState(AppInitState::None); // the next login is the first one again
}

void CRefreshAllWorker::Finish(Outcome outcome)
{
    if (KYSIsLogin()) {
        GetLoginInfo().areSettingsUpdated = outcome != Outcome::Failed; // who goes on without is not asked again
        const bool isDone = outcome == Outcome::Done;
        NotifyAppInitState(isDone ? AppInitState::Done : AppInitState::Failed);
        const TextId end = isDone ? text::UpdateDone : text::UpdateCancelled;
        GetFrameMgr()->AddCommLog(Connection::Quotes, CString(text::SystemSettings) + CString(end));
        if (outcome == Outcome::Failed)
            GetFrameMgr()->GetNotices().Show(PlainNotice{text::SystemSettings, text::TablesAreLate});
    }
    PostMessage(GetParent()->GetSafeHwnd(), WM_SETTINGSUPDATED());
    DestroyWindow();
}

// It takes the place of the login dialog.
void CRefreshAllWorker::ShowProgress()
{
    if (!progress_.CreateModeless()) return;
    progress_.SetForegroundWindow();
    GetParent()->ShowWindow(false);
}

// Each table is told once it is here.
int CRefreshAllWorker::OnRvNotify(const RvNotify& notify)
{
    switch (notify.code) {
    case RvCode::SystemStatus:
        if (GetData().GetState() != ConnectState::DataConnected) break;
        progress_.Report(text::ExchangeGroups);
        RvGetNewsCategoryInfos(); // nobody else has asked for them yet
        break;
    case RvCode::SpreadTableChange: progress_.Report(text::SystemConfiguration); break;
    case RvCode::GroupTypeChange: progress_.Report(text::SymbolGroups); break;
    case RvCode::NewsCategoryChange: progress_.Report(text::NewsGroups); break;
    case RvCode::ExchChange:
    case RvCode::ExchChangeEnd:
    case RvCode::ExchSymbolChange:
        progress_.Report(Format("%s : %s", CString(text::SymbolData), GetExchangeName(notify.GetExchange())));
        break;
    default: break;
    }
    return 0;
}

// Nobody waits for the tables of a login that has ended. One that is renewed goes on with its new key.
void CRefreshAllWorker::FollowLogin()
{
    if (GetServices()->GetMgrKys().IsRenewing()) return;
    if (outcome_ || !KYSIsLogin()) Finish(outcome_.value_or(Outcome::Skipped));
}

void CRefreshAllWorker::EndWith(Outcome outcome)
{
    outcome_ = outcome;
    FollowLogin();
}
