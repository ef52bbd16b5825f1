// Docking panes without the mouse: the way from one to the next, their menu and their size.
#include "ui/inside/DockingParts.h"

#include "ui/Frame.h"
#include "ui/Menu.h"
#include "ui/ReportTexts.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"

namespace
{
constexpr int kF6 = VK_F1 + 5, kF7 = VK_F1 + 6;
constexpr int kSizeStep = 24;
constexpr std::pair<DockSide, TextId> kEdges[] = {{DockSide::Left, framework::DockLeft},
                                                  {DockSide::Right, framework::DockRight},
                                                  {DockSide::Top, framework::DockTop},
                                                  {DockSide::Bottom, framework::DockBottom}};

// Searches depth first and answers with the window itself if it is a tab stop. A hidden or
// disabled window cuts off everything within it, since the keyboard could not go there.
CWnd* FindTabStop(CWnd& window)
{
    if (!window.IsWindowVisible() || !window.IsWindowEnabled()) return nullptr;
    if (window.IsTabStop()) return &window;
    for (CWnd* const child : window.GetChildren()) {
        if (CWnd* const stop = FindTabStop(*child)) return stop;
    }
    return nullptr;
}
} // namespace

void GiveKeyboard(CWnd& window)
{
    if (GetActiveWindow() != window.GetTopLevel()) window.GetTopLevel()->SetForegroundWindow();
    window.SetFocus();
}

bool CXTPDockingPane::PreTranslateMessage(const Msg& msg)
{
    if (const auto* const pressed = msg.Get(WM_KEYDOWN)) {
        const Key key = std::get<0>(*pressed);
        if (key.code == kF7 && key.held.control) return ShowMenu(ClientToScreen({0, GetCaptionRect().bottom})), true;
        if ((key.code == VK_PRIOR || key.code == VK_NEXT) && key.held.alt)
            return manager_->Grow(*this, key.code == VK_PRIOR ? kSizeStep : -kSizeStep), true;
        // Escape needs somewhere to go. While the host's own room is hidden and this pane did not
        // slide out, the key goes on to the manager like any other.
        const bool isBesideMore = manager_->slid_ == this || !manager_->hidesClient_;
        if (key.code == VK_ESCAPE && isBesideMore) {
            if (manager_->LeavePanes()) BringForward(*manager_->GetParent());
            else TellOfEscape(*this);
            return true;
        }
    }
    return manager_->PreTranslateMessage(msg);
}

// A key means the same as where the pane is docked, as those that open the frame's menus do.
bool CXTPDockingPaneManager::FloatingWnd::PreTranslateMessage(const Msg& msg)
{
    CWnd* const frame = CFrameWnd::Of(pane_);
    return frame && frame->PreTranslateMessage(msg);
}

void CXTPDockingPane::OnContextMenu(CPoint onScreen)
{
    if (GetCaptionRect().Contains(ScreenToClient(onScreen))) ShowMenu(onScreen);
    else CWnd::OnContextMenu(onScreen);
}

// What its buttons do, and the edges that it could be dragged to.
void CXTPDockingPane::ShowMenu(CPoint onScreen)
{
    // GetButtons starts at the right edge. Turned round, the entries follow the caption from left
    // to right, with the close button, if there is one, at the end.
    std::vector<Button> buttons = GetButtons();
    std::ranges::reverse(buttons);
    // Edges take the first four numbers and buttons those after them: first + 5 is buttons[1]. An
    // edge that CanDock refuses leaves its number unused, so the others keep theirs.
    const int firstButton = kMenuChoices.first + static_cast<int>(std::size(kEdges));
    CMenu menu;
    for (int edge = 0; edge < std::ssize(kEdges) && !GetCaptionRect().IsEmpty(); ++edge) {
        if (manager_->CanDock(*this, kEdges[edge].first, nullptr))
            menu.Append(kEdges[edge].second, {kMenuChoices.first + edge});
    }
    menu.AppendSeparator();
    for (int index = 0; index < std::ssize(buttons); ++index) {
        if (!buttons[index].rect.IsEmpty()) menu.Append(EscapeMenuText(buttons[index].tip), {firstButton + index});
    }
    if (menu.IsEmpty()) return;

    // Messages go on while the menu waits for the user, and the chosen command may end the pane
    // too, so self is asked after both.
    const WndPtr<CXTPDockingPane> self(this);
    const std::optional<CommandId> chosen = menu.ChooseFromPopupMenu(onScreen, *this);
    if (!self || !chosen) return;
    if (chosen->value >= firstButton) Press(buttons[chosen->value - firstButton].command);
    else manager_->MoveToEdge(*this, kEdges[chosen->value - kMenuChoices.first].first);
    if (!self || !GetSafeHwnd()) return;
    if (IsWindowVisible()) TakeKeyboard();
    else manager_->LeavePanes();
}

