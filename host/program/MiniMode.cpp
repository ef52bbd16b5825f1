#include "program/MiniMode.h"

#include "KYLog/KYLog.h"
#include "base/UserFolders.h"
#include "core/Thread.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "pages/ChildViewWnd.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "program/StoreNotice.h"
#include "resources/commands/Frame.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Settings.h"
#include "services/Standstill.h"
#include "ui/HotKey.h"
#include "ui/MessageBox.h"
#include "ui/Popup.h"
#include "ui/TrayIcon.h"

#include <limits>

namespace
{
const ProgramPart<CMiniMode> record;

constexpr std::array kOwnKeys{VK_F1, VK_F1 + 1};

CString GetMiniModeFile() { return GetUserDataFolder() + "\\minimode.xml"; }

// Windows that stand on the screen by themselves, owners first.
void CollectTopLevels(CWnd& window, std::vector<CWnd*>& found)
{
    if (window.GetTopLevel() == &window && window.IsWindowVisible()) found.push_back(&window);
    for (CWnd* const child : window.GetChildren())
        CollectTopLevels(*child, found);
}

// What a main window shows rests out of sight and catches up afterwards, as with a change of workspace.
void TellContent(const CWnd& window, bool shown)
{
    const auto* const frame = dynamic_cast<const CMainFrame*>(&window);
    CChildViewWnd* const content = frame ? frame->GetWorkspaces().GetActiveContent() : nullptr;
    if (content) content->OnShowStateChanged(shown);
}
} // namespace

CMiniMode::CMiniMode(CFrameMgr& manager) : manager_(manager), keys_(kOwnKeys)
{
    using Me = CMiniMode;
    On(WM_HOTKEY, &Me::OnMiniHotKey);
    On(WM_ANOTHERCUSTOMER, &Me::EndMiniApp);
    On(cmd::MiniMode1, [this] { SetMiniModeState(MiniState::Mini); }).When(&Me::IsLoggedIn).Text([this] {
        return GetMenuText(cmd::MiniMode1, MiniHotKey::Mini);
    });
    On(cmd::MiniMode2, &Me::Hide).When(&Me::IsLoggedIn).Text([this] {
        return GetMenuText(cmd::MiniMode2, MiniHotKey::Hidden);
    });
}

CMiniMode::~CMiniMode() = default;

bool CMiniMode::IsLoggedIn() const { return manager_.GetConnectionState() >= ConnectState::LoggedIn; }

CString CMiniMode::GetMenuText(CommandId command, MiniHotKey which) const
{
    return GetCommandName(command) + "\t" + Format(text::ControlFunctionKey, GetMiniHotKey(which) - VK_F1 + 1);
}

// --- Keys

void CMiniMode::ReloadMiniHotKeys()
{
    keys_ = kOwnKeys;
    for (const MiniHotKey which : {MiniHotKey::Mini, MiniHotKey::Hidden})
        GetHotkey(which, GetMiniModeFile(), keys_[static_cast<int>(which)]);
    hook_.SetKeys({keys_.begin(), keys_.end()});
}

void CMiniMode::SetMiniHotKey(MiniHotKey which, int key)
{
    if (!SetHotkey(which, GetMiniModeFile(), key)) TellNotStored(text::SettingsFile);
    ReloadMiniHotKeys();
}

void CMiniMode::OnMiniHotKey(int key)
{
    const bool isHidden = state_ == MiniState::Hidden;
    if (key == GetMiniHotKey(MiniHotKey::Hidden)) {
        if (isHidden) SetMiniModeState(beforeHidden_);
        else Hide();
    } else if (key == GetMiniHotKey(MiniHotKey::Mini) && !isHidden) {
        SetMiniModeState(state_ == MiniState::Mini ? MiniState::Normal : MiniState::Mini);
    }
}

// It shows the page of the customer before, and would store that as this one's.
void CMiniMode::EndMiniApp() { app_.reset(); }

// Without a login the keys would do nothing, so other programs have them.
void CMiniMode::OnConnectionState(ConnectState state)
{
    if (state == ConnectState::LoggedIn) {
        ReloadMiniHotKeys();
        hook_.Start(manager_.GetSafeHwnd());
    } else if (state == ConnectState::LoggedOut) {
        hook_.Stop();
        SetMiniModeState(MiniState::Normal);
    }
    if (app_) app_->ShowStandstill(GetReasonOfStandstill());
}

