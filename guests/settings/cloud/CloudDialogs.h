// What the customer keeps in the cloud, and what came back from there in place of his own.
#pragma once

#include "resources/dialogs/Settings.h"
#include "settings/cloud/CloudSyncHandler.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"
#include "ui/Timer.h"

CString GetCloudFileText(kyCloudFileType type);

class CCloudSettingsDlg : public CDialog
{
    using Item = dialog::CloudSettings;

public:
    CCloudSettingsDlg(CWnd* owner, CCloudSyncHandler& cloud);

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void Apply();
    // Runs once while the dialog opens, so that the text is there before the timer's first tick.
    void ShowState() { GetDlgItem(Item::State)->SetWindowText(cloud_.GetState()); }

    CCloudSyncHandler& cloud_;
    CTimer look_{this, &CCloudSettingsDlg::ShowState};
};

class CCloudHistoryDlg : public CXTResizeDialog
{
    using Item = dialog::CloudHistory;

public:
    CCloudHistoryDlg(CWnd* owner, CCloudSyncHandler& cloud);

protected:
    bool OnInitDialog() override;

private:
    void Fill();
    void Restore();

    CCloudSyncHandler& cloud_;
    // Row n of the list shows element n. Change the two together, as Fill does, or Restore puts
    // back another copy than the chosen one.
    std::vector<CCloudSyncHandler::Copy> copies_;
    CListCtrl list_{this, Item::Copies};
};
