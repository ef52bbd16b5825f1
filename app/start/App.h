// The application object: it owns the process from the first window to the last.
#pragma once

#include "start/MainFrame.h"
#include "ui/WinApp.h"

class CkyApp : public CWinApp
{
public:
    bool InitInstance() override;

    CMainFrame& GetMainFrame() { return mainFrame_; }

private:
    bool LoadLanguage();

    CString region_; // "TW" or "CN"
    CMainFrame mainFrame_;
};
