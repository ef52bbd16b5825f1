/*
 * Shows the pane's name in a frame that blinks, and leads from a click or the Return key to the
 * wizard. The timer flips isRaised_, from which DrawBody picks the colours of the frame.
 * GetInvitationRect serves drawing, repainting and the test of a click, so the three agree on the
 * place. The second class only draws a message with the name of the missing kind.
 */
#include "panes/UnassignedPaneWnd.h"

#include "draw/ColorSet.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Panes.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CUnassignedPaneWnd> record;

constexpr int kBlinkPeriod = 1000;
constexpr std::array kFallingSizes = {32, 20, 10};
} // namespace

// It has no use for news of the market.
bool CUnassignedPaneWnd::OnCreate()
{
    blink_.Start(kBlinkPeriod);
    return true;
}

void CUnassignedPaneWnd::OnSize(CSize) { FitFontSize(); }

void CUnassignedPaneWnd::FitFontSize()
{
    // In a window 300 wide the text may take 200. If it needs 220 at size 32 and 140 at size 20,
    // size 20 stays. If even the last size is too wide, that one is kept.
    const int room = GetClientRect().Width() * 2 / 3;
    for (const int size : kFallingSizes) {
        fonts_.SetFontSize(size);
        if (fonts_.GetFont(FontKind::Text).GetTextExtent(GetKindName()).cx <= room) break;
    }
    Invalidate();
}

// The text with a character's room around it.
CRect CUnassignedPaneWnd::GetInvitationRect() const
{
    const CFontRef& font = fonts_.GetFont(FontKind::Text);
    const CSize text = font.GetTextExtent(GetKindName());
    const CPoint middle = GetClientRect().CenterPoint();
    // The offset puts the middle of the text on that of the window: in 400 by 300, a text of 100
    // by 20 starts at 150, 140 before the room is added.
    return CRect{0, 0, text.cx, text.cy}
        .Offset(middle - CPoint{text.cx / 2, text.cy / 2})
        .Inflate(2 * font.GetChineseWidth(), font.GetHeight());
}

void CUnassignedPaneWnd::DrawBody(CDC& dc)
{
    const CRect frame = GetInvitationRect();
    const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text).GetFont());
    const CColorText ink(dc, GetColors().GetColor(color::Text));
    const CBkMode ground(dc, TRANSPARENT);
    dc.DrawText(GetKindName(), frame, DT_CENTER | DT_VCENTER | DT_SINGLELINE);

    COLORREF topLeft = GetColors().GetColor(color::HeaderGround);
    COLORREF bottomRight = GetColors().GetColor(color::HeaderLight);
    // Exchanging the two colours is all that a blink changes. The frame is drawn twice, one inside
    // the other, to make it thicker.
    if (!isRaised_) std::swap(topLeft, bottomRight);
    dc.Draw3dRect(frame, topLeft, bottomRight);
    dc.Draw3dRect(frame.Inflate(-1, -1), topLeft, bottomRight);
}

void CUnassignedPaneWnd::Blink()
{
    // While a splitter is dragged the state stays as it is, and the next tick after that goes on
    // from there.
    if (IsSplitterTracking()) return;
    isRaised_ = !isRaised_;
    InvalidateRect(GetInvitationRect());
}

bool CUnassignedPaneWnd::OnSetCursor(CPoint)
{
    // The hand appears only while the wizard can be started; otherwise the cursor is left to the
    // default handling.
    if (!GetPaneFrame()->GetCommandFace(cmd::SetupWizard).IsEnabled()) return false;
    SetCursor(Cursor::Hand);
    return true;
}

// Beside the invitation, the first click into a place only makes it the active one.
void CUnassignedPaneWnd::OnLButtonDown(Keys, CPoint at)
{
    // The test must come before ActivateFrame, which would make this pane the active one and let
    // the first click open the wizard from anywhere.
    if (IsActivePane() || GetInvitationRect().Contains(at)) OpenPaneWizard();
    ActivateFrame();
}

void CUnassignedPaneWnd::OnKeyDown(Key key)
{
    if (key.code == VK_RETURN && IsActivePane()) OpenPaneWizard();
}

// Posted: the wizard ends this window.
void CUnassignedPaneWnd::OpenPaneWizard() { PostMessage(GetPaneFrame()->GetSafeHwnd(), WM_COMMAND(cmd::SetupWizard)); }

void CMissingPaneWnd::DrawBody(CDC& dc)
{
    const CFontRef& font = fonts_.GetFont(FontKind::Text);
    const CDCFontSelector selector(dc, font.GetFont());
    const CColorText ink(dc, GetColors().GetColor(color::Text));
    const CBkMode ground(dc, TRANSPARENT);
    dc.DrawText(Format(text::PaneKindMissing, GetKindName()),
                GetClientRect().Inflate(-font.GetHeight(), 0),
                DT_CENTER | DT_VCENTER | DT_WORDBREAK);
}
