#include "trade/book/LineDownNotice.h"

#include "RvProxy/Notify.h"
#include "kyTrade/StockMgr2.h"
#include "services/Standstill.h"

CLineDownNotice::CLineDownNotice() { On(WM_RVNOTIFY, &CLineDownNotice::OnRvNotify); }

bool CLineDownNotice::OnCreate()
{
    SetReason(GetReasonOfStandstill());
    return StockMgr()->AddNotifyWnd(GetSafeHwnd());
}

void CLineDownNotice::OnDestroy()
{
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

int CLineDownNotice::OnRvNotify(const RvNotify& notify)
{
    if (notify.code == RvCode::SystemStatus) SetReason(GetReasonOfStandstill());
    return 0;
}
