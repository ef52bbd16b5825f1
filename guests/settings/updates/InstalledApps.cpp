/*
 * Reads the installed programs from the user's settings, gives each the newest offer of the
 * service, and tells from the files on disk how far its download is. Load must come before
 * TakeOffers, which only changes entries that are already there. The state of a download is stored
 * nowhere: GetDownload looks for the files each time, under the name that GetSetupPath builds from
 * key, version and address. ClearDownload relies on the same scheme of names.
 */
#include "settings/updates/InstalledApps.h"

#include "core/File.h"
#include "core/Library.h"
#include "kyUtil/ServerTime.h"
#include "program/AppListKey.h"
#include "services/HttpFetcher.h"

namespace
{
constexpr const char* kFolder = "Download\\";

// A part of a file's name that comes from outside. The parts are joined with "_", which only the last one may have.
bool IsPlain(const CString& text, bool isLast = false)
{
    // Slashes, backslashes and wildcards don't pass, so a part can neither lead to another folder
    // nor widen a search pattern.
    const auto fits = [isLast](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
               (letter >= 'A' && letter <= 'Z') || letter == '.' || letter == '-' || (isLast && letter == '_');
    };
    // The test for an empty text has to come first, since front() needs a character. A leading dot
    // is refused, and with it "..".
    return !text.empty() && text.front() != '.' && std::ranges::all_of(text, fits);
}

CString GetFileOf(const CString& address)
{
    // "a/b/Setup.run?x=1" becomes "a/b/Setup.run" and then "Setup.run". Without a slash
    // find_last_of gives npos, and npos + 1 is 0, so the whole text is the name.
    const CString path = address.substr(0, address.find_first_of("?#"));
    const CString name = path.substr(path.find_last_of("/\\") + 1);
    return name.empty() ? "KySetup.run" : name;
}

bool IsInstalled(const CString& executable)
{
    return FileExists(executable.starts_with('/') ? executable : GetProgramFolder() + "/" + executable);
}
} // namespace

bool CInstalledApp::IsOutdated() const { return IsOffered() && VerStrLarger(offer.version, version); }

CString CInstalledApp::GetSetupPath() const
{
    const CString file = GetFileOf(offer.address);
    if (!IsPlain(key) || !IsPlain(offer.version) || !IsPlain(file, true)) return {};
    return Format("%s%s_%s_%s", kFolder, key, offer.version, file);
}

CInstalledApp::Download CInstalledApp::GetDownload() const
{
    // Only a newer offer counts: once the installed version has caught up, the answer is None even
    // if the setup file still lies there.
    const CString path = IsOutdated() ? GetSetupPath() : CString();
    if (path.empty()) return Download::None;
    if (FileExists(path)) return Download::Ready;
    return FileExists(GetPartialPath(path)) ? Download::Partial : Download::None;
}

void CInstalledApp::ClearDownload() const
{
    // An empty key would make the pattern "_*". Since a key with "_" gets no setup path either,
    // "A_*" can't hit the files of a program called "A_B".
    if (!IsPlain(key)) return;
    for (const FileInfo& file : ListFiles(kFolder + key + "_*"))
        DeleteFile(kFolder + file.name);
}

void CInstalledAppList::Load()
{
    apps_.clear();
    const CSettingsKey list = GetAppListRoot(SettingsRoot::User);
    for (const CString& name : list.GetKeyNames()) {
        const CSettingsKey entry = list.GetKey(name);
        const CString executable = entry.GetText("Executable");
        // An entry whose program is gone from the disk is left out, so nothing is offered for it.
        if (executable.empty() || !IsInstalled(executable)) continue;
        apps_.push_back({.key = MakeUpper(name),
                         .name = entry.GetText("Name", executable),
                         .executable = executable,
                         .version = entry.GetText("Version"),
                         .language = entry.GetText("Lang")});
    }
}

bool CInstalledAppList::TakeOffers(const std::vector<UpdateItem>& items)
{
    bool isAnyNewer = false;
    for (CInstalledApp& app : apps_) {
        UpdateEntry newest;
        // An empty address in newest means that nothing has been found yet, and then an entry has
        // to beat "0.00". Of 1.10, 1.20 and 1.20 the second is kept, because an equal version
        // doesn't replace it.
        for (const UpdateItem& item : items)
            for (const UpdateEntry& entry : item.entries)
                if (CompareNoCase(item.name, app.key) == 0 && !entry.address.empty() &&
                    VerStrLarger(entry.version, newest.address.empty() ? "0.00" : newest.version))
                    newest = entry;
        // The path depends on the offer, so the old one must be taken before the offer is
        // replaced.
        const CString before = app.GetSetupPath();
        app.offer = newest;
        // The same offer again leaves the files alone. A new path with nothing downloaded for it
        // clears away older setups. This includes the setup just installed: after a restart the
        // path changes from empty to its name, and the program is no longer outdated.
        if (app.GetSetupPath() != before && app.GetDownload() == CInstalledApp::Download::None) app.ClearDownload();
        isAnyNewer |= app.IsOutdated();
    }
    return isAnyNewer;
}

const CInstalledApp* CInstalledAppList::FindByKey(const CString& key) const
{
    // The comparison is exact and Load stores the keys in upper case, so the key has to be given
    // in upper case.
    const auto found = std::ranges::find(apps_, key, &CInstalledApp::key);
    return found == apps_.end() ? nullptr : &*found;
}

const CInstalledApp* CInstalledAppList::FindReadySetup() const
{
    const auto found = std::ranges::find(apps_, CInstalledApp::Download::Ready, &CInstalledApp::GetDownload);
    return found == apps_.end() ? nullptr : &*found;
}

CInstalledApp::Download CInstalledAppList::GetFurthest() const
{
    CInstalledApp::Download furthest = CInstalledApp::Download::None;
    // This relies on the order None, Partial, Ready in the enumeration: one finished setup
    // outweighs the partial ones of other programs.
    for (const CInstalledApp& app : apps_)
        furthest = std::max(furthest, app.GetDownload());
    return furthest;
}
