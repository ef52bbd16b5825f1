/*
 * Gathers a user's settings into named package entries and puts such entries back. The start of an
 * entry's name tells Take where it belongs: a settings file, a system page, a window, a folder of
 * the user's, or the one entry for symbols. Writing and reading share the constants for these
 * names, so a changed constant makes older packages unreadable in that part. Settings of windows
 * and symbols travel as XML trees through WriteKey and ReadKey. An entry that cannot be taken is
 * reported by name, and the others are still read.
 */
#include "links/packages/SettingsPackage.h"

#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "core/File.h"
#include "core/WaitingFiles.h"
#include "core/Xml.h"
#include "kyRcFile/RcFile.h"
#include "kyUtil/SaveUserFile.h"
#include "links/packages/Package.h"
#include "symbols/StockMgr.h"
#include "symbols/StoredValues.h"

#include <algorithm>

namespace
{
// Each file holds one subject. What sends orders, and who may, is not among them.
constexpr const char* kSettingFiles[] = {"SysParam.xml",
                                         "SymbolList.xml",
                                         "TitleList.xml",
                                         "PageNo.xml",
                                         "AlertList.xml",
                                         "AutoPlayList.xml",
                                         "BookMark.xml",
                                         "CommonPage.xml",
                                         "ChartStyle.xml",
                                         "minimode.xml",
                                         "def.xml"};

struct OwnFolder {
    const char* name;
    CString (*getPath)();
};
constexpr OwnFolder kOwnFolders[] = {{"Page", GetUserPageFolder},
                                     {"Layout", GetUserLayoutFolder},
                                     {"Favorite", GetUserFavoriteFolder},
                                     {"Sound", GetUserSoundFolder}};

constexpr std::string_view kSettings = "Data\\", kSystemPages = "System\\", kWindows = "Window\\", kSymbols = "Symbols";

void AddFile(std::vector<PackageEntry>& entries, const CString& name, const CString& path)
{
    // A file that cannot be read gets no entry, and the package is made without it.
    if (CString contents; ReadUserFile(path, contents))
        entries.push_back({.name = name, .contents = std::move(contents)});
}

void AddFolder(std::vector<PackageEntry>& entries, const CString& name, const CString& path)
{
    for (const FileInfo& file : ListFiles(path + "\\*.*")) {
        // The entry's name mirrors the path below the folder: a file "a.xml" in the subfolder "My"
        // of "Page" becomes "Page\My\a.xml".
        const CString below = name + "\\" + file.name, source = path + "\\" + file.name;
        if (file.isFolder) AddFolder(entries, below, source);
        else AddFile(entries, below, source);
    }
}

void AddSystemPages(std::vector<PackageEntry>& entries)
{
    std::vector<unsigned> changed;
    kyRcGetRWFileArr(changed);
    for (const unsigned id : changed) {
        CString contents;
        // Stored under its file name instead of its number, because Take hands that name to
        // kyRcSaveSysFile.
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
        // Just numbers and texts get an element. A value of another kind is left out here, and so
        // is a name whose value is not found.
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
    // The root counts as a level: keys nested nine deep below it are read, and a tenth gives
    // false.
    if (levels == 0) return false;
    // Combined with &=, which does not stop early: after a value that cannot be set the next ones
    // are still tried, and the result stays false.
    bool isWhole = true;
    for (const CXmlNode& item : node.GetChildren()) {
        const CString name = item.GetAttribute("Name");
        // An empty name or one with a backslash ends the reading of this key. What was set before
        // it remains, and the caller goes on with the key's neighbors.
        if (name.empty() || name.find('\\') != CString::npos) return false;
        if (item.GetName() == "Key") isWhole &= ReadKey(item, key.GetKey(name), levels - 1);
        if (item.GetName() == "Number") isWhole &= key.Set(name, item.GetInt("Value"));
        if (item.GetName() == "Text") isWhole &= key.Set(name, item.GetAttribute("Value"));
    }
    return isWhole;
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
        // The way to a number and back lets plain numbers through alone: "2" stays "2", while "02"
        // or a word does not match and is no window.
        if (number == std::to_string(ToInt(number)) && window.Exists())
            AddKey(entries, CString(kWindows) + number, window);
    }
}

bool ReadWindow(const CString& number, const CString& contents)
{
    // The same test as in AddWindows, made before ReadKey so that a name which is no plain number
    // changes no settings.
    return number == std::to_string(ToInt(number)) &&
           ReadKey(ReadXml(contents), GetWindowSettings(ToInt(number), GetUserFolderName()));
}

// --- Entries

// The same file again is not taken twice.
bool TakeFile(const CString& folder, const CString& name, const CString& contents)
{
    const std::optional<CString> place = FindPlace(folder, name);
    CString present;
    // Equal contents count as taken, so reading a package twice makes no second copies.
    if (place && ReadFile(*place, present) && present == contents) return true;
    // A different file of that name is kept, and the new one goes to a path of its own. Without a
    // place in the folder the entry fails.
    const std::optional<CString> path = place ? MakeUniquePath(*place) : std::nullopt;
    return path && WriteNewFile(*path, contents);
}

bool Take(const CString& name, const CString& contents)
{
    if (name.starts_with(kWindows)) return ReadWindow(name.substr(kWindows.size()), contents);
    if (name == kSymbols) return ReadKey(ReadXml(contents), GetStoredValues());
    if (name.starts_with(kSystemPages)) {
        const CString page = name.substr(kSystemPages.size());
        CString error, present;
        // What a full disk refuses holds all the same, and is written later.
        return kyRcSaveSysFile(page, contents, error) || (kyRcLoadFile(page, present) && present == contents);
    }
    if (name.starts_with(kSettings)) {
        const CString file = name.substr(kSettings.size()), path = GetUserDataFolder() + "\\" + file;
        // The order matters: the name must be in the list and the contents must be XML before the
        // present file is replaced. An entry for a file outside the list is refused, and a damaged
        // one leaves the old file as it was.
        if (std::ranges::count(kSettingFiles, file) == 0 || !ReadXml(contents) || !ReplaceFile(path, contents))
            return false;
        // An older version still waiting to be written would otherwise replace the imported one
        // later.
        ForgetWaitingFile(path);
        return true;
    }
    for (const auto& [folder, getPath] : kOwnFolders)
        if (const CString start = CString(folder) + "\\"; name.starts_with(start))
            return TakeFile(getPath(), name.substr(start.size()), contents);
    return false;
}
} // namespace

