// The list of the maker's programs that a user has, in the settings store: each with its version and those before it.
#pragma once

#include "program/AppListKey.h"

void WriteAppList();
// The version that an entry names goes to the end of its history.
void AddVersionToHistory(const CSettingsKey& entry);
