// The commands that change the system parameters, and what a main window does when these have changed.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "ui/CmdTarget.h"

class CMainFrame;
class CNameColorsDlg;
class CSysParam;

class CSettingsCommands : public CCmdTarget
{
public:
    explicit CSettingsCommands(CMainFrame& frame);

    void ApplySysParam();

private:
    void EditParameters();
    void EditSymbolColors();
    void EditFieldColors();
    void EditColors(CNameColorsDlg& dialog, const std::vector<CString>& names,
                    const std::function<unsigned(int scheme)>& getStandard, std::vector<unsigned> CSysParam::*colors);
    bool Store(CSysParam parameters);
    void ChooseWhatToShare();
    void TakeOthersEdits();
    void OnKysNews(const KYSNotify& notify);
    void OnPageRenamed(const CString& from, const CString& to);

    CMainFrame& frame_;
};
