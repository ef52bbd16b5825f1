// The last column of a quote table: which strategy has just given a signal for the symbol.
#include "quote/QuotePaneWnd.h"

void CQuotePaneWnd::HandleSignals()
{
    engine_.SetMessages(&signals_);
    On(WM_QUOTESIGNALS, &CQuotePaneWnd::ShowSignals);
}

void CQuotePaneWnd::FollowSignals()
{
    signals_.Init(GetSafeHwnd());
    signals_.SetActive(IsShown());
    if (signals_.IsSubscribed()) signalAge_.Start(CQuotePaneSignalDataMgr::kExpiry);
    else signalAge_.Stop();
    ShowMessages();
}

void CQuotePaneWnd::ShowSignals()
{
    signals_.ProcessSignals();
    ShowMessages();
}

void CQuotePaneWnd::ExpireSignals()
{
    if (signals_.ExpireMarks()) ShowMessages();
}

void CQuotePaneWnd::ShowMessages()
{
    if (!IsShown() || !engine_.UpdateMessages()) return;
    for (CQuoteGridWnd* const grid : grids_)
        grid->RedrawChangedCells();
    WidenColumnsSoon();
}
