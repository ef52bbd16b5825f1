// The program in the desktop's notification area: it shows the state of the connections.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "ui/TrayIcon.h"

class CConnectionIcon
{
public:
    void Create(CWnd& owner);
    void Hide() { icon_.Hide(); }
    void ShowState(ConnectState state);

private:
    CTrayIcon icon_;
};