void CMiniMode::OnProgramEnd()
{
    hook_.Stop();
    waiting_.clear();
    SetMiniModeState(MiniState::Normal);
    if (app_) app_->CloseMini();
}

// --- States

// Nothing but its key brings the program back.
void CMiniMode::Hide()
{
    const int key = GetMiniHotKey(MiniHotKey::Hidden);
    if (IsHeardEverywhere(key)) return SetMiniModeState(MiniState::Hidden);
    const CString name = Format(text::ControlFunctionKey, key - VK_F1 + 1);
    ShowMessage(GetActiveWindow(), Format(text::HiddenKeyTaken, name), MB_ICONINFORMATION);
}

void CMiniMode::SetMiniModeState(MiniState state)
{
    if (state == state_ || (state != MiniState::Normal && !IsLoggedIn())) return;
    if (state == MiniState::Mini && !app_) app_ = CreateObject<IMiniApp>(IMiniApp::kClassName);
    if (state == MiniState::Mini && !app_) return;
    MainLog.Info("Mini mode: %d", static_cast<int>(state));
    const MiniState before = std::exchange(state_, state);
    if (state == MiniState::Hidden) beforeHidden_ = before;
    if (before == MiniState::Normal) {
        left_ = GetActiveWindow();
        away_.emplace_back(GetTickCount(), std::numeric_limits<std::int64_t>::max());
    }
    if (state == MiniState::Normal) away_.back().second = GetTickCount();

    if (app_ && state != MiniState::Mini) app_->HideMini();
    CMainFrame* const last = manager_.GetActiveFrame(); // before others come forward on their way
    if (last) manager_.OnFrameActivated(*last);         // he may be in a question of it
    ApplyMiniMode();
    CPopup::HoldBack(state != MiniState::Normal);
    CTrayIcon::HoldBack(state == MiniState::Hidden);
    if (state == MiniState::Mini && !app_->ShowMini(manager_)) SetMiniModeState(MiniState::Normal);
    if (state_ == MiniState::Mini) app_->ShowStandstill(GetReasonOfStandstill());
    CWnd* const back = left_ && left_->IsWindowVisible() ? left_.get() : last;
    if (back && state == MiniState::Normal) back->SetForegroundWindow();
    if (state_ == MiniState::Hidden) return;
    for (const auto& show : std::exchange(waiting_, {}))
        show();
}

void CMiniMode::WhenSeen(std::function<void()> show)
{
    if (state_ == MiniState::Hidden) waiting_.push_back(std::move(show));
    else show();
}

std::int64_t CMiniMode::GetTimeSeen(std::int64_t since) const
{
    const std::int64_t now = GetTickCount();
    std::int64_t time = now - since;
    for (const auto& [from, until] : away_)
        time -= std::max<std::int64_t>(std::min(until, now) - std::max(from, since), 0);
    return time;
}

// In the mini mode the small trading windows stay, which belong to no main window. Notices are held back by themselves.
bool CMiniMode::IsAllowed(CWnd& window) const
{
    if (state_ == MiniState::Normal || dynamic_cast<CPopup*>(&window)) return true;
    return state_ == MiniState::Mini && !GetOwnerFrame(window);
}

void CMiniMode::ApplyMiniMode()
{
    std::vector<WndPtr<CWnd>> waiting;
    for (const WndPtr<CWnd>& window : std::exchange(hidden_, {})) {
        if (!window) continue;
        if (!IsAllowed(*window)) {
            waiting.push_back(window);
            continue;
        }
        window->ShowWindow(true);
        TellContent(*window, true);
    }
    std::vector<CWnd*> visible;
    for (int index = 0; CMainFrame* const frame = manager_.GetMainFrame(index); ++index)
        CollectTopLevels(*frame, visible); // nobody owns it
    CollectTopLevels(manager_, visible);
    hidden_ = std::move(waiting);
    for (CWnd* const window : visible) {
        if (IsAllowed(*window)) continue;
        hidden_.emplace_back(window);
        window->ShowWindow(false);
        TellContent(*window, false);
    }
}
