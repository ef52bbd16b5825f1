#include "base/UserFolders.h"

#include "program/Edition.h"

namespace
{
CString name;

// Every name has a folder of its own: what cannot stand in a path is written by its code.
CString MakeFolderName(const CString& text)
{
    constexpr std::string_view kSpecial = " \\/:*?\"<>|%";
    CString folder;
    for (const char letter : text) {
        const bool isSpecial = kSpecial.find(letter) != kSpecial.npos || (letter == '.' && folder.empty());
        folder += isSpecial ? Format("%%%02X", int{letter}) : CString(1, letter);
    }
    return folder;
}

CString GetFolder(const char* kind) { return (name.empty() ? "User\\" : "User\\" + name + "\\") + kind; }

CString GetSettingsPath(const CString& section)
{
    return Format("Software\\%s\\%s\\%s\\%s", kEdition.company, kEdition.product, kEdition.id, section);
}
} // namespace

void SetUserName(const CString& newName) { name = MakeFolderName(newName); }
CString GetUserFolderName() { return name; }

CString GetUserFolder() { return "User"; }
CString GetUserDataFolder() { return GetFolder("Data"); }
CString GetUserPageFolder() { return GetFolder("Page"); }
CString GetUserLayoutFolder() { return GetFolder("Layout"); }
CString GetUserFavoriteFolder() { return GetFolder("Favorite"); }
CString GetUserRecentPath() { return GetFolder("Recent"); }
CString GetUserSoundFolder() { return GetFolder("Sound"); }

void SetAppRegistryKey() { SetProfileKey(GetSettingsPath({})); }

CSettingsKey GetUserSettings(const CString& section) { return {SettingsRoot::User, GetSettingsPath(section)}; }
CSettingsKey GetMachineSettings(const CString& section) { return {SettingsRoot::Machine, GetSettingsPath(section)}; }
