// What a help desk asks for: the logs, the environment, the adapters' addresses.
#pragma once

#include "program/ProgramPart.h"
#include "settings/logs/LogViewerDlg.h"

class CLogPart : public CProgramPart
{
public:
    explicit CLogPart(CFrameMgr& manager);
    void OnProgramEnd() override { viewer_.DestroyWindow(); }

private:
    bool IsLoggedIn() const;
    void ShowLog();
    void TestEnvironment();
    void ShowAdapters();

    CFrameMgr& manager_;
    CLogViewerDlg viewer_;
};
