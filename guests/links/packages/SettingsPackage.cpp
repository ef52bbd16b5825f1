#include "links/packages/SettingsPackage.h"

#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "core/File.h"
#include "core/WaitingFiles.h"
#include "core/WritableFolder.h"
#include "core/Xml.h"
#include "frame/StartPages.h"
#include "kyRcFile/RcFile.h"
#include "kyTrade/DealMgr.h"
#include "kyUtil/AttrSet.h"
#include "kyUtil/SaveUserFile.h"
#include "links/packages/Package.h"
#include "pages/PageFiles.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolChoices.h"

#include <algorithm>
#include <set>

namespace
{
// Each file holds one subject. What sends orders, and who may, is not among them.
struct SettingFile {
    const char* name;
    // Another program on this folder knows it, or a server has a copy. From there a missing one would come back, while
    // an empty one is followed, and means that all is as at first.
    bool isShared = false;
};
constexpr const char* kParameters = "SysParam.xml";
constexpr SettingFile kSettingFiles[] = {{kParameters, true},
                                         {"SymbolList.xml", true},
                                         {"TitleList.xml", true},
                                         {"PageNo.xml", true},
                                         {"AlertList.xml", true},
                                         {"AutoPlayList.xml"},
                                         {"BookMark.xml"},
                                         {"CommonPage.xml"},
                                         {"ChartStyle.xml"},
                                         {"minimode.xml"},
                                         {"def.xml"}};

struct OwnFolder {
    const char* name;
    CString (*getPath)();
};
constexpr OwnFolder kOwnFolders[] = {{"Page", GetUserPageFolder},
                                     {"Layout", GetUserLayoutFolder},
                                     {"Favorite", GetUserFavoriteFolder},
                                     {"Sound", GetUserSoundFolder}};

constexpr std::string_view kSettings = "Data\\", kSystemPages = "System\\", kWindows = "Window\\", kSymbols = "Symbols",
                           kLimits = "Limits";
// Before the name of a setting: it was as at first, and the import takes away what is there. Before that of all system
// pages: so were those that have no entry. A backup has an entry of this name alone, and further ones for what the
// import brought where nothing was.
constexpr std::string_view kBrought = "Brought\\";

void AddFile(std::vector<PackageEntry>& entries, const CString& name, const CString& path)
{
    if (CString contents; ReadUserFile(path, contents))
        entries.push_back({.name = name, .contents = std::move(contents)});
}

bool HasUserFile(const CString& path) { return FindWaitingFile(path) || FileExists(path); }

void AddAsAtFirst(std::vector<PackageEntry>& entries, const CString& name)
{
    entries.push_back({.name = CString(kBrought) + name, .contents = CString()});
}

void AddSettings(std::vector<PackageEntry>& entries)
{
    for (const SettingFile& file : kSettingFiles) {
        const CString name = CString(kSettings) + file.name, path = GetUserDataFolder() + "\\" + file.name;
        if (HasUserFile(path)) AddFile(entries, name, path);
        else AddAsAtFirst(entries, name);
    }
}

void AddFolder(std::vector<PackageEntry>& entries, const CString& name, const CString& path)
{
    for (const FileInfo& file : ListFiles(path + "\\*.*")) {
        const CString below = name + "\\" + file.name, source = path + "\\" + file.name;
        if (file.isFolder) AddFolder(entries, below, source);
        else AddFile(entries, below, source);
    }
}

// One that he has just left may still wait for the disk, and is no copy before.
void AddSystemPages(std::vector<PackageEntry>& entries)
{
    if (WriteWaitingFiles()) AddAsAtFirst(entries, CString(kSystemPages));
    std::vector<unsigned> changed;
    kyRcGetRWFileArr(changed);
    for (const unsigned id : changed) {
        CString contents;
        if (kyRcLoadRWFile(id, contents))
            entries.push_back(
                {.name = CString(kSystemPages) + kyRcMapIDToFileName(id), .contents = std::move(contents)});
    }
}

// --- The look of the main windows, and what he has chosen for single symbols

// Secrets stay on this machine.
void WriteKey(CXmlNode node, const CSettingsKey& key)
{
    for (const CString& name : key.GetValueNames()) {
        const std::optional<SettingValue> value = key.Find(name);
        if (!value || (!std::holds_alternative<int>(*value) && !std::holds_alternative<CString>(*value))) continue;
        const bool isNumber = std::holds_alternative<int>(*value);
        CXmlNode item = node.AppendChild(isNumber ? "Number" : "Text");
        item.SetAttribute("Name", name);
        item.SetAttribute("Value", isNumber ? std::to_string(std::get<int>(*value)) : std::get<CString>(*value));
    }
    for (const CString& name : key.GetKeyNames()) {
        CXmlNode below = node.AppendChild("Key");
        below.SetAttribute("Name", name);
        WriteKey(below, key.GetKey(name));
    }
}

// What comes from outside cannot be endlessly deep.
bool ReadKey(const CXmlNode& node, CSettingsKey key, int levels = 10)
{
    if (levels == 0) return false;
    bool isWhole = true;
    for (const CXmlNode& item : node.GetChildren()) {
        const CString name = item.GetAttribute("Name");
        if (name.empty() || name.find('\\') != CString::npos) return false;
        if (item.GetName() == "Key") isWhole &= ReadKey(item, key.GetKey(name), levels - 1);
        if (item.GetName() == "Number") isWhole &= key.Set(name, item.GetInt("Value"));
        if (item.GetName() == "Text") isWhole &= key.Set(name, item.GetAttribute("Value"));
    }
    return isWhole;
}

// Nothing that the package lacks is left of it.
bool ReplaceKey(CSettingsKey key, const CString& contents)
{
    const CXmlNode root = ReadXml(contents);
    if (!root) return false;
    key.DeleteTree();
    return key.Create() && ReadKey(root, key);
}

void AddKey(std::vector<PackageEntry>& entries, const CString& name, const CSettingsKey& key)
{
    const CXmlNode root = MakeXml("Settings");
    WriteKey(root, key);
    entries.push_back({.name = name, .contents = WriteXml(root)});
}

// Each main window has settings of its own, also while it is closed.
void AddWindows(std::vector<PackageEntry>& entries)
{
    for (const CString& number : GetUserSettings({}).GetKeyNames()) {
        const CSettingsKey window = GetWindowSettings(ToInt(number), GetUserFolderName());
        if (number == std::to_string(ToInt(number)) && window.Exists())
            AddKey(entries, CString(kWindows) + number, window);
    }
}

// None: it is no entry of a window.
std::optional<CSettingsKey> FindWindow(const CString& name)
{
    const CString number = name.starts_with(kWindows) ? name.substr(kWindows.size()) : CString();
    if (number != std::to_string(ToInt(number))) return {};
    return GetWindowSettings(ToInt(number), GetUserFolderName());
}

// --- The safety limits: of all that concerns orders they alone travel, for without them he would trade unprotected.

void AddLimits(std::vector<PackageEntry>& entries)
{
    CTradePriceSetting others;
    others.m_SafeSetting = DealMgr()->RefreshTradeSetting().m_SafeSetting;
    const CTradeSafeSetting& limits = others.m_SafeSetting;
    if (!limits.stockLimits && !limits.futuresLimits && !limits.hongKongLimits) return; // nobody loses his own by these
    const CXmlNode root = MakeXml("Limits");
    others.Save(root);
    entries.push_back({.name = CString(kLimits), .contents = WriteXml(root)});
}

bool ReadLimits(const CString& contents)
{
    const CXmlNode root = ReadXml(contents);
    if (!root) return false;
    CTradePriceSetting others;
    others.Load(root);
    const CTradePriceSetting before = DealMgr()->RefreshTradeSetting();
    CTradePriceSetting edited = before;
    edited.m_SafeSetting = others.m_SafeSetting;
    DealMgr()->SaveTradeSetting(edited, before); // what a full disk refuses holds all the same
    return true;
}

// --- Files that he made

// None: it is not one of them.
std::optional<CString> FindOwnPlace(const CString& name)
{
    for (const auto& [folder, getPath] : kOwnFolders)
        if (const CString start = CString(folder) + "\\"; name.starts_with(start))
            return FindPlace(getPath(), name.substr(start.size()));
    return {};
}

struct Renamed {
    CString from;
    CString to;
};

CString FollowRenames(CString value, const std::vector<Renamed>& files)
{
    for (const auto& [from, to] : files) {
        if (FollowRename(value, from, to)) return value;
        TitledLink start = ReadOwnStartPage(value);
        if (!start.title.empty() && FollowRename(start.link, from, to)) return WriteOwnStartPage(start);
    }
    return value;
}

CString FollowRenamesIn(const CString& contents, const std::vector<Renamed>& files)
{
    const CXmlNode root = files.empty() ? CXmlNode() : ReadXml(contents);
    bool isChanged = false;
    for (CXmlNode node : root.SelectNodes("//*")) {
        for (const auto& [name, value] : node.GetAttributes()) {
            const CString followed = FollowRenames(value, files);
            if (followed == value) continue;
            node.SetAttribute(name, followed);
            isChanged = true;
        }
    }
    return isChanged ? WriteXml(root) : contents;
}

// His own files get names here that no others have. Favorites follow those of pages, and the settings follow both.
void FitIn(std::vector<PackageEntry>& entries)
{
    enum { Page, OwnFile, Setting };
    const auto getKind = [](const PackageEntry& entry) {
        if (entry.name.starts_with("Page\\")) return Page;
        return FindOwnPlace(entry.name) ? OwnFile : Setting;
    };
    std::ranges::stable_sort(entries, {}, getKind);
    std::vector<Renamed> renamed;
    std::set<CString> taken;
    for (PackageEntry& entry : entries) {
        if (!entry.contents || entry.name.starts_with(kBrought)) continue;
        if (getKind(entry) != Page) entry.contents = FollowRenamesIn(*entry.contents, renamed);
        const std::optional<CString> place = FindOwnPlace(entry.name);
        if (!place) continue;
        const auto serves = [&](const CString& path) {
            CString present;
            if (taken.contains(MakeLower(path))) return false;
            return ReadFile(path, present) ? present == *entry.contents : IsFreePath(path);
        };
        const std::optional<CString> path = MakeUniquePath(*place, serves);
        if (!path) continue;
        taken.insert(MakeLower(*path));
        if (*path == *place) continue;
        entry.name = GetFolderOf(entry.name) + "\\" + GetNameOf(*path);
        renamed.push_back({*place, *path});
    }
}

// --- Entries

bool TakeFile(const CString& path, const CString& contents)
{
    CString present;
    return (ReadFile(path, present) && present == contents) || WriteNewFile(path, contents);
}

bool TakeSettings(const CString& file, CString contents)
{
    const CString path = GetUserDataFolder() + "\\" + file;
    CXmlNode root = ReadXml(contents);
    if (std::ranges::count(kSettingFiles, file, &SettingFile::name) == 0 || !root) return false;
    if (file == kParameters) { // where his folders are is a matter of this machine
        root.SetAttribute("SaveSettingByAcc", ToAttr(GetSysParam().savesByAccount));
        contents = WriteXml(root);
    }
    if (!ReplaceFile(path, contents)) return false;
    ForgetWaitingFile(path);
    return true;
}

bool Take(const CString& name, const CString& contents)
{
    if (const std::optional<CSettingsKey> window = FindWindow(name)) return ReplaceKey(*window, contents);
    if (name == kSymbols) return ReplaceKey(GetSymbolChoices(), contents);
    if (name == kLimits) return ReadLimits(contents);
    if (name.starts_with(kSystemPages)) {
        const CString page = name.substr(kSystemPages.size());
        CString error, present;
        // What a full disk refuses holds all the same, and is written later.
        return kyRcSaveSysFile(page, contents, error) || (kyRcLoadFile(page, present) && present == contents);
    }
    if (name.starts_with(kSettings)) return TakeSettings(name.substr(kSettings.size()), contents);
    const std::optional<CString> place = FindOwnPlace(name);
    return place && TakeFile(*place, contents);
}

// What was as at first, or where nothing was before the import. A page that he has changed since is his.
bool TakeAway(const CString& name, const CString& brought)
{
    if (const std::optional<CString> place = FindOwnPlace(name)) {
        CString present;
        return !ReadFile(*place, present) || present != brought || DeleteFile(*place);
    }
    if (name.starts_with(kSystemPages)) {
        if (name == kSystemPages) kyRcDoResetSysFileAll();
        else kyRcDoResetSysFileByName(name.substr(kSystemPages.size()));
        return true;
    }
    if (std::optional<CSettingsKey> window = FindWindow(name)) return window->DeleteTree() || !window->Exists();
    const CString empty = WriteXml(MakeXml("None"));
    if (name == kLimits) return Take(name, empty);
    const CString file = name.starts_with(kSettings) ? name.substr(kSettings.size()) : CString();
    const auto* const setting = std::ranges::find(kSettingFiles, file, &SettingFile::name);
    if (setting == std::end(kSettingFiles)) return false;
    const CString path = GetUserDataFolder() + "\\" + file;
    if (!HasUserFile(path)) return true;
    if (setting->isShared) return Take(name, empty);
    ForgetWaitingFile(path);
    return DeleteFile(path) || !FileExists(path);
}

// As they will lie here. None: it is no package of settings.
std::optional<std::vector<PackageEntry>> ReadSettings(const CString& package)
{
    std::optional<std::vector<PackageEntry>> entries = ReadPackage(package);
    const auto isOfSettings = [](const PackageEntry& entry) {
        return entry.name.starts_with(kSettings) || entry.name == kSymbols;
    };
    if (!entries || std::ranges::none_of(*entries, isOfSettings)) return {};
    const auto isMark = [](const PackageEntry& entry) { return entry.name == kBrought; };
    const auto isThere = [](const PackageEntry& entry) {
        const std::optional<CString> place = FindOwnPlace(entry.name);
        return place && FileExists(*place);
    };
    // The import has left his own files as they were, and he may have gone on with them.
    if (std::erase_if(*entries, isMark) > 0) std::erase_if(*entries, isThere);
    FitIn(*entries);
    return entries;
}

void AddBrought(std::vector<PackageEntry>& entries, const CString& aboutToCome)
{
    std::set<CString> present;
    for (const PackageEntry& entry : entries)
        present.insert(MakeLower(entry.name));
    entries.push_back({.name = CString(kBrought), .contents = CString()});
    for (const PackageEntry& entry : ReadSettings(aboutToCome).value_or(std::vector<PackageEntry>()))
        if (entry.contents && !entry.name.starts_with(kBrought) && !present.contains(MakeLower(entry.name)))
            entries.push_back({.name = CString(kBrought) + entry.name, .contents = entry.contents});
}
} // namespace

