// A main window of the program.
#pragma once

#include "ui/Controls.h"
#include "ui/Frame.h"

class CFrameMgr;

class CMainFrame : public CMDIFrameWnd
{
public:
    explicit CMainFrame(CFrameMgr& manager) : manager_(manager) {}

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

    CFrameMgr& manager_;
    CButton login_; // in the middle, as long as nobody is logged in
};
