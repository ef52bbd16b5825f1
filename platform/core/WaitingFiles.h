// What a full disk refuses waits here, and is tried again until it is written: also when its customer has left since.
// So does what need not hold up the customer. Windows' thread.
#pragma once

#include "core/Text.h"

#include <functional>
#include <optional>

using FileWriter = std::function<bool(const CString& contents)>;

// Takes the place of what waits under this path.
void NoteWaitingFile(const CString& path, const CString& contents, FileWriter write);
bool WriteWaitingFile(const CString& path); // false: it waits on
// The same without waiting for the disk. Empty: it is being written, and `tell` is called by another thread once it is
// time to ask again.
std::optional<bool> WriteWaitingFileBeside(const CString& path, const std::function<void()>& tell);
// Notes the contents and has them stored: at once, or in another way. False: they wait now.
using FileStorer = std::function<bool(const CString& path)>;
bool WriteOrWait(const CString& path, const CString& contents, FileWriter write,
                 const FileStorer& store = WriteWaitingFile);
const CString* FindWaitingFile(const CString& path); // null: none, and what the disk has is the newest
bool ForgetWaitingFile(const CString& path);         // false: none has waited

bool WriteWaitingFiles();    // false: some still wait, or settings do
bool WriteWaitingSettings(); // those of core/Settings.h alone; the log has the reason why they wait. Any thread
