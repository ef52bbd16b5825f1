/*
 * Paints the bars between its windows in the owner's border colours, which are fetched at each
 * drawing, so a colour change needs no more than a repaint.
 */
#include "panes/PaneSplitWnd.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "ui/DC.h"

CPaneSplitWnd::CPaneSplitWnd() { On(WM_COLORSCHANGED, &CPaneSplitWnd::OnColorsChanged); }

// Destroyed here, while OnDestroy still reaches this class and empties the cells.
CPaneSplitWnd::~CPaneSplitWnd() { DestroyWindow(); }

COLORREF CPaneSplitWnd::GetTrackerColor() const { return GetOwnerColorSet(*this).GetColor(color::ActiveBorder); }

void CPaneSplitWnd::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::InactiveBorder));
}
