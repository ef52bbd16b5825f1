// Opens the page that somebody outside has asked for, as soon as the customer is logged in and its symbol is known.
#pragma once

#include "program/PageLaunch.h"
#include "ui/CmdTarget.h"
#include "ui/Timer.h"

class CMainFrame;
class RvNotify;

class CPageLauncher : public CCmdTarget
{
public:
    explicit CPageLauncher(CMainFrame& frame);

    // Takes over what waits at the frame manager.
    void TakeRequest();
    void Forget() { waiting_.reset(); }

private:
    int OnRvNotify(const RvNotify& notify);
    void OpenIfKnown();
    bool Open(const PageLaunch& launch);
    void GiveUp();

    CMainFrame& frame_;
    std::optional<PageLaunch> waiting_;
    CTimer nextTry_{this, &CPageLauncher::OpenIfKnown};
    CTimer patience_{this, &CPageLauncher::GiveUp};
};
