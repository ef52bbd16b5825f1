/*
 * Starts a job and holds a modal progress window open until a notice says that this job is
 * finished. The window is registered for notices only from OnInitDialog to OnDestroy.
 */
#include "quote/BackProcDlg.h"

#include "RvProxy/RvProxy.h"
#include "symbols/StockMgr.h"

CBackProcDlg::CBackProcDlg(CWnd* owner) : CProgressDlg(owner) { On(WM_RVNOTIFY, &CBackProcDlg::OnRvDataNotify); }

bool CBackProcDlg::Fetch(const CString& ids)
{
    job_ = RvBackProcAllItems(ids);
    if (job_ == 0 || DoModal() == DialogResult::Ok) return true;
    // Any other end of the window leaves the job unfinished, so it is stopped here.
    RvBackProcAbort(job_);
    return false;
}

bool CBackProcDlg::OnInitDialog()
{
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    return CProgressDlg::OnInitDialog();
}

void CBackProcDlg::OnDestroy()
{
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
    CProgressDlg::OnDestroy();
}

int CBackProcDlg::OnRvDataNotify(const RvNotify& notify)
{
    if (notify.code != RvCode::BackProcStatus || notify.GetJob() != job_) return 0;
    if (notify.IsFinished()) Close();
    else ShowProgress(notify.GetDone(), notify.GetTotal());
    return 1;
}
