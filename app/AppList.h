// The list of the maker's programs that a user has, in the settings store: each with its version and those before it.
#pragma once

#include "core/Settings.h"

CSettingsKey GetAppListKey(SettingsRoot root); // this program's entry

void WriteAppList();
// The version that an entry names goes to the end of its history.
void AddVersionToHistory(const CSettingsKey& entry);
