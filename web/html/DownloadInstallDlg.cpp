#include "web/html/DownloadInstallDlg.h"

#include "KYLog/KYLog.h"
#include "core/File.h"
#include "resources/dialogs/Program.h"
#include "resources/texts/Program.h"
#include "resources/texts/Web.h"
#include "ui/MessageBox.h"

namespace
{
constexpr Message<void(bool isThere)> WM_FETCHED{1448};
constexpr int kFound = 200, kMostRedirections = 5;

// Of a redirection, which may name a path alone. A file that was asked for encrypted does not come in the clear.
CString GetNextAddress(const CString& address, const HttpReply& reply)
{
    const CString* const location = reply.headers.Find("Location");
    if (!location || reply.status / 100 != 3) return {};
    if (location->starts_with('/')) return address.substr(0, address.find('/', address.find("//") + 2)) + *location;
    return address.starts_with("https:") && !location->starts_with("https:") ? CString() : *location;
}
} // namespace

CString GetDownloadPath(const CString& address)
{
    const CString path = address.substr(0, address.find_first_of("?#"));
    const CString name = path.substr(path.rfind('/') + 1);
    const bool isPlain = !name.empty() && name != "." && Find(name, "..") < 0 && Find(name, "\\") < 0;
    return isPlain ? "Temp\\" + name : CString();
}

CDownloadInstallDlg::CDownloadInstallDlg(CWnd* owner, CString address, CString file)
    : CDialog(dialog::Download::Id, owner), address_(std::move(address)), file_(std::move(file))
{
    On(WM_FETCHED, &CDownloadInstallDlg::OnFetched);
}

bool CDownloadInstallDlg::OnInitDialog()
{
    GetDlgItem(dialog::Download::State)->SetWindowText(Format(text::Downloading, GetNameOf(file_)));
    GetDlgItem(dialog::Download::Progress)->SetRange(0, 0);
    GetDlgItem(dialog::Download::Ok)->ShowWindow(false);
    worker_ =
        CWorkerThread([this, window = GetSafeHwnd()](const CEvent&) { PostMessage(window, WM_FETCHED(Fetch())); });
    return true;
}

bool CDownloadInstallDlg::Fetch()
{
    CString address = address_;
    HttpReply reply;
    for (int step = 0; step <= kMostRedirections && !address.empty(); ++step) {
        reply = client_.Send({.address = address});
        address = GetNextAddress(address, reply);
    }
    if (reply.error == HttpError::None && reply.status == kFound) return ReplaceFile(file_, reply.body);
    MainLog.Error("%s was not downloaded: error %d, status %d", file_, static_cast<int>(reply.error), reply.status);
    return false;
}

void CDownloadInstallDlg::OnFetched(bool isThere)
{
    GetDlgItem(dialog::Download::Progress)->SetRange(0, 1);
    GetDlgItem(dialog::Download::Progress)->SetPos(isThere ? 1 : 0);
    if (isThere) ShowMessage(this, Format(text::DownloadNotStarted, FindPath(file_)), MB_ICONINFORMATION);
    else ShowMessage(this, text::DownloadFailed, MB_ICONEXCLAMATION);
    EndDialog(isThere ? DialogResult::Ok : DialogResult::Cancel);
}
