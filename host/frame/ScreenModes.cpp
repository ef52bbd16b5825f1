/*
 * Switches the main window between its normal state and two full-screen modes, by command or from
 * the stored setting. The requests meet in SetScreenMode, which keeps the old placement, tells the
 * child windows, sets the bars and then places the frame.
 */
#include "frame/ScreenModes.h"

#include "base/SysParam.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "pages/DocumentMessages.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Frame.h"

namespace
{
constexpr const char* kDisplayMode = "DispMode";

CMainToolBars::FullScreen GetBarsOf(ScreenMode mode)
{
    switch (mode) {
    case ScreenMode::Full: return CMainToolBars::FullScreen::WithBar;
    case ScreenMode::FullAlone: return CMainToolBars::FullScreen::Alone;
    default: return CMainToolBars::FullScreen::No;
    }
}
} // namespace

CScreenModes::CScreenModes(CMainFrame& frame) : frame_(frame)
{
    using Me = CScreenModes;
    // The other workspaces have bars of their own.
    const auto showsPages = [this] {
        return frame_.GetWorkspaces().GetPageTabKind(frame_.GetActiveChildIndex()) == TabKind::Page;
    };
    On(cmd::FullScreen, [this] { Toggle(ScreenMode::Full); }).When(showsPages).Checked(&Me::IsFullScreen);
    On(cmd::FullScreenAlone, [this] { Toggle(ScreenMode::FullAlone); }).When(showsPages);
    On(WM_CHILDACTIVATED, &Me::OnChildActivated);
    // IsFullScreen holds for Full but not for FullAlone, so these three commands are off there;
    // FullAlone ends by its own toggle.
    On(cmd::MinimizeFullScreen, &Me::Minimize).When(&Me::IsFullScreen);
    On(cmd::LeaveFullScreen, [this] { SetScreenMode(ScreenMode::Normal); }).When(&Me::IsFullScreen);
    On(cmd::CloseFullScreen, [this] { PostMessage(frame_.GetSafeHwnd(), WM_CLOSE()); }).When(&Me::IsFullScreen);
}

void CScreenModes::SetScreenMode(ScreenMode mode)
{
    if (mode == mode_) return;
    // Kept only on the way out of Normal. Going from Full to FullAlone would otherwise store the
    // full-screen placement as the one to come back to.
    if (mode_ == ScreenMode::Normal) normal_ = frame_.GetWindowPlacement();
    mode_ = mode;
    SendMessageToDescendants(frame_.GetSafeHwnd(), WM_CANCELMODE());
    frame_.GetColorSet().SetFillsScreen(mode == ScreenMode::FullAlone);
    SendMessageToDescendants(frame_.GetSafeHwnd(), WM_COLORSCHANGED());
    frame_.GetToolBars().SetFullScreen(GetBarsOf(mode));
    const WINDOWPLACEMENT full{ShowState::FullScreen, normal_.normal};
    frame_.SetWindowPlacement(mode == ScreenMode::Normal ? normal_ : full);
}

void CScreenModes::OnChildActivated(int slot)
{
    // The conditions above guard only the commands. A mode that is already on has to end here when
    // a slot beyond the page workspaces becomes active.
    if (slot >= kWorkspaceCount) SetScreenMode(ScreenMode::Normal);
}

void CScreenModes::Minimize() { frame_.SetWindowPlacement({ShowState::Minimized, frame_.GetWindowPlacement().normal}); }

void CScreenModes::SaveDisplayMode() const
{
    CSettingsKey(frame_.GetRegConfig()).Set(kDisplayMode, static_cast<int>(mode_));
}

void CScreenModes::RestoreDisplayMode()
{
    if (!GetSysParam().restoresDisplay) return;
    const auto mode = static_cast<ScreenMode>(frame_.GetRegConfig().GetInt(kDisplayMode));
    // The cast accepts whatever number was stored, so only the two known full-screen values are
    // acted on.
    if (mode == ScreenMode::Full || mode == ScreenMode::FullAlone) SetScreenMode(mode);
}
