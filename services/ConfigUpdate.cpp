/*
 * Downloads renewed configuration files on a worker thread and puts them in place on the window's
 * own thread. Fetch turns each entry into a job; the job posts its result as a message, and
 * OnDownload stores the file, notes its version as its time, reports it to the login library and
 * tells the customer. A failed download takes the same path without contents, so the customer
 * hears of it too.
 */
#include "services/ConfigUpdate.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Xml.h"
#include "edition/Edition.h"
#include "kyUtil/ServerTime.h"
#include "resources/texts/Program.h"
#include "services/Front.h"
#include "services/Manager.h"

namespace
{
inline constexpr Message<void(CConfigUpdate::Download)> WM_DOWNLOADED{0x401};

// When the service made each file that came from it; the time of the download would hide what it made meanwhile.
CSettingsKey GetFileTimes() { return GetUserSettings("ConfigTimes"); }

// The name comes from a server. Empty when it would lead out of the program's folder.
CString ToLocalPath(const CString& name)
{
    // "/Lists/a.xml" becomes "Lists\a.xml"; "../a.xml" and "C:/a.xml" give an empty path.
    CString path = Replace(name, "/", "\\");
    if (name.starts_with('\\')) path.erase(0, 1);
    for (const CString& part : Split(path, "\\"))
        if (part.empty() || part == ".." || Find(part, ":") >= 0) return {};
    return path;
}

bool IsWebAddress(const CString& address)
{
    const CString lower = MakeLower(address);
    return lower.starts_with("http:") || lower.starts_with("https:");
}

// A page of a proxy in between must not take the place of a configuration.
bool Store(const CString& path, const CString& contents)
{
    if (MakeLower(path).ends_with(".xml") && !ReadXml(contents)) return false;
    CString old;
    // A missing old file needs no copy, but one that can't be copied stops the renewal and stays
    // in place.
    if (ReadFile(path, old) && !ReplaceFile("Backup\\" + path, old)) return false;
    return ReplaceFile(path, contents);
}

// The time noted at the download wins over the file's own; a missing file gets a fixed time,
// whatever was noted for it.
CString GetFileTime(const CString& path)
{
    constexpr const char* kNoFile = "19701231235959";
    FileInfo file;
    return GetFileInfo(path, file) ? GetFileTimes().GetText(path, FormatServerTime(file.changed)) : kNoFile;
}
} // namespace

void TellInstalled()
{
    const CString configuration(kEdition.configuration);
    KYSSetInstalled({{.key = CString(kEdition.id),
                      .version = CString(kEdition.version),
                      .language = text::LanguageName,
                      .configuration = configuration,
                      .configurationTime = GetFileTime(configuration)}});
}

CConfigUpdate::CConfigUpdate(const CServiceMgr& login) : login_(login)
{
    On(WM_DOWNLOADED, &CConfigUpdate::OnDownload);
}
CConfigUpdate::~CConfigUpdate() { End(); }

void CConfigUpdate::End()
{
    // The running request is broken off first, so that Stop need not wait for it. Jobs use this
    // object's client, so the worker must stop before the members go.
    client_.Cancel();
    worker_.Stop();
    DestroyWindow();
}

void CConfigUpdate::Fetch(const std::vector<UpdateItem>& items, const LoginServerRecord& server,
                          const HttpHeaders& identity)
{
    constexpr int kOK = 200;
    if (!GetSafeHwnd()) return;
    worker_.Start();
    for (const UpdateItem& item : items) {
        for (const UpdateEntry& entry : item.entries) {
            HttpRequest request{.address = entry.address};
            if (!IsWebAddress(entry.address)) {
                if (entry.address.empty() || server.host.empty()) continue;
                request.address = Format("https://%s/%s%s", server.host, server.path, entry.address);
                request.headers = identity;
            }
            worker_.Post([this, request, download = Download{item.name, entry}, window = GetSafeHwnd()]() mutable {
                // A refused name is not requested; its download has no contents, so Store is never
                // given the empty path.
                const HttpReply reply = ToLocalPath(download.entry.name).empty() ? HttpReply() : client_.Send(request);
                if (reply.status == kOK && reply.error == HttpError::None) download.contents = reply.body;
                PostMessage(window, WM_DOWNLOADED(std::move(download)));
            });
        }
    }
}

void CConfigUpdate::OnDownload(Download download)
{
    const CString& name = download.entry.name;
    const CString path = ToLocalPath(name);
    const bool isRenewed = download.contents && Store(path, *download.contents);
    if (isRenewed) {
        // TellInstalled reads this time back, so it must be set first.
        GetFileTimes().Set(path, download.entry.version);
        TellInstalled();
        KYSCall(ProgramEvent::FileRenewed, download.item + "," + name);
    } else {
        MainLog.Error("The configuration file %s can't be renewed", name);
    }
    const CString outcome = isRenewed ? text::ConfigurationUpdated : text::ConfigurationFailed;
    login_.GetFront().Tell(PlainNotice{text::Configuration, name + "\n" + outcome});
}
