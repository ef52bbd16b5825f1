/*
 * Ties the history scheduler to the program: the data connection loads the configuration and
 * starts a clock that ticks the scheduler every five seconds, and logging out ends both. A renewed
 * configuration sets isOutdated_; the reload follows at once or, while the dialog is in use, at a
 * later tick. Jobs post their progress to the frame manager's window, and OnProgress passes it on.
 */
#include "settings/schedule/SchedulePart.h"

#include "RvProxy/BarStore.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "menus/Configuration.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "services/KywMgr.h"

namespace
{
const ProgramPart<CSchedulePart> record;

constexpr int kPeriod = 5000;
} // namespace

CSchedulePart::CSchedulePart(CFrameMgr& manager) : manager_(manager)
{
    On(WM_HIST_PROGRESS, &CSchedulePart::OnProgress);
    On(WM_KYSNEWS, &CSchedulePart::OnKysNews);
    On(cmd::HistorySchedule, &CSchedulePart::ShowSchedule).When(&CSchedulePart::IsConnected);
}

// Histories are the same for all customers.
void CSchedulePart::OnProgramStart()
{
    GetServices()->GetMgrKys().AddNotifyWnd(manager_.GetSafeHwnd());
    CBarStore::Get().Open(GetUserFolder() + "\\History.db");
}

void CSchedulePart::OnProgramEnd()
{
    scheduler_.Stop();
    dialog_.DestroyWindow();
    CBarStore::Get().Open({});
}

void CSchedulePart::OnConnectionState(ConnectState state)
{
    // A repeated report while the clock runs changes nothing. The groups are loaded before the
    // first tick, and states other than these two leave running jobs alone.
    if (state == ConnectState::DataConnected && !clock_.IsRunning()) {
        ReloadScheduler();
        clock_.Start(kPeriod);
    } else if (state == ConnectState::LoggedOut) {
        clock_.Stop();
        scheduler_.Stop();
        dialog_.DestroyWindow();
    }
}

void CSchedulePart::ReloadScheduler()
{
    isOutdated_ = false;
    scheduler_.SetOwner(manager_.GetSafeHwnd(), [this](const CHistSchGroup& group) { dialog_.RefreshGroup(group); });
    scheduler_.LoadConfig(LoadAppConfigXml(), CTime::GetCurrentTime());
    // LoadConfig has destroyed the groups that the dialog was showing.
    dialog_.Reload();
}

void CSchedulePart::OnKysNews(const KYSNotify& notify)
{
    // Without a connection the news can be dropped, since connecting loads the configuration
    // anyway.
    if (!IsConnected() || !IsConfigurationRenewed(notify)) return;
    isOutdated_ = true;
    FollowConfiguration();
}

// What the customer is about to change stays until he has done so.
void CSchedulePart::FollowConfiguration()
{
    if (isOutdated_ && !dialog_.IsInUse()) ReloadScheduler();
}

void CSchedulePart::OnClock()
{
    FollowConfiguration();
    scheduler_.Tick(CTime::GetCurrentTime());
}

void CSchedulePart::ShowSchedule() { dialog_.Show(manager_.GetActiveFrame()); }
