/*
 * Draws the windows that docking is made of and turns the mouse into requests to the manager. A
 * pane works out its buttons and tabs anew from its state when it paints, is hit or is pressed, so
 * picture and reaction agree. A press is kept in pressed_ until the capture ends: released over
 * the same button it goes to Press, and pulled away by the caption it becomes a drag that the
 * manager carries on. Strips take their tabs from the manager's panes, and splitters change a
 * node's size and have the manager lay out again. Panes reach host and layout through manager_,
 * which has to be set first.
 */
#include "ui/inside/DockingParts.h"

#include "ui/DC.h"
#include "ui/ReportTexts.h"
#include "ui/SystemColors.h"
#include "ui/ToolTip.h"
#include "ui/Topmost.h"
#include "ui/inside/Presses.h"
#include "ui/inside/Visits.h"

namespace
{
constexpr int kTabHeight = 20;
constexpr int kTabMargin = 8;
constexpr int kDragStart = 5;
constexpr int kCaption = -1; // pressed in place of a button
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;

int MeasureTab(const CWnd& pane) { return GetTextExtent(CFont(), pane.GetWindowText()).cx + 2 * kTabMargin; }

void DrawTab(CDC& dc, const CRect& rect, bool isFront)
{
    dc.FillSolidRect(rect, GetSysColor(isFront ? COLOR_WINDOW : COLOR_BTNFACE));
    dc.FrameRect(rect, CBrush{GetSysColor(COLOR_BTNSHADOW)});
    dc.SetTextColor(GetSysColor(COLOR_BTNTEXT));
}
} // namespace

CXTPDockingPane::CXTPDockingPane() = default;
CXTPDockingPane::~CXTPDockingPane() = default;

void CXTPDockingPane::Attach(CWnd& content)
{
    Detach();
    content_ = &content;
    content.SetParent(*this);
    // Placed before it is shown, so that a hidden window does not appear for a moment at its old
    // spot.
    PlaceContent();
    content.ShowWindow(true);
}

void CXTPDockingPane::Detach()
{
    // content_ is empty before the window moves, so a layout meanwhile leaves it alone. The window
    // ends up hidden in the host, where the end of the pane does not take it along.
    CWnd* const content = std::exchange(content_, nullptr).get();
    if (!content) return;
    content->ShowWindow(false);
    content->SetParent(*manager_->GetParent());
}

// What is attached speaks to the host, as if it were still its child.
bool CXTPDockingPane::WindowProc(const Msg& msg)
{
    if (CWnd::WindowProc(msg)) return true;
    if (!msg.control || !manager_->GetParent()) return false;
    message::Deliver(manager_->GetParent()->GetSafeHwnd(), msg);
    return true;
}

void CXTPDockingPane::OnCommand(CommandId id)
{
    if (!ExecuteCommand(id) && manager_->GetParent()) SendMessage(manager_->GetParent()->GetSafeHwnd(), WM_COMMAND(id));
}

void CXTPDockingPane::SetWindowText(const CString& title)
{
    CWnd::SetWindowText(title);
    if (IsFloating()) GetParent()->SetWindowText(title);
    Invalidate();
}

void CXTPDockingPane::SetOptions(unsigned options)
{
    options_ = options;
    PlaceContent();
}

void CXTPDockingPane::SetTrackSizes(CSize least, CSize most)
{
    least_ = least;
    most_ = most;
    if (IsWindowVisible()) manager_->Relayout();
}

void CXTPDockingPane::AddCaptionButton(CommandId command, const CBitmap& picture, const CString& tip)
{
    ownButtons_.push_back({command, picture, tip});
    Invalidate();
}

CRect CXTPDockingPane::GetCaptionRect() const
{
    // A floating pane keeps its caption even with NoCaption, as he drags and docks it by that. A
    // height of 0 makes the rectangle empty, which the callers take for no caption.
    return {0, 0, GetClientRect().right, options_ & NoCaption && !IsFloating() ? 0 : kCaptionHeight};
}

CRect CXTPDockingPane::GetTabRect(const CXTPDockingPane& tab) const
{
    const CRect all = GetClientRect();
    int left = 0;
    for (const CXTPDockingPane* const each : tabs_) {
        // A tab gets at most an equal share of the width and overlaps the one before by a pixel,
        // so that they share a border: in 300 pixels, three tabs that need 66, 120 and 50 stand at
        // 0 to 66, 65 to 165 and 164 to 214. A pane without company has no tab.
        const int width = std::min(MeasureTab(*each), all.Width() / static_cast<int>(tabs_.size()));
        if (each == &tab && tabs_.size() > 1) return {left, all.bottom - kTabHeight, left + width, all.bottom};
        left += width - 1;
    }
    return {};
}

