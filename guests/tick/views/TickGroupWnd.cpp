/*
 * Hands each notice of the pane on to the views that GetShownViews returns at that moment, by a
 * direct call or, for WM_KYSNEWS, as a window message. A view left out of that list hears nothing,
 * so whoever shows it later has to bring it up to date.
 */
#include "tick/views/TickGroupWnd.h"

#include <algorithm>

CTickGroupWnd::CTickGroupWnd() { On(WM_KYSNEWS, &CTickGroupWnd::OnKysNews); }

void CTickGroupWnd::OnSymbolChanged() { std::ranges::for_each(GetShownViews(), &CTickChildWnd::OnSymbolChanged); }
void CTickGroupWnd::OnDataReload() { std::ranges::for_each(GetShownViews(), &CTickChildWnd::OnDataReload); }
void CTickGroupWnd::OnSettingsChanged() { std::ranges::for_each(GetShownViews(), &CTickChildWnd::OnSettingsChanged); }
void CTickGroupWnd::OnResumeUpdate() { std::ranges::for_each(GetShownViews(), &CTickChildWnd::OnResumeUpdate); }

void CTickGroupWnd::OnChartOptionsChanged()
{
    std::ranges::for_each(GetShownViews(), &CTickChildWnd::OnChartOptionsChanged);
}

void CTickGroupWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    for (CTickChildWnd* const view : GetShownViews())
        view->OnRvDataNotify(notify, concernsSymbol);
}

void CTickGroupWnd::OnPaneActivate(bool active)
{
    for (CTickChildWnd* const view : GetShownViews())
        view->OnPaneActivate(active);
}

// A group among the views hands the message on in turn, by the handler its own constructor
// registers.
void CTickGroupWnd::OnKysNews(const KYSNotify& notify)
{
    for (const CTickChildWnd* const view : GetShownViews())
        SendMessage(view->GetSafeHwnd(), WM_KYSNEWS(notify));
}
