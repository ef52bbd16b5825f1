#include "frame/MainToolBars.h"

#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "frame/UsableMenu.h"
#include "resources/Commands.h"
#include "resources/Menus.h"

namespace
{
constexpr const char* kBarState = "BarState";
} // namespace

CMainToolBars::CMainToolBars(CMainFrame& frame) : frame_(frame)
{
    using Me = CMainToolBars;
    On(cmd::ShowStandardBar, &Me::ToggleStandardBar).Checked(&Me::ShowsStandardBar);
}

CMainToolBars::~CMainToolBars() = default;

bool CMainToolBars::Create()
{
    if (!standard_.Create(frame_, toolbar::Standard.value, LoadString(toolbar::Standard.value))) return false;
    frame_.AddBar(standard_, CControlBar::Side::Top);
    frame_.ShowControlBar(standard_, false);
    return true;
}

void CMainToolBars::Rebuild() { standard_.SetButtons(GetUsableButtons(toolbar::Standard, frame_)); }

void CMainToolBars::Show(bool show)
{
    if (show == areShown_) return;
    const CFrameWnd::LayoutPause pause(frame_);
    SaveState();
    areShown_ = show;
    frame_.ShowControlBar(standard_, show);
    if (show) frame_.SetBarState(GetUserSettings("Setting").GetText(kBarState));
}

void CMainToolBars::SaveState() const
{
    if (areShown_) GetUserSettings("Setting").Set(kBarState, frame_.GetBarState());
}

void CMainToolBars::ToggleStandardBar() { frame_.ShowControlBar(standard_, !standard_.IsShown()); }
