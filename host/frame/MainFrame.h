// A main window of the program.
#pragma once

#include "ui/CommandBars.h"
#include "ui/StatusBar.h"

class CFrameMgr;

class CMainFrame : public CMDIFrameWnd
{
public:
    explicit CMainFrame(CFrameMgr& manager);

    bool CreateOn(const CRect& workArea);
    void ShowConnectionState();

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    bool OnCreate() override;
    void OnLayout(const CRect& middle) override;
    void OnClose() override;
    void OnDestroy() override;

private:
    enum class Leaving { Not, ThisWindow, Program };
    Leaving AskToLeave();
    void OpenNext();
    void Logout();
    void ChangePassword();
    bool IsLoggedIn() const;

    CFrameMgr& manager_;
    CMenuBar menu_;
    CStatusBar status_;
    CButton login_; // in the middle, as long as nobody is logged in
};
