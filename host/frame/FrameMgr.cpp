#include "frame/FrameMgr.h"

#include "KYLog/KYLog.h"
#include "base/AppSettings.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "kyCommon/ErrorState.h"
#include "resources/Commands.h"
#include "resources/Texts.h"
#include "services/KywMgr.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"
#include "ui/WinApp.h"

namespace
{
CFrameMgr* frameManager = nullptr;

// Of main windows when the program ended; 0 is one for each monitor.
constexpr const char* kLastCount = "LastMonitorOpened";
} // namespace

CString GetConnectionStateText(ConnectState state)
{
    switch (state) {
    case ConnectState::LoggedOut: return text::LoggedOut;
    case ConnectState::LoggingIn: return text::LoggingIn;
    case ConnectState::LoggedIn: return text::LoggedIn;
    case ConnectState::DataConnected: return text::Online;
    case ConnectState::DataConnecting: return text::ConnectingQuotes;
    case ConnectState::DataLost: return text::Offline;
    }
    return {};
}

CFrameMgr* GetFrameMgr() { return frameManager; }

CFrameMgr::CFrameMgr(CKywMgr& services) : services_(services)
{
    frameManager = this;
    On(cmd::Login, &CFrameMgr::Login).When(&CFrameMgr::IsLoggedOut);
    On(cmd::Logout, &CFrameMgr::Logout).When(&CFrameMgr::IsLoggedIn);
    On(cmd::Exit, &CFrameMgr::Exit);
    On(WM_STARTEDAGAIN, &CFrameMgr::OnStartedAgain);
    On(WM_ENDSESSION, &CFrameMgr::CloseAllMainFrames);
}

CFrameMgr::~CFrameMgr()
{
    while (!mainFrames_.empty())
        mainFrames_.back()->DestroyWindow();
    DestroyWindow();
    frameManager = nullptr;
}

bool CFrameMgr::Init() { return Create({}) && services_.InitPos(*this); }

bool CFrameMgr::CreateMainFrames()
{
    int count = static_cast<int>(GetMonitors().size()) + GetAppSettings().extraFrames;
    if (const int last = GetUserSettings("Settings").GetInt(kLastCount); last > 0) count = std::min(count, last);
    if (count == 0) kySetErrCode(text::StartFailed);
    while (GetMainFrameCount() < count)
        if (!CreateMainFrame()) return false;
    return count > 0;
}

bool CFrameMgr::CreateMainFrame()
{
    if (isClosingAll_) return false;
    constexpr int kForEachMonitor = 2;
    const std::vector<Monitor> monitors = GetMonitors();
    const int limit = kForEachMonitor * (static_cast<int>(monitors.size()) + GetAppSettings().extraFrames);
    if (GetMainFrameCount() >= limit) {
        const CString name(text::ApplicationTitle);
        ShowMessage(GetActiveFrame(), Format(text::TooManyPrograms, kForEachMonitor, name), MB_ICONEXCLAMATION);
        return false;
    }
    auto frame = std::make_unique<CMainFrame>(*this);
    if (!frame->CreateOn(monitors[mainFrames_.size() % monitors.size()].workArea)) return false;
    mainFrames_.push_back(&GiveToWindow(std::move(frame)));
    MainLog.Info("Main windows: %d", GetMainFrameCount());
    return true;
}

CMainFrame* CFrameMgr::GetMainFrame(int index) const
{
    return index >= 0 && index < GetMainFrameCount() ? mainFrames_[index] : nullptr;
}

CMainFrame* CFrameMgr::GetActiveFrame() const
{
    const auto active = std::ranges::find(mainFrames_, GetActiveWindow());
    return active != mainFrames_.end() ? *active : GetMainFrame(0);
}

void CFrameMgr::RemoveMainFrame(CMainFrame& frame)
{
    std::erase(mainFrames_, &frame);
    if (mainFrames_.empty()) PostMessage(GetSafeHwnd(), WM_CLOSE());
}

void CFrameMgr::Exit()
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_TOPMOST;
    if (ShowMessage(GetActiveFrame(), text::ConfirmClose, kQuestion) == DialogResult::Yes) CloseAllMainFrames();
}

// The first window goes last, after whatever is running now.
void CFrameMgr::CloseAllMainFrames()
{
    if (std::exchange(isClosingAll_, true)) return;
    const int count = GetMainFrameCount();
    GetUserSettings("Settings").Set(kLastCount, count == std::ssize(GetMonitors()) ? 0 : count);
    while (GetMainFrameCount() > 1)
        mainFrames_.back()->DestroyWindow();
    const HWND last = mainFrames_.empty() ? GetSafeHwnd() : mainFrames_.front()->GetSafeHwnd();
    PostMessage(last, WM_CLOSE());
}

// The end of the program, once the last main window is gone. A dialog that still waits for the user must end first.
void CFrameMgr::OnClose()
{
    if (dialog_) dialog_->EndDialog(DialogResult::Cancel);
    DestroyWindow();
    PostQuitMessage(0);
}

void CFrameMgr::OnDestroy() { services_.Term(); }

DialogResult CFrameMgr::DoModalDialog(CDialog& dialog)
{
    if (HasModalDialog()) {
        dialog_->SetForegroundWindow();
        return DialogResult::Cancel;
    }
    dialog_ = &dialog;
    const DialogResult result = dialog.DoModal();
    dialog_ = {};
    return result;
}

void CFrameMgr::SetConnectionState(ConnectState state)
{
    connectionState_ = state;
    MainLog.Info("Connection: %s", GetConnectionStateText(state));
    for (CMainFrame* const frame : mainFrames_)
        frame->ShowConnectionState();
}

void CFrameMgr::OnStartedAgain(std::vector<CString>) { CreateMainFrame(); }

void CFrameMgr::Login() { services_.GetLogin().Login(); }
void CFrameMgr::Logout() { services_.GetLogin().Logout(CLoginService::Ask::Always); }
