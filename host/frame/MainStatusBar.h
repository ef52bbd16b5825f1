// The status bar of a main window: what there is to explain, the states of the login and of the market data, the time.
#pragma once

#include "frame/FrameMgr.h"
#include "ui/StatusBar.h"

class CMainStatusBar : public CStatusBar, public ITickSink
{
public:
    CMainStatusBar();

    bool Create(CWnd& frame);
    void ShowState(ConnectState state);
    void OnTick() override;

    void SetWindowText(const CString& text) override;

protected:
    void OnContextMenu(CPoint onScreen) override;

private:
    void ShowLight(int pane, bool isOn, const CString& toolTip);
    void ShowNextPicture();

    std::vector<CBitmap> connecting_;
    std::size_t picture_ = 0;
    CTimer animation_{this, &CMainStatusBar::ShowNextPicture};
    int secondsToNotice_;
};
