/*
 * Shows a short text in a child window laid over the chart. ShowText makes the window on first
 * use, stores the text and font in it and moves it; OnPaint later reads both back from the window,
 * so the class has no fields to keep in step.
 */
#include "chart/ToolYValueWnd.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"

CRect CToolYValueWnd::CalcTextRect(const CFont& font, const CString& text)
{
    if (text.empty()) return {};
    const CSize size = GetTextExtent(font, text);
    return {0, 0, size.cx, size.cy};
}

// Disabled, it leaves the mouse to the chart.
void CToolYValueWnd::ShowText(CWnd& chart, const CFont& font, const CString& text, CPoint topLeft)
{
    if (text.empty()) return Hide();
    if (!GetSafeHwnd() && !Create({.parent = &chart, .style = WS_CHILD | WS_DISABLED})) return;
    // A call that merely moves the label skips this, so a repaint is asked for only when the text
    // or the font differs.
    if (text != GetWindowText() || font != GetFont()) {
        SetWindowText(text);
        SetFont(font);
        Invalidate();
    }
    MoveWindow(CalcTextRect(font, text).Offset(topLeft));
    ShowWindow(true);
}

void CToolYValueWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const COLORREF ink = colors.GetColor(color::CrossHair);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::Ground));
    dc.FrameRect(GetClientRect(), CBrush{ink}); // or what is left of a label beneath would read as its end
    const CBkMode mode(dc, TRANSPARENT);
    dc.SelectObject(GetFont());
    dc.SetTextColor(ink);
    dc.DrawText(GetWindowText(), GetClientRect(), DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}
