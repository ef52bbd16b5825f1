#include "frame/Clicks.h"

#include "frame/MainFrame.h"
#include "kyTrade/TradeBar.h"
#include "pages/View.h"
#include "ui/Docking.h"
#include "ui/Topmost.h"

namespace
{
template <class Wanted>
Wanted* FindAround(CWnd* window)
{
    while (window && !dynamic_cast<Wanted*>(window))
        window = window->GetParent();
    return static_cast<Wanted*>(window);
}
} // namespace

// A bar that he clicks beside its fields takes his keys for its code, and so does the one that is worked by keys.
void FollowClick(CMainFrame& frame, CWnd* clicked)
{
    CWnd* const focus = GetFocus();
    const bool isHere = focus && focus->GetTopLevel() == &frame;
    auto* const form = FindAround<CMiniTradeBase>(focus);
    if (form && clicked != form && FindAround<CMiniTradeBase>(clicked) == form) return; // one of its fields
    const auto* const bar = FindAround<CXTPDockingPane>(form);
    const bool isInBar = bar && FindAround<CXTPDockingPane>(clicked) == bar;
    const auto* const page = FindAround<CkyView>(clicked);
    if (isHere && form && (isInBar || IsTradePaneQuickBar())) form->GoTo(CMiniTradeBase::Symbol);
    else if (!isHere || form || (page && !HoldsFocus(*page))) frame.SetFocus();
}

bool IsTradePaneQuickBar() { return FindAround<CKBTradeBar>(GetFocus()) != nullptr; }
