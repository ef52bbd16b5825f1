// Where this edition keeps what belongs to its user: folders, and keys of the settings store. The folders change when
// another customer logs in, so ask each time.
#pragma once

#include "core/Settings.h"

// Every name has a folder of its own: what cannot stand in a path is written by its code.
CString MakeFolderName(const CString& name);

// Customers who keep their settings apart have folders of their own below "User"; the empty name is for all others.
// Whatever the name, the folder lies there.
void SetUserName(const CString& name);
CString GetUserFolderName();

CString GetUserFolder();     // "User", without the name
CString GetUserDataFolder(); // "User\A123\Data", as the next ones
CString GetUserPageFolder();
CString GetUserLayoutFolder();
CString GetUserFavoriteFolder();
CString GetUserRecentPath();
CString GetUserSoundFolder();
// What all customers share so far, for one who gets folders of his own. Files that he has stay. False: some can't be
// written.
bool TakeSharedFolders();
// The other way round: what this customer has becomes everybody's. What all have shared so far stays beside it.
bool ShareFoldersOf(const CString& folderName);
// Whose that will be at the next login, for until then he works in his own. Empty: nobody's.
CString GetNextToShare();
bool SetNextToShare(const CString& folderName);

// From now on GetProfileInt and its kin work below the key of GetUserSettings.
void SetAppRegistryKey();

CSettingsKey GetUserSettings(const CString& section);         // of this user of the machine
CSettingsKey GetMachineSettings(const CString& section);      // of whoever installed the program
bool CopySettings(const CSettingsKey& from, CSettingsKey to); // with the keys in it