// Content that knows where he begins hands it on.
void CXTPDockingPane::TakeKeyboard()
{
    if (HoldsFocus(*this)) return;
    CWnd& content = content_ ? *content_.get() : *this;
    // The content gets the focus first. If it still has it afterwards, it passed it to none of its
    // children, and the first tab stop in the pane takes it.
    GiveKeyboard(content);
    if (CWnd* const stop = content.HasFocus() ? FindTabStop(*this) : nullptr) GiveKeyboard(*stop);
}

bool CXTPDockingPaneManager::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || !GetSafeHwnd()) return false;
    const Key key = std::get<0>(*pressed);
    // EnterNextPane moves the focus, so it has to come after the checks of the key. If no pane is
    // open it answers false, and the key goes on to others.
    if (key.code != kF6 || !key.held.control || !EnterNextPane(key.held.shift)) return false;
    if (CWnd* const focus = GetFocus()) TellOfTurn(*focus);
    return true;
}

std::vector<CXTPDockingPaneManager*> CXTPDockingPaneManager::GetManagersOfHost() const
{
    std::vector<CXTPDockingPaneManager*> managers;
    for (CWnd* const child : GetParent()->GetChildren()) {
        if (auto* const manager = dynamic_cast<CXTPDockingPaneManager*>(child)) managers.push_back(manager);
    }
    return managers;
}

// After the last one comes the host's own room. One that waits for a dialog would lead him into that.
bool CXTPDockingPaneManager::EnterNextPane(bool backwards)
{
    std::vector<CXTPDockingPane*> round;
    for (CXTPDockingPaneManager* const manager : GetManagersOfHost()) {
        for (const auto& pane : manager->panes_) {
            if (!pane->IsClosed() && pane->IsWindowEnabled()) round.push_back(pane.get());
        }
    }
    if (round.empty()) return false;
    // Turned round, the list serves both directions with the same step forward: from B in A, B, C
    // he gets to A.
    if (backwards) std::ranges::reverse(round);
    auto next = std::ranges::find_if(round, [](const CXTPDockingPane* pane) { return HoldsFocus(*pane); });
    if (next == round.end()) {
        // He enters from outside. Which manager's LeavePanes will run later is not known yet, so
        // all of them remember the window.
        for (CXTPDockingPaneManager* const manager : GetManagersOfHost())
            manager->cameFrom_ = GetFocus();
        next = round.begin();
    } else if (++next == round.end()) {
        if (!hidesClient_) return BringForward(*GetParent()), LeavePanes(), true;
        next = round.begin();
    }

    CXTPDockingPane& pane = **next;
    // A pane behind another tab or in a strip has to be brought out first. If the host refuses,
    // the keyboard stays where it is, and the key still counts as used.
    if (!pane.IsWindowVisible()) {
        pane.manager_->ShowPane(pane);
        if (pane.manager_->Tell(pane, pane.IsHidden() ? PaneAction::Expanded : PaneAction::Activated)) return true;
    }
    BringForward(pane);
    pane.TakeKeyboard();
    return true;
}

bool CXTPDockingPaneManager::LeavePanes()
{
    Slide(nullptr);
    const WndPtr<CWnd> before = std::exchange(cameFrom_, WndPtr<CWnd>());
    const bool comesBack = before && before->IsWindowVisible();
    GiveKeyboard(comesBack ? *before.get() : *GetParent());
    return comesBack;
}

void CXTPDockingPaneManager::MoveToEdge(CXTPDockingPane& pane, DockSide side)
{
    if (Tell(pane, PaneAction::Docking)) return;
    // A pane that was large elsewhere must not swallow the host: with 1000 across, one of 700
    // becomes 500. This comes before DockPane, so that it is docked with the new size.
    int& thickness = Across(pane.size_, side);
    thickness = std::min(thickness, Across(area_.Size(), side) / 2);
    DockPane(pane, side);
    Tell(pane, PaneAction::Docked);
}

void CXTPDockingPaneManager::Grow(CXTPDockingPane& pane, int by)
{
    // Both directions change by the same step, within the track sizes: with a least width of 90,
    // 100 less 24 stops at 90. std::clamp requires that the upper limit is not below the lower
    // one, which std::max ensures.
    const CSize now = pane.GetClientRect().Size();
    const CSize size{std::clamp(now.cx + by, pane.least_.cx, std::max(pane.least_.cx, pane.most_.cx)),
                     std::clamp(now.cy + by, pane.least_.cy, std::max(pane.least_.cy, pane.most_.cy))};
    if (!pane.IsFloating()) return SetPaneSize(pane, size);
    // The floating window is larger than its pane by the border, so it grows by the difference
    // instead of taking the size. Its upper left corner stays.
    CRect rect = pane.GetParent()->GetWindowRect();
    rect.right += size.cx - now.cx;
    rect.bottom += size.cy - now.cy;
    FloatPane(pane, rect);
}
