#include "panes/MsgWnd.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CMsgWnd> record;
} // namespace

CMsgWnd::CMsgWnd() { On(WM_COLORSCHANGED, &CMsgWnd::OnColorsChanged); }

CMsgWnd::~CMsgWnd() { DestroyWindow(); }

bool CMsgWnd::Create(CWnd& parent) { return CWnd::Create({.parent = &parent, .id = kID, .style = WS_CHILD}); }

void CMsgWnd::SetText(const CString& text)
{
    if (std::exchange(text_, text) != text) Invalidate();
}

void CMsgWnd::ShowMsg(bool show)
{
    ShowWindow(show);
    if (show) BringWindowToTop();
}

void CMsgWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::Ground));
    dc.SelectObject(fonts_.GetFont(FontKind::Text).GetFont());
    dc.SetTextColor(colors.GetColor(color::Text));
    dc.DrawText(text_, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}
