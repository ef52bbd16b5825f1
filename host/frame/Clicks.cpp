#include "frame/Clicks.h"

#include "frame/MainFrame.h"
#include "kyTrade/TradeBar.h"
#include "pages/View.h"
#include "panes/SymbolCause.h"
#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/Docking.h"

namespace
{
bool IsInBarForKeys(CWnd* window)
{
    const auto* const bar = FindAround<CKBTradeBar>(window);
    return bar && bar->IsByKeys();
}
} // namespace

// An order form has led it to its code by now. There it stays after a click into the same bar, and in the one that is
// worked by keys.
void CMainFrame::OnClicked(CWnd& clicked)
{
    CWnd* const focus = GetFocusIn(*this);
    auto* const form = FindAround<CMiniTradeBase>(focus);
    const auto* const bar = FindAround<CXTPDockingPane>(form);
    const auto* const page = FindAround<CkyView>(&clicked);
    const bool isInForm = form && FindAround<CMiniTradeBase>(&clicked) == form;
    const bool isInBar = bar && FindAround<CXTPDockingPane>(&clicked) == bar;
    if (isInForm || isInBar || IsInBarForKeys(form)) return;
    if (!page && FindAround<CkyView>(form)) form->SetFocus(); // beside its fields: a number that he types opens a page
    else if (form || (page && FindAround<CkyView>(focus) != page)) SetFocus();
}

void OfferKeyboard(CWnd& ofPage)
{
    CWnd* const main = ofPage.GetTopLevel();
    CWnd* const focus = GetFocusIn(*main);
    const bool isBeside = focus != main && !FindAround<CkyView>(focus);
    const bool isAutomatic = CSymbolChange::GetCause() == SymbolCause::Automatic;
    if (!IsInBarForKeys(focus) && !(isAutomatic && isBeside)) ofPage.SetFocus();
}
