// Fetches the companion's installer, for a customer who lacks it, and runs it.
#pragma once

#include "resources/dialogs/Program.h"
#include "services/HttpFetcher.h"
#include "ui/Dialog.h"

class CCompanionDownloadDlg : public CDialog
{
    using Item = dialog::DownloadCompanion;

public:
    CCompanionDownloadDlg();
    ~CCompanionDownloadDlg() override { DestroyWindow(); }

    static bool IsOffered();      // "ky.ini" names its address
    static bool CheckInstaller(); // it has been here before

    void Show(CWnd* owner);
    void Start();

protected:
    bool OnInitDialog() override;
    void OnDestroy() override { download_.Stop(); }

private:
    void OnProgress(DownloadProgress progress);
    void OnEnd(FetchResult result);
    void ShowState(const CString& text) { GetDlgItem(Item::State)->SetWindowText(text); }

    CHttpDownloadThread download_;
};
