// What a main window does when a customer comes and goes. While the program renews his login he goes on with whatever
// he has in his hands. His pages stay after a logout; they give way only to those of a customer with folders of his
// own.
#include "bars/MainStatusBar.h"
#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "frame/AutoPlay.h"
#include "frame/ColorNews.h"
#include "frame/FrameColors.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/ScreenModes.h"
#include "frame/StartPages.h"
#include "frame/Workspaces.h"
#include "menus/MainMenus.h"
#include "menus/RecentPageList.h"
#include "pages/View.h"
#include "preferences/SettingsCommands.h"
#include "printing/ViewPrinting.h"
#include "program/FrameMgr.h"
#include "program/PageLauncher.h"
#include "resources/texts/Login.h"
#include "services/Standstill.h"
#include "ui/OpenDialogs.h"
#include "ui/Seen.h"

namespace
{
constexpr Message<void()> WM_ASKTOSAVEPAGES{0x5BC};
constexpr const char* kShowSync = "ShowSync";
} // namespace

void CMainFrame::HandleSession()
{
    On(WM_ASKTOSAVEPAGES, &CMainFrame::AskToSavePages);
    On(WM_STORESETTINGS, &CMainFrame::SaveFrameSettings);
    On(WM_RELOADSETTINGS, &CMainFrame::LoadFrameSettings);
}

CSettingsKey CMainFrame::GetSettingsOf(const CString& customer) const { return GetWindowSettings(index_, customer); }

void CMainFrame::ShowConnectionState()
{
    const ConnectState state = manager_.GetConnectionState();
    if (hasSession_ && state == ConnectState::LoggedOut) {
        TellOfLoss();
        EndSession();
    }
    if (customer_ && state == ConnectState::LoggedOut) { // a login that the program renews does not come by here
        autoPlay_->StopAutoPlay();
        screenModes_->SetScreenMode(ScreenMode::Normal); // he must see that the line is dead
        if (!std::exchange(hasAskedToSave_, true)) PostMessage(GetSafeHwnd(), WM_ASKTOSAVEPAGES());
    }
    if (!hasSession_ || state == ConnectState::LoggedIn) menus_->RebuildMenus();
    if (hasSession_ && state == ConnectState::LoggedIn) workspaces_->OfferSpecialWorkspaces(); // he may have new rights
    if (!hasSession_ && IsLoggedIn()) BeginSession();
    OnUpdateFrameTitle();
    status_->ShowState(state);
    lineDown_.SetReason(customer_ ? GetReasonOfStandstill() : CString());
    login_.ShowWindow(state == ConnectState::LoggedOut);
    login_.BringWindowToTop();
    RepaintAll(*this); // each says for itself whether it still lives (services/Standstill.h)
}

void CMainFrame::BeginSession()
{
    hasSession_ = true;
    hasAskedToSave_ = false;
    const std::optional<CString> former = std::exchange(customer_, GetUserFolderName());
    settings_ = GetSettingsOf(*customer_);
    if (former == customer_) startPages_->SaveLastPages();
    if (!settings_.Exists()) CopySettings(GetSettingsOf({}), settings_); // what he had before they were kept apart
    LoadFrameSettings();
    if (former && former != customer_) workspaces_->OpenEmpty(); // before the symbol boxes look at the page
    toolBars_.Show(true);
    screenModes_->RestoreDisplayMode();
    if (former == customer_) startPages_->OpenWorkspaceHome();
    else startPages_->RestoreLastPages();
    workspaces_->OfferSpecialWorkspaces();
    for (const auto& part : guestParts_)
        part->BeginSession();
    pageLauncher_->TakeRequest();
}

void CMainFrame::EndSession()
{
    hasSession_ = false;
    if (GetPrintPreview()) GetActivePageView()->GetPrinting().EndPreview();
    for (const auto& part : guestParts_)
        part->EndSession();
    workspaces_->RemoveSpecialWorkspaces();
    pageLauncher_->Forget();
    startPages_->StopAsking();
    workspaces_->AutoSaveAll();
    SaveFrameSettings();
    toolBars_.Show(false);
}

void CMainFrame::LoadFrameSettings()
{
    showsSync_ = settings_.GetInt(kShowSync) != 0;
    colors_->Load();
    recentPages_->Load();
    settingsCommands_->ApplySysParam();
}

void CMainFrame::SaveFrameSettings()
{
    settings_.Set(kShowSync, showsSync_ ? 1 : 0);
    startPages_->SaveLastPages();
    colors_->Save();
    screenModes_->SaveDisplayMode();
}

// Not inside the logout: a question must not hold up the program when it logs in again by itself. The main windows ask
// one after the other, or one question would lie over that which he has to answer first.
void CMainFrame::AskToSavePages()
{
    constexpr int kNextTry = 1'000;
    if (manager_.GetConnectionState() != ConnectState::LoggedOut || manager_.IsClosingAll()) return;
    if (!GetOpenDialogs().empty()) return saving_.StartOnce(kNextTry);
    SaveAllModified();
}
