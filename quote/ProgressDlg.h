// Shows how far the market has come with the quotes of a whole list (RvBackProcAllItems).
#pragma once

#include "RvProxy/Notify.h"
#include "ui/Dialog.h"

enum class ProgressEnd { Reached = 1, Cancelled = 2 };
inline constexpr Message<void(ProgressEnd)> WM_PROGRESSEND{0x5AA}; // sent to the owner

// Its owner follows the job, and aborts it when the customer cancels. Modal or not.
class CProgressDlg : public CDialog
{
public:
    explicit CProgressDlg(CWnd* owner);

    void ShowProgress(int done, int total); // ends it when all is done
    void Close() { EndDialog(DialogResult::Ok); }

protected:
    bool OnInitDialog() override;
    void OnDestroy() override;
    void OnOK() override {}
    void OnCancel() override;
    virtual void OnEnd(ProgressEnd end);

private:
    void ShowPercent();

    WndPtr<CWnd> owner_;
    CString label_;
    int percent_ = 0;
};

// Follows a job of its own, for whoever can do nothing until all quotes are there.
class CBackProcDlg : public CProgressDlg
{
public:
    explicit CBackProcDlg(CWnd* owner);

    // Of these ids, joined with ",". It shows only when there is something to wait for. False: the customer gave up.
    bool Fetch(const CString& ids);

private:
    bool OnInitDialog() override;
    void OnDestroy() override;
    void OnEnd(ProgressEnd) override {}
    int OnRvDataNotify(const RvNotify& notify);

    int job_ = 0;
};
