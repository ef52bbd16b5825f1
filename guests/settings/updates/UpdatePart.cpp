/*
 * Leads an update from the service's answer to the setup that is left for the end of the program.
 * CheckForUpdates puts the offers into apps_ and, unless the details are in sight, shows a notice
 * whose button carries the command for the next step. That command either opens the versions page
 * and continues there, or goes through InstallReady to UpgradeInstall. The versions page reads the
 * same apps_, so offers must be stored before it is refreshed.
 */
#include "settings/updates/UpdatePart.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "core/File.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "program/FrameMgr.h"
#include "program/InstallImage.h"
#include "program/TradingWnd.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Notices.h"
#include "resources/texts/Program.h"
#include "resources/texts/Services.h"
#include "services/KywMgr.h"
#include "settings/updates/NewVersionDlg.h"
#include "settings/updates/SysDataUpdateDlg.h"
#include "ui/MessageBox.h"

namespace
{
const ProgramPart<CUpdatePart> record;

using Download = CInstalledApp::Download;

CommandId GetStepCommand(Download download)
{
    // None and Partial share a command, since CUserVerDlg::Continue handles both alike. Only the
    // text from GetStepText differs.
    return download == Download::Ready ? cmd::InstallUpdate : CommandId{cmd::ContinueUpdate.first};
}
} // namespace

CUpdatePart::CUpdatePart(CFrameMgr& manager) : manager_(manager)
{
    using Me = CUpdatePart;
    On(WM_VERSIONNEWS, &Me::CheckForUpdates);
    On(WM_VERSIONERROR, &Me::ShowVersionDialog);
    On(cmd::UserDetails, &Me::ShowDetails).When(&Me::IsLoggedIn);
    On(cmd::RefreshSystemData, &Me::RefreshSystemData).When(&Me::IsLoggedIn);
    On(cmd::ContinueUpdate, &Me::UpgradeContinue);
    On(cmd::InstallUpdate, &Me::InstallReady);
    On(cmd::AskLoginService, &Me::UpgradeContinue).When(&Me::IsLoggedIn);
    On(cmd::CancelDownload, &Me::CancelDownload).When(&Me::IsDownloading);
}

// Relies on the order of ConnectState: the states above LoggedIn count as logged in too.
bool CUpdatePart::IsLoggedIn() const { return manager_.GetConnectionState() >= ConnectState::LoggedIn; }

TextId CUpdatePart::GetStepText(Download download)
{
    switch (download) {
    case Download::None: return text::DownloadUpdate;
    case Download::Partial: return text::ContinueDownload;
    case Download::Ready: return text::InstallDownloaded;
    }
    return text::DownloadUpdate;
}

// Another customer may not see the details of the last one.
void CUpdatePart::OnConnectionState(ConnectState state)
{
    // This also ends a running download, because the versions page stops it when its window is
    // destroyed.
    if (state == ConnectState::LoggedOut) details_.DestroyWindow();
}

void CUpdatePart::CheckForUpdates(bool isAsked)
{
    const bool isAnyNewer = apps_.TakeOffers(KYSGetUpdateInfo(LoginEvent::NewVersion));
    details_.GetVersions().OnChecked();
    // With the details in sight the customer already sees the new state there, so no notice is
    // needed.
    if (isAnyNewer && !IsInSight()) OfferUpdate();
    if (!isAnyNewer && isAsked) ShowMessage(manager_.GetActiveFrame(), text::VersionIsNewest, MB_ICONINFORMATION);
}

void CUpdatePart::OfferUpdate()
{
    std::vector<CString> messages;
    CString version;
    for (const CInstalledApp& app : apps_.GetAll()) {
        if (!app.IsOutdated()) continue;
        version = app.offer.version;
        if (!app.offer.text.empty()) messages.push_back(app.offer.text);
    }
    // The general texts appear only if none of the newer offers brings a text of its own.
    if (messages.empty()) messages = {text::PressToDownload, text::ManualUpdate};
    // One finished setup is enough to make installing the next step, even if another program's
    // download hasn't begun.
    const Download furthest = apps_.GetFurthest();
    manager_.GetNotices().ShowUpdateNotice(
        version, Join(messages, "\r\n"), GetStepText(furthest), GetStepCommand(furthest));
}

void CUpdatePart::RefreshSystemData()
{
    // Declared before the dialog and therefore destroyed after it, so the guard covers the
    // dialog's whole life.
    CSingleDBChecker guard;
    CSysDataUpdateDlg dialog(manager_.GetActiveFrame());
    if (guard.Check(manager_.GetActiveFrame())) manager_.DoModalDialog(dialog);
}

void CUpdatePart::ShowDetails() { details_.Show(manager_.GetActiveFrame(), CUserDetailDlg::Page::Rights); }

void CUpdatePart::UpgradeContinue()
{
    // The window must exist first: Continue writes to the page's controls and gives its handle to
    // the download.
    details_.Show(manager_.GetActiveFrame(), CUserDetailDlg::Page::Versions);
    details_.GetVersions().Continue();
}

bool CUpdatePart::IsDownloading() const { return details_.GetVersions().IsDownloading(); }

void CUpdatePart::CancelDownload()
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2;
    if (ShowMessage(manager_.GetActiveFrame(), text::ConfirmCancelDownload, kQuestion) == DialogResult::Yes)
        details_.GetVersions().CancelDownload();
}

void CUpdatePart::InstallReady()
{
    const CInstalledApp* const ready = apps_.FindReadySetup();
    // True also means that the customer has declined, and then the setup stays for later. Only a
    // file that can't be read or isn't the maker's is deleted, after which the page offers the
    // download again.
    if (!ready || UpgradeInstall(ready->GetSetupPath())) return;
    ready->ClearDownload();
    details_.GetVersions().Refresh();
}

bool CUpdatePart::UpgradeInstall(const CString& path)
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_TOPMOST;
    // The questions are topmost and belong to the details if these are visible, otherwise to the
    // main frame.
    CWnd* const owner = IsInSight() ? static_cast<CWnd*>(&details_) : manager_.GetActiveFrame();
    CString program;
    // A setup may have been lying on the disk since an earlier run, so the check made after the
    // download is repeated here.
    if (!ReadFile(path, program) || !IsMakersProgram(program)) {
        MainLog.Error("%s is no installer of the maker", GetNameOf(path));
        ShowMessage(owner, Format(text::BadInstaller, GetNameOf(path)), MB_ICONEXCLAMATION | MB_TOPMOST);
        return false;
    }
    if (!ConfirmLeaving(owner, text::ConfirmInstall, kQuestion)) return true;
    // Set before the frames close, as the program may end with them. If saving is broken off, the
    // image is taken back below, or a later ordinary exit would still find it set.
    SetInstallImage(path);
    details_.DestroyWindow();
    if (manager_.SaveAllModified()) manager_.CloseAllMainFrames();
    else SetInstallImage({});
    return true;
}

void CUpdatePart::ShowVersionDialog(CString reason)
{
    CNewVersionDlg dialog(manager_.GetActiveFrame(), reason.empty() ? CString(text::VersionError) : reason);
    if (manager_.DoModalDialog(dialog) != DialogResult::Ok) return;
    // Shown before the service is asked, so that its answer finds the page in sight and
    // CheckForUpdates puts up no notice.
    details_.Show(manager_.GetActiveFrame(), CUserDetailDlg::Page::Versions);
    GetServices()->GetMgrKys().VersionCheck();
}
