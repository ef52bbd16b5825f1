/*
 * Builds the folder and settings paths of the current user, and copies or moves data between
 * shared and personal places. SetUserName stores the name already escaped, and the personal
 * getters read it when they are called, so a path fetched earlier still points to the former user.
 * Bulk operations return false when some part failed, and what they did until then is not undone.
 */
#include "base/UserFolders.h"

#include "core/File.h"
#include "edition/Edition.h"

#include <algorithm>

namespace
{
constexpr const char* kNextToShare = "NextToShare";
CString name;

CString GetFolder(const char* kind) { return (name.empty() ? "User\\" : "User\\" + name + "\\") + kind; }

bool CopyFolder(const CString& from, const CString& to)
{
    bool isWhole = true;
    for (const FileInfo& file : ListFiles(from + "\\*")) {
        const CString source = from + "\\" + file.name, target = to + "\\" + file.name;
        // A file that is already in the target counts as done and is not overwritten. A failure
        // only clears isWhole; the loop goes on and copies what it can.
        if (file.isFolder ? !CopyFolder(source, target) : !FileExists(target) && !CopyFile(source, target))
            isWhole = false;
    }
    return isWhole;
}

CString GetSettingsPath(const CString& section)
{
    return Format("Software\\%s\\%s\\%s\\%s", kEdition.company, kEdition.product, kEdition.id, section);
}
} // namespace

CString MakeFolderName(const CString& text)
{
    constexpr std::string_view kSpecial = " \\/:*?\"<>|%";
    CString folder;
    for (const char letter : text) {
        // The percent sign is escaped too, so that "a/b" becomes "a%2Fb" while "a%2Fb" becomes
        // "a%252Fb". A leading dot is escaped as well: ".." turns into "%2E." and cannot name the
        // parent folder.
        const bool isSpecial = kSpecial.find(letter) != kSpecial.npos || (letter == '.' && folder.empty());
        folder += isSpecial ? Format("%%%02X", int{letter}) : CString(1, letter);
    }
    return folder;
}

void SetUserName(const CString& newName) { name = MakeFolderName(newName); }
CString GetUserFolderName() { return name; }

CString GetUserFolder() { return "User"; }
CString GetUserDataFolder() { return GetFolder("Data"); }
CString GetUserPageFolder() { return GetFolder("Page"); }
CString GetUserLayoutFolder() { return GetFolder("Layout"); }
CString GetUserFavoriteFolder() { return GetFolder("Favorite"); }
CString GetUserRecentPath() { return GetFolder("Recent"); }
CString GetUserSoundFolder() { return GetFolder("Sound"); }

// "Data" comes last: once it is there, nothing is copied again.
bool TakeSharedFolders()
{
    bool isWhole = true;
    // With &= the call is made even after a failure, so one bad folder does not hold up the later
    // ones.
    for (const char* const kind : {"Page", "Layout", "Favorite", "Recent", "Sound", "Data"})
        isWhole &= CopyFolder(GetUserFolder() + "\\" + kind, GetFolder(kind));
    return isWhole;
}

bool ShareFoldersOf(const CString& folderName)
{
    bool isWhole = true;
    const CString own = GetUserFolder() + "\\" + folderName;
    for (const FileInfo& folder : ListFiles(own + "\\*")) {
        const CString shared = GetUserFolder() + "\\" + folder.name;
        if (FolderExists(shared)) KeepAside(shared);
        isWhole &= MoveFile(own + "\\" + folder.name, shared);
    }
    return isWhole;
}

CString GetNextToShare() { return GetUserSettings("Settings").GetText(kNextToShare); }

bool SetNextToShare(const CString& folderName)
{
    return folderName == GetNextToShare() || GetUserSettings("Settings").Set(kNextToShare, folderName);
}

void SetAppRegistryKey() { SetProfileKey(GetSettingsPath({})); }

CSettingsKey GetUserSettings(const CString& section) { return {SettingsRoot::User, GetSettingsPath(section)}; }
CSettingsKey GetMachineSettings(const CString& section) { return {SettingsRoot::Machine, GetSettingsPath(section)}; }

bool CopySettings(const CSettingsKey& from, CSettingsKey to)
{
    const auto copyValue = [&](const CString& each) {
        const std::optional<SettingValue> value = from.Find(each);
        return value && to.Set(each, *value);
    };
    const auto copyKey = [&](const CString& each) { return CopySettings(from.GetKey(each), to.GetKey(each)); };
    // Create comes first so that a key without values is copied as well. The first failure ends
    // the copy.
    return to.Create() && std::ranges::all_of(from.GetValueNames(), copyValue) &&
           std::ranges::all_of(from.GetKeyNames(), copyKey);
}
