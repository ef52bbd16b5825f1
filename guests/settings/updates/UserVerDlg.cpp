/*
 * Lists the programs with their installed and offered versions and leads through an update with a
 * single button. Refresh works out the rows and the button from CUpdatePart's list and the files
 * on disk, so it has to run after each change to either. Continue takes the next step for the
 * first outdated program: it starts the download or hands over to InstallReady. The download
 * thread reports through two messages, and OnEnd goes on from there.
 */
#include "settings/updates/UserVerDlg.h"

#include "program/InstallImage.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "settings/updates/UpdatePart.h"

namespace
{
TextId GetStateText(const CInstalledApp& app)
{
    // Tested first, because GetDownload also gives None for a program that is up to date.
    if (!app.IsOutdated()) return text::VersionCurrent;
    switch (app.GetDownload()) {
    case CInstalledApp::Download::None: return text::VersionOffered;
    case CInstalledApp::Download::Partial: return text::VersionPartial;
    case CInstalledApp::Download::Ready: return text::VersionReady;
    }
    return text::VersionOffered;
}

CString GetEndText(FetchResult result)
{
    switch (result) {
    case FetchResult::Done: return text::VersionReady;
    case FetchResult::Stopped: return {};
    case FetchResult::BadFile: return text::DownloadUnwritable;
    case FetchResult::BadTransfer: return text::DownloadBroken;
    case FetchResult::Unsound: return text::DownloadUnsound;
    }
    return {};
}
} // namespace

CUserVerDlg::CUserVerDlg(CUpdatePart& updates) : CDialog(Item::Id), updates_(updates)
{
    using Me = CUserVerDlg;
    On(Item::Check, &Me::Check);
    On(Item::Continue, &Me::Continue);
    On(WM_DOWNLOADPROGRESS, &Me::OnProgress);
    On(WM_DOWNLOADEND, &Me::OnEnd);
}

bool CUserVerDlg::OnInitDialog()
{
    constexpr std::pair<TextId, int> kColumns[] = {
        {text::ProgramName, 150}, {text::InstalledVersion, 80}, {text::OfferedVersion, 80}, {text::UpdateState, 100}};
    for (int column = 0; const auto& [title, width] : kColumns)
        programs_.InsertColumn(column++, title, width);
    Refresh();
    return true;
}

const CInstalledApp* CUserVerDlg::FindNext() const
{
    const std::vector<CInstalledApp>& apps = updates_.GetAppList().GetAll();
    // The first in the order of the list, so several outdated programs get their turn one after
    // the other.
    const auto next = std::ranges::find_if(apps, &CInstalledApp::IsOutdated);
    return next == apps.end() ? nullptr : &*next;
}

void CUserVerDlg::Refresh()
{
    // CUpdatePart calls this, directly or through OnChecked, also while the page has no window.
    // The next creation fills the list anyway.
    if (!GetSafeHwnd()) return;
    programs_.DeleteAllItems();
    for (int row = 0; const CInstalledApp& app : updates_.GetAppList().GetAll()) {
        programs_.InsertItem(row, app.name);
        programs_.SetItemText(row, 1, app.version);
        programs_.SetItemText(row, 2, app.IsOffered() ? app.offer.version : app.version);
        programs_.SetItemText(row++, 3, GetStateText(app));
    }
    const CInstalledApp* const next = FindNext();
    CButton& button = *GetDlgItem(Item::Continue);
    button.EnableWindow(next && !download_.IsRunning());
    button.SetWindowText(CUpdatePart::GetStepText(next ? next->GetDownload() : CInstalledApp::Download::None));
}

void CUserVerDlg::Check()
{
    ShowState(text::CheckingVersion);
    GetServices()->GetMgrKys().VersionCheck();
}

void CUserVerDlg::OnChecked()
{
    // Clears the text that Check has put up, but leaves the percentage of a running download
    // alone.
    if (GetSafeHwnd() && !download_.IsRunning()) ShowState({});
    Refresh();
}

void CUserVerDlg::Continue()
{
    const CInstalledApp* const next = FindNext();
    if (!next || download_.IsRunning()) return;
    // InstallReady looks for the first finished setup itself and finds this same program: only
    // outdated ones can be Ready, and this is the first of those.
    if (next->GetDownload() == CInstalledApp::Download::Ready) return updates_.InstallReady();
    // The finished file is judged by IsMakersProgram, the same test that UpgradeInstall makes
    // before installing.
    const DownloadJob job{.address = next->offer.address, .target = next->GetSetupPath(), .isSound = IsMakersProgram};
    if (!download_.Start(job, GetSafeHwnd())) return ShowState(text::DownloadFailed);
    OnProgress({});
    // Refresh, called from OnEnd or CancelDownload, enables the button again.
    GetDlgItem(Item::Continue)->EnableWindow(false);
}

void CUserVerDlg::CancelDownload()
{
    // The download is stopped before Refresh, which would otherwise leave the button disabled. A
    // partial file then makes the button offer to go on.
    download_.Stop();
    if (!GetSafeHwnd()) return;
    ShowState({});
    Refresh();
}

void CUserVerDlg::OnProgress(DownloadProgress progress)
{
    GetDlgItem(Item::Progress)->SetRange(0, 100);
    GetDlgItem(Item::Progress)->SetPos(progress.GetPercent());
    ShowState(Format(text::DownloadPercent, progress.GetPercent()));
}

void CUserVerDlg::OnEnd(FetchResult result)
{
    // Has to come first: while IsRunning still held, Refresh would keep the button disabled and
    // Continue would return without doing anything.
    download_.Stop();
    ShowState(GetEndText(result));
    Refresh();
    if (!updates_.IsInSight()) updates_.OfferUpdate(); // he does something else
    else if (result == FetchResult::Done) Continue();
}
