/*
 * Builds the paths of the user's folders and the settings keys. The folders, except the plain
 * root, depend on one shared name that is read at each call, so a path fetched before
 * SetUserFolderName keeps the old name. Settings keys ignore that name.
 */
#include "base/UserFolders.h"

#include "program/Edition.h"

namespace
{
CString name;

// With the name "A1", "Data" gives "User\A1\Data"; with no name it gives "User\Data".
CString GetFolder(const char* kind) { return (name.empty() ? "User\\" : "User\\" + name + "\\") + kind; }

CString GetSettingsPath(const CString& section)
{
    return Format("Software\\%s\\%s\\%s\\%s", kEdition.company, kEdition.product, kEdition.id, section);
}
} // namespace

void SetUserFolderName(const CString& newName) { name = newName; }
CString GetUserFolderName() { return name; }

CString GetUserFolder() { return "User"; }
CString GetUserDataFolder() { return GetFolder("Data"); }
CString GetUserPageFolder() { return GetFolder("Page"); }
CString GetUserLayoutFolder() { return GetFolder("Layout"); }
CString GetUserFavoriteFolder() { return GetFolder("Favorite"); }
CString GetUserRecentFolder() { return GetFolder("Recent"); }
CString GetUserSoundFolder() { return GetFolder("Sound"); }

CSettingsKey GetUserSettings(const CString& section) { return {SettingsRoot::User, GetSettingsPath(section)}; }
CSettingsKey GetMachineSettings(const CString& section) { return {SettingsRoot::Machine, GetSettingsPath(section)}; }
