// The road of an update: it is offered after a login, downloaded, checked, and installed once the program has ended.
#pragma once

#include "program/ProgramPart.h"
#include "settings/updates/InstalledApps.h"
#include "settings/updates/UserDetailDlg.h"

class CUpdatePart : public CProgramPart
{
public:
    explicit CUpdatePart(CFrameMgr& manager);
    void OnProgramStart() override { apps_.Load(); }
    void OnProgramEnd() override { details_.DestroyWindow(); }
    void OnConnectionState(ConnectState state) override;

    const CInstalledAppList& GetAppList() const { return apps_; }
    static TextId GetStepText(CInstalledApp::Download download); // what the customer does next

    bool IsInSight() const { return details_.GetSafeHwnd() && details_.IsWindowVisible(); }
    void OfferUpdate();                       // the next step, in a notice
    void UpgradeContinue();                   // in front of him
    bool UpgradeInstall(const CString& path); // false: there is no such file, or the maker has not signed it
    void InstallReady();                      // what can't be installed is fetched again

private:
    bool IsLoggedIn() const;
    void CheckForUpdates(bool isAsked);
    void ShowVersionDialog(CString reason);
    void ShowDetails();
    void RefreshSystemData();
    bool IsDownloading() const;
    void CancelDownload();

    CFrameMgr& manager_;
    CInstalledAppList apps_;
    CUserDetailDlg details_{*this};
};
