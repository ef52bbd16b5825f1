// The program's part that shows the connections to whoever asks.
#pragma once

#include "program/ProgramPart.h"
#include "settings/connections/ChangeServerGroupDlg.h"
#include "settings/connections/CommStatusDlg.h"

class CConnectionPart : public CProgramPart
{
public:
    explicit CConnectionPart(CFrameMgr& manager);

    void OnProgramEnd() override;
    void OnConnectionState(ConnectState state) override;

    void ChangeServerGroup(CWnd* owner, const ServerGroupName& group);

private:
    void ShowStatus();
    bool IsLoggedIn() const;

    CFrameMgr& manager_;
    CCommStatusDlg status_;
    CServerGroupProgressDlg progress_;
};
