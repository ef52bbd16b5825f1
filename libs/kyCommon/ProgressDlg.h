// Shows how far a long job has come. Modal or not.
#pragma once

#include "ui/Dialog.h"

enum class ProgressEnd { Reached = 1, Cancelled = 2 };
inline constexpr Message<void(ProgressEnd)> WM_PROGRESSEND{0x5AA}; // sent to the owner

// Its owner follows the job, and aborts it when the customer cancels.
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
