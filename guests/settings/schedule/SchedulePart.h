// The program's part that loads history at night.
#pragma once

#include "program/ProgramPart.h"
#include "settings/schedule/HistScheduleDlg.h"
#include "ui/Timer.h"

class CSchedulePart : public CProgramPart
{
public:
    explicit CSchedulePart(CFrameMgr& manager);

    void OnProgramStart() override;
    void OnProgramEnd() override;
    void OnConnectionState(ConnectState state) override;

    CHistScheduler& GetScheduler() { return scheduler_; }

private:
    void ReloadScheduler();
    void FollowConfiguration();
    void OnKysNews(const KYSNotify& notify);
    // The clock runs from the data connection until the logout, so it serves as the flag as well.
    bool IsConnected() const { return clock_.IsRunning(); }
    void ShowSchedule();
    void OnClock();
    void OnProgress(HistProgress progress) { scheduler_.OnProgress(progress, CTime::GetCurrentTime()); }

    CFrameMgr& manager_;
    // Declared before the dialog, which is given a reference to it: built before it and destroyed
    // after it.
    CHistScheduler scheduler_;
    CHistScheduleDlg dialog_{scheduler_};
    bool isOutdated_ = false; // the configuration is another one
    // A tick also catches up on a reload that an open menu or dialog held back.
    CTimer clock_{this, &CSchedulePart::OnClock};
};
