#include "frame/MainFrame.h"

#include "frame/AboutDlg.h"
#include "frame/FrameMgr.h"
#include "frame/LinkOpener.h"
#include "frame/Workspaces.h"
#include "resources/Commands.h"
#include "resources/Dialogs.h"
#include "resources/Menus.h"
#include "resources/Texts.h"
#include "services/KywMgr.h"
#include "ui/MessageBox.h"

namespace
{
// What a customer can do before the login: log in, set up the network, close the window.
constexpr CommandId kBeforeLogin[] = {cmd::Login, cmd::NetworkSettings, cmd::CloseWindow};

// With several main windows: this one, or all?
class CCloseChoiceDlg : public CDialog
{
    using Item = dialog::CloseChoice;

public:
    explicit CCloseChoiceDlg(CWnd* owner) : CDialog(Item::Id, owner) {}
    bool ClosesAll() const { return choice_ == 1; }

protected:
    void DoDataExchange(CDataExchange& dx) override { dx(Item::ThisProgram, choice_); }

private:
    int choice_ = 0;
};

bool IsEditing()
{
    CWnd* const focus = GetFocus();
    return dynamic_cast<CEdit*>(focus) || dynamic_cast<CComboBox*>(focus);
}
} // namespace

CMainFrame::CMainFrame(CFrameMgr& manager)
    : manager_(manager), workspaces_(std::make_unique<CWorkspaces>(*this)),
      links_(std::make_unique<CLinkOpener>(*this)), topLinks_(cmd::OpenTopMenuLink)
{
    using Me = CMainFrame;
    On(cmd::OpenTopMenuLink, &Me::OpenTopMenuLink);
    On(cmd::ShowStatusBar, &Me::ToggleStatusBar).Checked(&Me::ShowsStatusBar);
    On(cmd::About, &Me::ShowAbout);
    On(cmd::NewMainWindow, &Me::OpenNext);
    On(cmd::CloseWindow, &Me::OnClose);
    On(cmd::LogoutFromMenu, &Me::Logout).When(&Me::IsLoggedIn);
    On(cmd::ChangePassword, &Me::ChangePassword).When(&Me::IsLoggedIn);
}

CMainFrame::~CMainFrame() = default;

CMainFrame* CMainFrame::Of(CWnd& window)
{
    for (CWnd* each = &window; each; each = each->GetParent())
        if (auto* const frame = dynamic_cast<CMainFrame*>(each)) return frame;
    return nullptr;
}

int CMainFrame::GetActiveChildIndex() const { return workspaces_->GetActiveChildIndex(); }
bool CMainFrame::OpenLink(const CString& key, OpenOptions options) { return links_->OpenLink(key, options); }

bool CMainFrame::IsInCurrentChildFrame(const CWnd& window) const
{
    for (const CWnd* each = &window; each; each = each->GetParent())
        if (each == MDIGetActive()) return true;
    return false;
}

bool CMainFrame::CreateOn(const CRect& workArea)
{
    if (!Create({.rect = workArea})) return false;
    ShowConnectionState();
    ShowWindow(true);
    return true;
}

// It hears of changes before all that is in it.
bool CMainFrame::OnCreate()
{
    manager_.GetServices().GetStocks().AddNotifyWnd(GetSafeHwnd());
    const CString caption(text::Login);
    if (!login_.Create(*this, {.kind = ControlKind::Button, .id = cmd::Login.value, .text = caption})) return false;
    LoadAccelerators(keys::Standard);
    menu_.Create(*this, 1);
    AddBar(menu_, CControlBar::Side::Top);
    if (!toolBars_.Create()) return false;
    status_.Create(*this);
    AddBar(status_, CControlBar::Side::Bottom);
    manager_.RegisterNotifyWnd(status_);
    RebuildMenus();
    return true;
}

// What the frame does not do itself concerns the whole program.
std::vector<CCmdTarget*> CMainFrame::GetSubTargets()
{
    std::vector<CCmdTarget*> targets = CMDIFrameWnd::GetSubTargets();
    targets.push_back(&toolBars_);
    targets.push_back(&symbolInput_);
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
    SetWindowText(CString(text::ApplicationTitle) + " - " + GetConnectionStateText(state));
    status_.ShowState(state);
    login_.ShowWindow(state == ConnectState::LoggedOut);
    if (state == ConnectState::LoggedOut || state == ConnectState::LoggedIn) RebuildMenus();
}

CommandFace CMainFrame::GetCommandFace(CommandId id)
{
    const bool mayRun = IsLoggedIn() || std::ranges::count(kBeforeLogin, id.value, &CommandId::value) > 0;
    return mayRun ? CMDIFrameWnd::GetCommandFace(id) : CommandFace();
}

// Whoever types in an edit means that and no command. The menus still open by Alt and their letter.
bool CMainFrame::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (pressed && IsEditing()) {
        const Key& key = std::get<0>(*pressed);
        constexpr int kFrameKeys[] = {VK_TAB, VK_RETURN, VK_ESCAPE};
        if (!key.held.alt && std::ranges::count(kFrameKeys, key.code) == 0) return false;
    }
    return CMDIFrameWnd::PreTranslateMessage(msg);
}

void CMainFrame::OpenNext() { manager_.CreateMainFrame(); }
void CMainFrame::Logout() { manager_.ExecuteCommand(cmd::Logout); }
void CMainFrame::ChangePassword() { manager_.ExecuteCommand(cmd::ChangeLoginPassword); }
bool CMainFrame::IsLoggedIn() const { return manager_.GetConnectionState() >= ConnectState::LoggedIn; }

void CMainFrame::ShowAbout()
{
    CAboutDlg dialog(this);
    manager_.DoModalDialog(dialog);
}

void CMainFrame::OnClose()
{
    const Leaving leaving = manager_.IsClosingAll() ? Leaving::ThisWindow : AskToLeave();
    if (leaving == Leaving::ThisWindow) DestroyWindow();
    if (leaving == Leaving::Program) manager_.CloseAllMainFrames();
}

CMainFrame::Leaving CMainFrame::AskToLeave()
{
    if (manager_.GetMainFrameCount() == 1) {
        const DialogResult answer = ShowMessage(this, text::ConfirmExitOf, MB_YESNO | MB_ICONQUESTION);
        return answer == DialogResult::Yes ? Leaving::Program : Leaving::Not;
    }
    CCloseChoiceDlg dialog(this);
    if (dialog.DoModal() != DialogResult::Ok) return Leaving::Not;
    return dialog.ClosesAll() ? Leaving::Program : Leaving::ThisWindow;
}

void CMainFrame::OnDestroy()
{
    toolBars_.SaveState();
    manager_.UnregisterNotifyWnd(status_);
    CMDIFrameWnd::OnDestroy();
    manager_.GetServices().GetStocks().RemoveNotifyWnd(GetSafeHwnd());
    manager_.RemoveMainFrame(*this);
}
