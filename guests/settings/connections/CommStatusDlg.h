// How the connections stand: since when, how much has come, and which servers they lead to.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "core/Time.h"
#include "resources/dialogs/Login.h"
#include "ui/Dialog.h"
#include "ui/Timer.h"

class CCommStatusDlg : public CXTResizeDialog
{
    using Item = dialog::ConnectionStatus;

public:
    CCommStatusDlg();

    void Show(CWnd* owner); // in front, if it is open already
    void SetConnState(ConnectState state);
    void ChooseServerGroup();

protected:
    bool OnInitDialog() override;

private:
    void ShowState();
    void BringUpToDate();
    void RefreshServerInfo();
    void ShowFrames();

    ConnectState state_ = ConnectState::LoggedOut;
    CTime connected_; // no time: never
    CTimer clock_{this, &CCommStatusDlg::BringUpToDate};
};
