#pragma once

#include "core/Settings.h"
#include "program/Edition.h"

// This program's entry in the list of the maker's programs that a user has.
inline CSettingsKey GetAppListKey(SettingsRoot root)
{
    return {root, Format("Software\\%s\\%s\\AppList\\%s", kEdition.company, kEdition.product, kEdition.id)};
}
