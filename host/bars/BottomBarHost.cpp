/*
 * Docks a strip at the bottom of a frame and fits a held window into it, with a margin around. The
 * holder sets the height, the frame asks for it in CalcFixedLayout, and the resulting size comes
 * back through OnSize to the held window. Create must come first, as it sets held_.
 */
#include "bars/BottomBarHost.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "ui/DC.h"

namespace
{
constexpr int kMargin = 2;
}

CBottomBarHost::CBottomBarHost() { On(WM_COLORSCHANGED, &CBottomBarHost::OnColorsChanged); }
CBottomBarHost::~CBottomBarHost() { DestroyWindow(); }

bool CBottomBarHost::Create(CFrameWnd& frame, int id, const CString& title, CWnd& held, int heldId)
{
    held_ = &held;
    if (!CWnd::Create({.parent = &frame, .id = id, .title = title, .style = WS_CHILD}) ||
        !held.Create({.parent = this, .id = heldId, .style = WS_CHILD | WS_VISIBLE}))
        return false;
    frame.AddBar(*this, Side::Bottom);
    ShowBar(false);
    return true;
}

void CBottomBarHost::SetHeldHeight(int height)
{
    // The frame lays out its bars again only when the height has really changed, and not before
    // the bar belongs to a frame.
    if (std::exchange(height_, height) != height && GetFrame()) GetFrame()->RecalcLayout();
}

void CBottomBarHost::ShowBar(bool show)
{
    if (GetFrame()) GetFrame()->ShowControlBar(*this, show);
}

CSize CBottomBarHost::CalcFixedLayout(bool) const
{
    return {GetFrame() ? GetFrame()->GetClientRect().Width() : 0, height_ + 2 * kMargin};
}

void CBottomBarHost::OnSize(CSize) { held_->MoveWindow(GetClientRect().Inflate(-kMargin, -kMargin)); }

void CBottomBarHost::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::InactiveBorder));
}
