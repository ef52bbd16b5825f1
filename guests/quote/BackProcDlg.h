// How far the market has come with the quotes of a whole list (RvBackProcAllItems).
#pragma once

#include "RvProxy/Notify.h"
#include "kyCommon/ProgressDlg.h"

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
