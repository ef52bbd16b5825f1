/*
 * Downloads an installer in the background and runs it when it has arrived whole. Show creates the
 * window or brings the existing one forward, and Start hands the job to the thread, which reports
 * back to that window by messages. OnProgress moves the bar, and OnEnd starts the installer or
 * lets him try again. The window must exist before Start is called.
 */
#include "settings/companion/CompanionDownloadDlg.h"

#include "core/File.h"
#include "core/IniFile.h"
#include "program/InstallImage.h"
#include "resources/texts/Program.h"
#include "ui/Topmost.h"

namespace
{
constexpr const char* kInstaller = "Download\\Companion.run";

CString GetAddress() { return Trim(CIniFile("ky.ini").GetString("Companion", "Installer")); }
} // namespace

CCompanionDownloadDlg::CCompanionDownloadDlg() : CDialog(Item::Id)
{
    using Me = CCompanionDownloadDlg;
    On(Item::Start, &Me::Start);
    On(WM_DOWNLOADPROGRESS, &Me::OnProgress);
    On(WM_DOWNLOADEND, &Me::OnEnd);
}

bool CCompanionDownloadDlg::IsOffered() { return !GetAddress().empty(); }
bool CCompanionDownloadDlg::CheckInstaller() { return FileExists(kInstaller); }

void CCompanionDownloadDlg::Show(CWnd* owner)
{
    SetOwner(owner);
    // A window that is still there is used again, so a running download keeps its progress.
    if (!GetSafeHwnd() && !CreateModeless()) return;
    ShowWindow(true);
    BringForward(*this);
}

bool CCompanionDownloadDlg::OnInitDialog()
{
    GetDlgItem(Item::Progress)->SetRange(0, 100);
    return true;
}

void CCompanionDownloadDlg::Start()
{
    // The check goes along with the job, and a file that fails it ends as Unsound, which has its
    // own text in OnEnd.
    const DownloadJob job{.address = GetAddress(), .target = kInstaller, .isSound = IsMakersProgram};
    if (!GetSafeHwnd() || !download_.Start(job, GetSafeHwnd())) return;
    OnProgress({});
    // Disabled only after the thread has started; OnEnd enables it again unless the installer is
    // running.
    GetDlgItem(Item::Start)->EnableWindow(false);
}

void CCompanionDownloadDlg::OnProgress(DownloadProgress progress)
{
    GetDlgItem(Item::Progress)->SetPos(progress.GetPercent());
    ShowState(Format(text::DownloadPercent, progress.GetPercent()));
}

void CCompanionDownloadDlg::OnEnd(FetchResult result)
{
    download_.Stop();
    // The installer is run only after a complete download. If it then can't be started, that shows
    // as a failed download, and the button comes back.
    const bool isInstalling = result == FetchResult::Done && RunMakersProgram(kInstaller);
    ShowState(isInstalling                     ? text::DownloadDone
              : result == FetchResult::Unsound ? text::DownloadUnsound
                                               : text::DownloadFailed);
    GetDlgItem(Item::Start)->EnableWindow(!isInstalling);
}