bool WriteSettingsPackage(const CString& package, const CString& aboutToCome)
{
    if (IsWritableFolderAway()) return false; // all would seem to be as at first
    GetStockMgr()->GetSymbolListMgr()->SaveSymbolList();
    std::vector<PackageEntry> entries;
    AddSettings(entries);
    for (const auto& [name, getPath] : kOwnFolders)
        AddFolder(entries, name, getPath());
    AddSystemPages(entries);
    AddWindows(entries);
    AddKey(entries, CString(kSymbols), GetSymbolChoices());
    AddLimits(entries);
    if (!aboutToCome.empty()) AddBrought(entries, aboutToCome);
    return WritePackage(package, entries);
}

std::optional<FailedEntries> ReadSettingsPackage(const CString& package)
{
    const std::optional<std::vector<PackageEntry>> entries = ReadSettings(package);
    if (!entries) return {};
    const auto take = [](const CString& name, const CString& contents) {
        return name.starts_with(kBrought) ? TakeAway(name.substr(kBrought.size()), contents) : Take(name, contents);
    };
    FailedEntries failed;
    for (const PackageEntry& entry : *entries)
        if (!entry.contents || !take(entry.name, *entry.contents)) failed.push_back(entry.name);
    return failed;
}

CString GetRunningImport() { return GetUserDataFolder() + "\\Import.ksf"; }
