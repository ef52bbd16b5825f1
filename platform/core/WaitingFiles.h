// What a full disk refuses waits here, and is tried again until it is written: also when its customer has left since.
// Windows' thread.
#pragma once

#include "core/Text.h"

#include <functional>

using FileWriter = std::function<bool(const CString& contents)>;

// Takes the place of what waits under this path. False: it waits now.
bool WriteOrWait(const CString& path, const CString& contents, FileWriter write);
const CString* FindWaitingFile(const CString& path); // null: none, and what the disk has is the newest
bool ForgetWaitingFile(const CString& path);         // false: none has waited

bool WriteWaitingFiles();    // false: some still wait, or settings do
bool WriteWaitingSettings(); // those of core/Settings.h alone; the log has the reason why they wait. Any thread
