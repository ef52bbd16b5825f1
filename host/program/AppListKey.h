#pragma once

#include "core/Settings.h"
#include "edition/Edition.h"

// The list of the maker's programs that a user has, and this program's entry in it.
inline CSettingsKey GetAppListRoot(SettingsRoot root)
{
    return {root, Format("Software\\%s\\%s\\AppList", kEdition.company, kEdition.product)};
}
inline CSettingsKey GetAppListKey(SettingsRoot root) { return GetAppListRoot(root).GetKey(CString(kEdition.id)); }
