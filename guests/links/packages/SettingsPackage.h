// What a customer has set up, on its way to another machine: lists, columns, alerts, bookmarks, colors and whatever
// else stands in his folder, his pages, how his main windows look, and the safety limits for his orders. Accounts,
// passwords and the other settings for orders stay where they are.
#pragma once

#include "links/packages/PagePackage.h"

// The way back from one that is about to be imported also knows what that brings where nothing is yet.
bool WriteSettingsPackage(const CString& package, const CString& aboutToCome = {});
// Settings take the place of those that are there; files that he made, such as pages, come beside them. None: it is no
// such package, and nothing has changed.
std::optional<FailedEntries> ReadSettingsPackage(const CString& package);
// A copy of the package lies here while an import runs. One that is found at his login was cut off.
CString GetRunningImport();
