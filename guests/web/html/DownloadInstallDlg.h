// Fetches a program that a page offers, and starts it when the maker has signed it. Any other file is kept, and the
// customer is told where it lies.
#pragma once

#include "services/HttpFetcher.h"
#include "ui/Dialog.h"

// Ok: the file is there.
class CDownloadInstallDlg : public CDialog
{
public:
    CDownloadInstallDlg(CWnd* owner, CString address, CString file);

protected:
    bool OnInitDialog() override;
    void OnDestroy() override { download_.Stop(); }
    void OnOK() override {} // it ends by itself

private:
    void OnProgress(DownloadProgress progress);
    void OnEnd(FetchResult result);

    const CString address_;
    const CString file_;
    CHttpDownloadThread download_;
};

// Where the file of this address goes. Empty when the address does not end in a plain name.
CString GetDownloadPath(const CString& address);
