/*
 * Paints a centred line of text that works as a link while isLink_ is set, and otherwise leaves
 * mouse clicks to its parent.
 */
#include "tick/views/LinkStatic.h"

#include "ui/DC.h"

bool CLinkStatic::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

void CLinkStatic::OnPaint()
{
    CPaintDC dc(*this);
    const COLORREF ink = isLink_ ? linkColor_ : normalColor_;
    dc.FillSolidRect(GetClientRect(), backColor_);
    const CDCFontSelector font(dc, GetFont());
    const CColorText color(dc, ink);
    const CRect text = dc.DrawText(text_, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
    // The underline is a bar one pixel high along the bottom of the drawn text.
    if (isLink_ && isHovered_) dc.FillSolidRect({text.left, text.bottom - 1, text.right, text.bottom}, ink);
}

void CLinkStatic::OnLButtonDown(Keys keys, CPoint at)
{
    const CWnd& parent = *GetParent();
    // A link reports its own id as a command. Otherwise the point is converted by way of the
    // screen, since the parent expects its own coordinates.
    if (isLink_) PostMessage(parent.GetSafeHwnd(), WM_COMMAND(CommandId{GetDlgCtrlID()}));
    else PostMessage(parent.GetSafeHwnd(), WM_LBUTTONDOWN(keys, parent.ScreenToClient(ClientToScreen(at))));
}

bool CLinkStatic::OnSetCursor(CPoint)
{
    if (isLink_) SetCursor(Cursor::Hand);
    return isLink_;
}
