#include "frame/MainFrame.h"

#include "frame/FrameMgr.h"
#include "frame/UsableMenu.h"
#include "resources/Commands.h"
#include "resources/Dialogs.h"
#include "resources/Menus.h"
#include "resources/Texts.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kConnectionPane = 1;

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
} // namespace

CMainFrame::CMainFrame(CFrameMgr& manager) : manager_(manager)
{
    using Me = CMainFrame;
    On(cmd::NewMainWindow, &Me::OpenNext);
    On(cmd::CloseWindow, &Me::OnClose);
    On(cmd::LogoutFromMenu, &Me::Logout).When(&Me::IsLoggedIn);
    On(cmd::ChangePassword, &Me::ChangePassword).When(&Me::IsLoggedIn);
}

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
    if (!login_.Create(*this, {.kind = ControlKind::Button, .id = cmd::Login.value, .text = caption})) return false;
    menu_.Create(*this, 1);
    menu_.SetMenu(GetUsableMenu(menu::MainFrame, *this));
    AddBar(menu_, CControlBar::Side::Top);
    status_.Create(*this);
    status_.InsertPane({.id = kConnectionPane});
    AddBar(status_, CControlBar::Side::Bottom);
    return true;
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
    SetWindowText(CString(text::ApplicationTitle) + " - " + GetConnectionStateText(state));
    status_.SetPaneText(kConnectionPane, GetConnectionStateText(state));
    login_.ShowWindow(state == ConnectState::LoggedOut);
}

void CMainFrame::OpenNext() { manager_.CreateMainFrame(); }
void CMainFrame::Logout() { manager_.ExecuteCommand(cmd::Logout); }
void CMainFrame::ChangePassword() { manager_.ExecuteCommand(cmd::ChangeLoginPassword); }
bool CMainFrame::IsLoggedIn() const { return manager_.GetConnectionState() >= ConnectState::LoggedIn; }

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
    CMDIFrameWnd::OnDestroy();
    manager_.RemoveMainFrame(*this);
}
