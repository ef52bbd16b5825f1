/*
 * Wraps a flat scroll bar that fills the window and takes its colors from the owner's color set. A
 * scroll stores the new position in the bar and repaints the parent, which reads it back through
 * GetPosition.
 */
#include "panes/ScrollContainerWnd.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CScrollContainerWnd> record;
constexpr ControlId<CScrollBar> kBar{9683};
} // namespace

CScrollContainerWnd::CScrollContainerWnd() { On(kBar, WM_HSCROLL, &CScrollContainerWnd::OnHScroll); }

bool CScrollContainerWnd::OnCreate() { return bar_.Create(*this, kBar.value, GetOwnerColorSet(*this).GetKind()); }

// Merges with what the bar holds now: a range with only a position leaves both limits and the page
// alone. It also shows a bar that was hidden.
void CScrollContainerWnd::SetRange(const Range& range)
{
    const SCROLLINFO now = bar_.GetScrollInfo();
    bar_.SetScrollInfo({.least = range.least.value_or(now.least),
                        .most = range.most.value_or(now.most),
                        .page = range.page.value_or(now.page),
                        .position = range.position.value_or(now.position)});
    bar_.ShowWindow(true);
}

void CScrollContainerWnd::ColorSetChange()
{
    bar_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
    Invalidate();
}

void CScrollContainerWnd::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
}

void CScrollContainerWnd::OnHScroll(ScrollCode, int position)
{
    bar_.SetScrollPos(position);
    GetParent()->Invalidate();
}