void CXTPDockingPane::PlaceContent()
{
    const CRect all = GetClientRect();
    if (content_)
        content_->MoveWindow({0, GetCaptionRect().bottom, all.right, all.bottom - GetTabRect(*this).Height()});
    Invalidate();
}

std::vector<CXTPDockingPane::Button> CXTPDockingPane::GetButtons() const
{
    std::vector<Button> buttons;
    if (!(options_ & NoClose)) buttons.push_back({kCloseButton, {}, framework::ClosePane});
    // The pin's command has two meanings: hiding at an edge while docked, and staying above other
    // windows while floating. The two conditions exclude each other, so there is at most one such
    // button.
    if (!(options_ & NoHide) && !IsFloating())
        buttons.push_back({kPinButton, {}, IsHidden() ? framework::PinPane : framework::HidePane});
    if ((options_ & StaysInSight) && IsFloating())
        buttons.push_back({kPinButton, {}, isPinned_ ? framework::UnpinWindow : framework::PinWindow});
    // While the pane floats this button is its way back, so NoFloat does not take it away.
    if (!(options_ & NoFloat) || IsFloating())
        buttons.push_back({kFloatButton, {}, IsFloating() ? framework::DockPane : framework::FloatPane});
    buttons.insert(buttons.end(), ownButtons_.begin(), ownButtons_.end());
    CRect room = GetCaptionRect();
    for (Button& button : buttons)
        button.rect = CutOff(room, DockSide::Right, kCaptionHeight);
    return buttons;
}

CRect CXTPDockingPane::GetButtonRect(CommandId command) const
{
    for (const Button& button : GetButtons()) {
        if (button.command.value == command.value) return button.rect;
    }
    return {};
}

void CXTPDockingPane::OnPaint()
{
    CPaintDC dc(*this);
    dc.SetBkMode(TRANSPARENT);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    for (const CXTPDockingPane* const tab : tabs_) {
        DrawTab(dc, GetTabRect(*tab), tab == this);
        dc.DrawText(tab->GetWindowText(), GetTabRect(*tab).Inflate(-2, 0), kOneLine | DT_CENTER);
    }
    CRect title = GetCaptionRect();
    if (title.IsEmpty()) return;
    dc.FillSolidRect(title, GetSysColor(COLOR_INACTIVECAPTION));
    for (const Button& button : GetButtons()) {
        // Signs and pictures are light, so what lies below the mouse becomes darker.
        if (button.command.value == hot_)
            dc.FillSolidRect(button.rect.Inflate(-1, -1), GetSysColor(COLOR_ACTIVECAPTION));
        DrawSign(dc, button);
        title.right = button.rect.left;
    }
    dc.SetTextColor(GetSysColor(COLOR_CAPTIONTEXT));
    dc.DrawText(GetWindowText(), title.Inflate(-6, 0), kOneLine);
}

void CXTPDockingPane::DrawSign(CDC& dc, const Button& button) const
{
    const CPoint middle = button.rect.CenterPoint();
    const CBrush ink{GetSysColor(COLOR_CAPTIONTEXT)};
    const auto frame = [&](CRect part) {
        // A quarter turn about the middle lays the pin on its side for a hidden or unpinned pane:
        // {-2, -5, 3, 2} becomes {-2, -2, 5, 3}.
        if (button.command.value == kPinButton.value && (IsFloating() ? !isPinned_ : IsHidden()))
            part = {-part.bottom, part.left, -part.top, part.right};
        dc.FrameRect(part.Offset(middle), ink);
    };
    if (const CSize size = button.picture.GetSize(); size.cx > 0) {
        dc.DrawBitmap(middle - CPoint{size.cx / 2, size.cy / 2}, button.picture);
    } else if (button.command.value == kCloseButton.value) {
        for (int step = -3; step <= 3; ++step)
            frame({step - 1, step, step + 1, step + 1}), frame({step - 1, -step, step + 1, 1 - step});
    } else if (button.command.value == kPinButton.value) {
        frame({-2, -5, 3, 2}), frame({-4, 1, 5, 2}), frame({0, 2, 1, 6});
    } else {
        frame({-4, -4, 5, 5}), frame({-4, -4, 5, -2});
    }
}

void CXTPDockingPane::SetHot(int command)
{
    if (std::exchange(hot_, command) != command) InvalidateRect(GetCaptionRect());
}

