// Fetches a file that a page offers. This system cannot check who has signed a program, so none is ever started: the
// customer is told where the file lies.
#pragma once

#include "core/Http.h"
#include "core/Thread.h"
#include "ui/Dialog.h"

// Ok: the file is there.
class CDownloadInstallDlg : public CDialog
{
public:
    CDownloadInstallDlg(CWnd* owner, CString address, CString file);
    ~CDownloadInstallDlg() override { client_.Cancel(); }

protected:
    bool OnInitDialog() override;
    void OnOK() override {} // it ends by itself

private:
    bool Fetch(); // on the worker's thread
    void OnFetched(bool isThere);

    const CString address_;
    const CString file_;
    CHttpClient client_;
    CWorkerThread worker_;
};

// Where the file of this address goes. Empty when the address does not end in a plain name.
CString GetDownloadPath(const CString& address);
