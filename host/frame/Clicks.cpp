#include "frame/Clicks.h"

#include "frame/MainFrame.h"
#include "kyTrade/TradeBar.h"
#include "pages/View.h"
#include "ui/ClickAside.h"
#include "ui/Docking.h"
#include "ui/OpenMenu.h"

namespace
{
template <class Wanted>
Wanted* FindAround(CWnd* window)
{
    while (window && !dynamic_cast<Wanted*>(window))
        window = window->GetParent();
    return static_cast<Wanted*>(window);
}

// Where he has clicked from, if that is the bar that is worked by keys and floats.
CKBTradeBar* FindFloatingKeyBar(const CMainFrame& clicked)
{
    CWnd* const from = GetClickedFrom();
    return from && from != &clicked ? FindAround<CKBTradeBar>(GetFocusIn(*from)) : nullptr;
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
    CKBTradeBar* const floating = FindFloatingKeyBar(*this);
    if (floating && page && !dynamic_cast<CControl*>(&clicked) && GetHeldKeys().leftButton) {
        floating->SetFocus();       // there he goes on with the code
        return status_->SetFocus(); // which has no use for it: what he has clicked may take it until he lets go
    }
    const bool isInForm = form && FindAround<CMiniTradeBase>(&clicked) == form;
    const bool isInBar = bar && FindAround<CXTPDockingPane>(&clicked) == bar;
    if (isInForm || isInBar || FindAround<CKBTradeBar>(form)) return;
    if (!page && FindAround<CkyView>(form)) form->SetFocus(); // beside its fields: a number that he types opens a page
    else if (form || (page && FindAround<CkyView>(focus) != page)) SetFocus();
}

// The bar that floats has lost it by his click. To come back sooner would end what he drags.
void CMainFrame::OnLetGo()
{
    if (!status_->HasFocus() || GetHeldKeys().leftButton) return;
    CKBTradeBar* const floating = IsMenuOpen() ? nullptr : FindFloatingKeyBar(*this);
    if (floating) floating->GetTopLevel()->SetForegroundWindow();
    else SetFocus();
}

void OfferKeyboard(CWnd& ofPage)
{
    CWnd* const focus = GetFocus();
    if (!FindAround<CKBTradeBar>(focus) && !dynamic_cast<CMainStatusBar*>(focus)) ofPage.SetFocus();
}