void CXTPDockingPane::OnLButtonDown(Keys keys, CPoint at)
{
    for (CXTPDockingPane* const tab : std::vector(tabs_)) {
        if (tab == this || !GetTabRect(*tab).Contains(at)) continue;
        manager_->ShowPane(*tab);
        manager_->Tell(*tab, PaneAction::Activated);
        return;
    }
    if (!GetCaptionRect().Contains(at) && !GetTabRect(*this).Contains(at)) return;
    // A press can come without a move before it, so what lies under the mouse is found anew. The
    // capture then brings moves and the release from outside the pane too.
    OnMouseMove(keys, at);
    SetCapture();
    pressed_ = hot_ ? hot_ : kCaption;
    grabbed_ = at;
}

void CXTPDockingPane::OnMouseMove(Keys keys, CPoint at)
{
    const std::vector<Button> buttons = GetButtons();
    const auto pointed = std::ranges::find_if(buttons, [at](const Button& button) { return button.rect.Contains(at); });
    SetHot(pointed == buttons.end() ? 0 : pointed->command.value);
    // Both distances together count: 3 across and 2 down begin a drag, 3 and 1 don't.
    if (pressed_ != kCaption || std::abs(at.x - grabbed_.x) + std::abs(at.y - grabbed_.y) < kDragStart) return;
    // Turned into screen coordinates before BeginDrag, which may move this pane.
    const CPoint held = ClientToScreen(grabbed_), now = ClientToScreen(at);
    const WndPtr<CXTPDockingPaneManager> manager(manager_);
    // The loss of the capture clears pressed_, so the same press can't begin a second drag.
    ReleaseCapture();
    manager->BeginDrag(*this, held);
    if (manager) manager->OnMouseMove(keys, manager->ScreenToClient(now));
}

void CXTPDockingPane::OnLButtonUp(Keys, CPoint at)
{
    // Copied first, because ReleaseCapture leads to OnCaptureLost, which sets pressed_ to 0. A
    // press on the bare caption matches no button, so its rectangle is empty and nothing happens.
    const CommandId pressed{pressed_};
    ReleaseCapture();
    if (GetButtonRect(pressed).Contains(at)) Press(pressed);
}

void CXTPDockingPane::OnLButtonDblClk(Keys keys, CPoint at)
{
    OnMouseMove(keys, at); // the press before may have been for the button below it
    // Windows sends a double click in place of the second press, so on a button or a tab it has to
    // act as one. Otherwise every other one of his quick clicks would be lost.
    if (hot_ || !GetCaptionRect().Contains(at)) OnLButtonDown(keys, at);
    else Press(kFloatButton);
}

void CXTPDockingPane::Press(CommandId command)
{
    // The menu and the double click come here as well, and the options or a changed state may have
    // left no such button.
    if (GetButtonRect(command).IsEmpty()) return;
    SetHot(0);
    if (command.value == kCloseButton.value) manager_->Change(*this, State::Closed);
    else if (command.value == kPinButton.value && IsFloating()) SetPinned(!isPinned_);
    else if (command.value == kPinButton.value) manager_->Change(*this, IsHidden() ? State::Docked : State::Hidden);
    else if (command.value == kFloatButton.value)
        manager_->Change(*this, IsFloating() ? State::Docked : State::Floating);
    else OnCommand(command);
}

// That hides it for a moment, in which the desktop leads him elsewhere. He goes on where he was before his click.
void CXTPDockingPane::SetPinned(bool isPinned)
{
    isPinned_ = isPinned;
    CWnd* const floating = GetTopLevel();
    CWnd* const before = FromHandle(Visits::Get().FindBefore(floating->GetSafeHwnd()));
    const bool wasActive = GetActiveWindow() == floating;
    KeepInSight(*floating, isPinned);
    if (wasActive) (before ? before : floating)->SetForegroundWindow();
    if (before) Presses::Get().OnUntaken();
    Invalidate();
}

bool CXTPDockingPane::OnSetCursor(CPoint)
{
    SetCursor(Cursor::Arrow);
    return true;
}

std::optional<ToolTip> CXTPDockingPane::OnToolHitTest(CPoint at)
{
    for (const Button& button : GetButtons()) {
        if (button.rect.Contains(at)) return ToolTip{button.rect, button.tip};
    }
    return {};
}

bool CXTPDockingPaneManager::Splitter::OnSetCursor(CPoint)
{
    SetCursor(IsBeside(node_.side) ? Cursor::SizeWidth : Cursor::SizeHeight);
    return true;
}

void CXTPDockingPaneManager::Splitter::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
}

