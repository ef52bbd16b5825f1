/*
 * Turns clicks outside the dialog into changes of the page behind it. OnInitDialog brings the
 * active place into the group and captures the mouse; HitTest then finds the place under the
 * pointer, for the cursor as well as for a click. A place that joins takes over what the active
 * pane shows.
 */
#include "pages/SyncPanesDlg.h"

#include "draw/ColorSet.h"
#include "model/Page.h"
#include "pages/PageViewWnd.h"
#include "panes/OwnerColors.h"
#include "panes/PaneFrame.h"
#include "resources/dialogs/Pages.h"
#include "resources/pictures/Cursors.h"

namespace
{
constexpr int kLastCursor = 2; // of those for black, blue and white ground
}

CSyncPanesDlg::CSyncPanesDlg(CPageViewWnd& view, int group)
    : CDialog(dialog::LinkPanes::Id, &view), view_(&view), group_(group)
{
}

bool CSyncPanesDlg::OnInitDialog()
{
    CPaneFrame& active = *view_->GetActivePaneFrame();
    if (active.GetCurrentPaneDescriptor()->syncID != group_) SetGroup(active);
    // With the capture, moves and clicks over the main window arrive here, in client coordinates
    // of this dialog, which can be negative.
    SetCapture();
    return true;
}

CPaneFrame* CSyncPanesDlg::HitTest(CPoint at) const
{
    if (!view_ || GetClientRect().Contains(at)) return nullptr;
    for (CPaneFrame* const frame : view_->GetPaneFrames()) {
        if (frame->GetWindowRect().Contains(ClientToScreen(at))) return frame;
    }
    return nullptr;
}

void CSyncPanesDlg::OnMouseMove(Keys keys, CPoint at)
{
    if (GetClientRect().Contains(at)) {
        SetCursor(Cursor::Arrow);
        CDialog::OnMouseMove(keys, at);
    } else if (const CPaneFrame* const frame = HitTest(at)) {
        // The cursors follow one another by kind of ground. A kind above 2 uses the last one: kind
        // 4 gives MovePanes + 2.
        SetCursor(CursorId{cursor::MovePanes.value + std::min(GetOwnerColorSet(*frame).GetKind(), kLastCursor)});
    } else {
        SetCursor(Cursor::No);
    }
}

void CSyncPanesDlg::OnLButtonDown(Keys keys, CPoint at)
{
    if (GetClientRect().Contains(at)) return CDialog::OnLButtonDown(keys, at);
    if (CPaneFrame* const frame = HitTest(at)) JoinPane(*frame);
    SetForegroundWindow(); // the click has given the keyboard to the main window
}

void CSyncPanesDlg::SetGroup(CPaneFrame& frame) const
{
    // Every tab of the place gets the group, so switching tabs does not leave it.
    for (const Owned<CPaneDescriptor>& tab : frame.GetPlace().tabs)
        tab->syncID = group_;
    frame.Invalidate();
}

void CSyncPanesDlg::JoinPane(CPaneFrame& frame) const
{
    if (frame.GetCurrentPaneDescriptor()->syncID == group_) return;
    SetGroup(frame);
    if (const CModeData* const settings = view_->GetActivePaneWnd()->GetCurrentModeData())
        view_->ShowSameAs(frame, *settings);
}
