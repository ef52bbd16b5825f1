/*
 * Draws the side and top lines of a module, and cancels the drawing tool at work on the active
 * chart of the enclosing pane.
 */
#include "tick/hongkong/HKModule.h"

#include "tick/pane/TickPaneWnd.h"
#include "ui/DC.h"

static const RuntimeClass<CTickNoToolChildWnd> record;

void DrawModuleFrame(CDC& dc, const CTickChildWnd& module)
{
    constexpr int kSide = 2;
    const CRect client = module.GetClientRect();
    const COLORREF color = module.GetColor(color::ChartFrame);
    // The side lines are two pixels wide, the top one.
    dc.FillSolidRect({client.left, client.top, client.left + kSide, client.bottom}, color);
    dc.FillSolidRect({client.left, client.top, client.right, client.top + 1}, color);
    dc.FillSolidRect({client.right - kSide, client.top, client.right, client.bottom}, color);
}

void EndToolAction(const CTickChildWnd& module)
{
    const CTickPaneWnd* const pane = module.GetEnclosingTickPane();
    CTickChildWnd* const chart = pane ? pane->GetActiveChild() : nullptr;
    // With no pane, chart or drawing under way, nothing is cancelled or repainted.
    if (!chart || !chart->IsDrawingOn()) return;
    chart->CancelToolAction();
    chart->Invalidate();
}
