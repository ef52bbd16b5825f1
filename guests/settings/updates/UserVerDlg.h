// The maker's programs with their versions. One button leads each step of an update: download, go on, install.
#pragma once

#include "resources/dialogs/Login.h"
#include "services/HttpFetcher.h"
#include "settings/updates/InstalledApps.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CUpdatePart;

class CUserVerDlg : public CDialog
{
    using Item = dialog::UserVersions;

public:
    explicit CUserVerDlg(CUpdatePart& updates);
    ~CUserVerDlg() override { DestroyWindow(); }

    void Refresh();   // the list, and what the button does next
    void OnChecked(); // the service has answered
    void Continue();  // that
    bool IsDownloading() const { return download_.IsRunning(); }
    void CancelDownload(); // what is here stays, for another time

protected:
    bool OnInitDialog() override;
    void OnDestroy() override { download_.Stop(); }
    void OnOK() override {}
    void OnCancel() override {}

private:
    const CInstalledApp* FindNext() const; // the first that has something to be done
    void Check();
    void OnProgress(DownloadProgress progress);
    void OnEnd(FetchResult result);
    void ShowState(const CString& text) { GetDlgItem(Item::State)->SetWindowText(text); }

    CUpdatePart& updates_;
    CHttpDownloadThread download_;
    CListCtrl programs_{this, Item::Programs};
};