bool WriteSettingsPackage(const CString& package)
{
    // Comes before the files are gathered, or changes to the lists that are not saved yet would be
    // missing from the package.
    GetStockMgr()->GetSymbolListMgr()->SaveSymbolList();
    std::vector<PackageEntry> entries;
    for (const char* const file : kSettingFiles)
        AddFile(entries, CString(kSettings) + file, GetUserDataFolder() + "\\" + file);
    for (const auto& [name, getPath] : kOwnFolders)
        AddFolder(entries, name, getPath());
    AddSystemPages(entries);
    AddWindows(entries);
    AddKey(entries, CString(kSymbols), GetStoredValues());
    return WritePackage(package, entries);
}

std::optional<FailedEntries> ReadSettingsPackage(const CString& package)
{
    const std::optional<std::vector<PackageEntry>> entries = ReadPackage(package);
    const auto isSetting = [](const PackageEntry& entry) { return entry.name.starts_with(kSettings); };
    // At least one entry below "Data\" is required, and this is settled before the first Take. A
    // package of pages alone is therefore turned down with nothing changed.
    if (!entries || std::ranges::none_of(*entries, isSetting)) return {};
    FailedEntries failed;
    // An entry without contents counts as failed. An empty result means that everything was taken,
    // unlike the missing one above.
    for (const PackageEntry& entry : *entries)
        if (!entry.contents || !Take(entry.name, *entry.contents)) failed.push_back(entry.name);
    return failed;
}