void CXTPDockingPaneManager::Splitter::OnLButtonDown(Keys, CPoint at)
{
    SetCapture();
    // Kept in screen coordinates, since the splitter itself moves with the layout while it is
    // dragged.
    grabbed_ = ClientToScreen(at);
    from_ = node_.placed;
}

void CXTPDockingPaneManager::Splitter::OnMouseMove(Keys, CPoint at)
{
    if (!HasCapture()) return;
    const CPoint by = ClientToScreen(at) - grabbed_;
    const int outwards = node_.side == DockSide::Left || node_.side == DockSide::Top ? 1 : -1;
    // Reckoned from the start of the drag, not from the last move. At the right and the bottom the
    // direction is reversed: a pane of 200 at the right, with the mouse 30 further right, becomes
    // 170.
    node_.size = from_ + outwards * Across(CSize{by.x, by.y}, node_.side);
    manager_.Relayout();
    // The layout may grant less than the mouse asked for. What it granted is kept, also for the
    // panes behind the front tab.
    node_.size = node_.placed;
    for (CXTPDockingPane* const pane : node_.docked->tabs)
        Across(pane->size_, node_.side) = node_.placed;
}

// Tabs lie along the strip from 2 on, with gaps of 2: lengths of 60 and 80 take 2 to 62 and 64 to
// 144. Painting and clicks both ask here, so they agree.
std::vector<std::pair<CXTPDockingPane*, CRect>> CXTPDockingPaneManager::HiddenStrip::GetTabs() const
{
    std::vector<std::pair<CXTPDockingPane*, CRect>> tabs;
    int from = 2;
    for (const auto& pane : manager_.panes_) {
        if (!pane->IsHidden() || pane->GetDirection() != side_) continue;
        const int to = from + MeasureTab(*pane);
        tabs.emplace_back(pane.get(),
                          IsBeside(side_) ? CRect{1, from, kThickness - 1, to} : CRect{from, 1, to, kThickness - 1});
        from = to + 2;
    }
    return tabs;
}

void CXTPDockingPaneManager::HiddenStrip::OnPaint()
{
    CPaintDC dc(*this);
    dc.SetBkMode(TRANSPARENT);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    // GDI counts escapement in tenths of a degree, so the titles at the left and right edges run
    // downwards. Their text therefore begins at the upper right corner of the tab.
    const CDCFontSelector font(dc, IsBeside(side_) ? CFont({.escapement = 2700}) : CFont());
    for (const auto& [pane, rect] : GetTabs()) {
        DrawTab(dc, rect, true);
        if (IsBeside(side_)) dc.TextOut({rect.right - 2, rect.top + kTabMargin}, pane->GetWindowText());
        else dc.DrawText(pane->GetWindowText(), rect, kOneLine | DT_CENTER);
    }
}

void CXTPDockingPaneManager::HiddenStrip::OnLButtonDown(Keys, CPoint at)
{
    for (const auto& [pane, rect] : GetTabs()) {
        if (!rect.Contains(at)) continue;
        // A click on the tab of the pane that is out sends it back, and then there is nothing to
        // tell.
        manager_.Slide(manager_.slid_ == pane ? nullptr : pane);
        if (manager_.slid_) manager_.Tell(*pane, PaneAction::Expanded);
        return;
    }
}

void CXTPDockingPaneManager::FloatingWnd::OnSize(CSize)
{
    // A size can arrive while the pane is not a child of this window, and then its place is not
    // changed from here.
    if (pane_.GetParent() == this)
        pane_.MoveWindow(GetClientRect().Inflate(-CFrameDrag::kBorder, -CFrameDrag::kBorder));
    Invalidate();
}

void CXTPDockingPaneManager::FloatingWnd::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_INACTIVECAPTION));
    dc.FrameRect(GetClientRect(), CBrush{GetSysColor(COLOR_3DDKSHADOW)});
}

bool CXTPDockingPaneManager::FloatingWnd::OnSetCursor(CPoint at)
{
    CFrameDrag::SetBorderCursor(*this, at);
    return true;
}

void CXTPDockingPaneManager::FloatingWnd::OnLButtonDown(Keys, CPoint at)
{
    SetCapture();
    drag_.Begin(*this, at, {pane_.least_.cx + 2 * CFrameDrag::kBorder, pane_.least_.cy + 2 * CFrameDrag::kBorder});
}

void CXTPDockingPaneManager::Preview::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_HIGHLIGHT));
    dc.FillSolidRect(GetClientRect().Inflate(-2, -2), GetSysColor(COLOR_INACTIVECAPTION));
}
