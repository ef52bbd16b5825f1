/*
 * Remembers the chosen tab as an index into the view classes and translates it to the kind that
 * the base shows, and back.
 */
#include "tick/hongkong/TabContainerWnd.h"

#include <algorithm>

static const RuntimeClass<CTabContainerWnd> record;

void CTabContainerWnd::SetTab(int tab)
{
    if (tab < 0 || tab >= std::ssize(GetViewClasses())) return;
    tab_ = tab;
    // Before a view is shown the index is just kept for later.
    if (!GetShownViews().empty()) Refresh();
}

int CTabContainerWnd::GetWantedKind() const { return GetViewClasses()[tab_].kind; }

void CTabContainerWnd::KeepWantedKind(int kind)
{
    tab_ = static_cast<int>(std::ranges::find(GetViewClasses(), kind, &ViewClass::kind) - GetViewClasses().begin());
}

CTickChildWnd* CTabContainerWnd::GetToolView()
{
    return GetShownViews().empty() ? nullptr : GetShownViews().front()->GetToolView();
}
