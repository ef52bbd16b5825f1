// What a customer has set up, on its way to another machine: lists, columns, bookmarks, colors and whatever else stands
// in his folder, his pages, and how his main windows look. Accounts, passwords and the settings for orders stay where
// they are.
#pragma once

#include "links/packages/PagePackage.h"

bool WriteSettingsPackage(const CString& package);
// Settings take the place of those that are there; files that he made, such as pages, come beside them. None: it is no
// such package, and nothing has changed.
std::optional<FailedEntries> ReadSettingsPackage(const CString& package);
