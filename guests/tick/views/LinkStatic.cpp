/*
 * Shows a centered text as a link, with a line under it while the mouse is over it. A press of the
 * left button becomes a command for the parent.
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
    dc.FillSolidRect(GetClientRect(), backColor_);
    const CDCFontSelector font(dc, GetFont());
    const CColorText color(dc, linkColor_);
    const CRect text = dc.DrawText(text_, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
    if (isHovered_) dc.FillSolidRect({text.left, text.bottom - 1, text.right, text.bottom}, linkColor_);
}

void CLinkStatic::OnLButtonDown(Keys, CPoint)
{
    // Posted, not sent, so the parent handles it after this method has returned.
    PostMessage(GetParent()->GetSafeHwnd(), WM_COMMAND(CommandId{GetDlgCtrlID()}));
}

bool CLinkStatic::OnSetCursor(CPoint)
{
    SetCursor(Cursor::Hand);
    return true;
}
