#include "frame/MainFrame.h"

#include "frame/FrameMgr.h"
#include "resources/Commands.h"
#include "resources/Texts.h"

namespace
{
CString GetStateText(ConnectState state)
{
    switch (state) {
    case ConnectState::LoggedOut: return text::LoggedOut;
    case ConnectState::LoggingIn: return text::LoggingIn;
    case ConnectState::LoggedIn: return text::LoggedIn;
    case ConnectState::DataConnected: return text::Online;
    case ConnectState::DataConnecting: return text::Connecting;
    case ConnectState::DataLost: return text::Offline;
    }
    return {};
}
} // namespace

bool CMainFrame::CreateOn(const CRect& workArea)
{
    if (!Create({.rect = workArea})) return false;
    ShowConnectionState();
    ShowWindow(true);
    return true;
}

bool CMainFrame::OnCreate()
{
    const CString caption(text::Login);
    return login_.Create(*this, {.kind = ControlKind::Button, .id = cmd::Login.value, .text = caption});
}

// What the frame does not do itself concerns the whole program.
std::vector<CCmdTarget*> CMainFrame::GetSubTargets()
{
    std::vector<CCmdTarget*> targets = CMDIFrameWnd::GetSubTargets();
    targets.push_back(&manager_);
    return targets;
}

void CMainFrame::OnLayout(const CRect& middle)
{
    constexpr CSize kHalf{60, 16};
    CMDIFrameWnd::OnLayout(middle);
    const CPoint center = middle.CenterPoint();
    login_.MoveWindow({center.x - kHalf.cx, center.y - kHalf.cy, center.x + kHalf.cx, center.y + kHalf.cy});
}

void CMainFrame::ShowConnectionState()
{
    const ConnectState state = manager_.GetConnectionState();
    SetWindowText(CString(text::ApplicationTitle) + " - " + GetStateText(state));
    login_.ShowWindow(state == ConnectState::LoggedOut);
}

void CMainFrame::OnDestroy()
{
    CMDIFrameWnd::OnDestroy();
    manager_.RemoveMainFrame(*this);
}
