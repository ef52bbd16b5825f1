/*
 * Downloads one file while showing its progress, then tries to start it and closes itself. The
 * download reports to the dialog's window with WM_DOWNLOADPROGRESS and WM_DOWNLOADEND, and the
 * second of these leads to the end in OnEnd. The dialog's result tells whether the file has
 * arrived, not whether it was started.
 */
#include "web/html/DownloadInstallDlg.h"

#include "core/File.h"
#include "program/InstallImage.h"
#include "resources/dialogs/Program.h"
#include "resources/texts/Program.h"
#include "resources/texts/Web.h"
#include "ui/MessageBox.h"

CString GetDownloadPath(const CString& address)
{
    const CString path = address.substr(0, address.find_first_of("?#"));
    // An address ending in "/files/setup.exe?v=2" gives "Temp\setup.exe". One that ends in "/"
    // leaves no name, and the result is empty.
    const CString name = path.substr(path.rfind('/') + 1);
    // ".." or a backslash in the name could lead out of "Temp".
    const bool isPlain = !name.empty() && name != "." && Find(name, "..") < 0 && Find(name, "\\") < 0;
    return isPlain ? "Temp\\" + name : CString();
}

CDownloadInstallDlg::CDownloadInstallDlg(CWnd* owner, CString address, CString file)
    : CDialog(dialog::Download::Id, owner), address_(std::move(address)), file_(std::move(file))
{
    On(WM_DOWNLOADPROGRESS, &CDownloadInstallDlg::OnProgress);
    On(WM_DOWNLOADEND, &CDownloadInstallDlg::OnEnd);
}

bool CDownloadInstallDlg::OnInitDialog()
{
    GetDlgItem(dialog::Download::Progress)->SetRange(0, 100);
    GetDlgItem(dialog::Download::Ok)->ShowWindow(false);
    // Fills in the text and the bar before the first message comes.
    OnProgress({});
    return download_.Start({.address = address_, .target = file_, .isSound = IsNotForged}, GetSafeHwnd());
}

void CDownloadInstallDlg::OnProgress(DownloadProgress progress)
{
    const CString state = Format("%s: %d%%", Format(text::Downloading, GetNameOf(file_)), progress.GetPercent());
    GetDlgItem(dialog::Download::State)->SetWindowText(state);
    GetDlgItem(dialog::Download::Progress)->SetPos(progress.GetPercent());
}

void CDownloadInstallDlg::OnEnd(FetchResult result)
{
    const bool isThere = result == FetchResult::Done;
    // The message boxes below keep the dialog open for a while, and by then there is nothing left
    // to cancel.
    GetDlgItem(dialog::Download::Cancel)->EnableWindow(false);
    GetDlgItem(dialog::Download::State)->SetWindowText(isThere ? text::DownloadDone : text::DownloadFailed);
    if (!isThere) ShowMessage(this, text::DownloadFailed, MB_ICONEXCLAMATION);
    else if (!RunMakersProgram(file_))
        ShowMessage(this, Format(text::DownloadNotStarted, FindPath(file_)), MB_ICONINFORMATION);
    EndDialog(isThere ? DialogResult::Ok : DialogResult::Cancel);
}
