// System files: pages, layouts and tables that come with the program, by name. A customer who changes one has a copy
// of his own from then on, which goes before the shipped one. A name comes from links and is only ever a key.
#pragma once

#include "core/Text.h"

#include <functional>

// Opens what was shipped, and the customer's copies for this region ("TW", "CN"). Called again whenever the copies may
// be others. True without any copy.
bool kyRCFileInit(const CString& region);
void kyRCSetPath(const CString& userDataFolder); // where the copies are; empty: none yet

bool kyRcLoadFile(const CString& name, CString& contents);                          // false when there is no such file
bool kyRcLoadShippedFile(const CString& name, CString& contents);                   // whatever he has changed
bool kyRcSaveSysFile(const CString& name, const CString& contents, CString& error); // false: it waits (WaitingFiles.h)
// It holds at once, but the disk gets it from WriteWaitingFile, by the path that this answers with. Empty: there is no
// customer's folder yet.
// Another program may store the file before that. `merge` then makes one of both, by what stood there when this one
// was changed; it is called by another thread.
using FileMerge = std::function<CString(const CString& before, const CString& now, const CString& contents)>;
CString kyRcNoteSysFile(const CString& name, const CString& contents, const FileMerge& merge = {});

// Back to the shipped version; true when there was a copy.
bool kyRcDoResetSysFileByName(const CString& name);
bool kyRcDoResetSysFileAll();

int kyRcIsLoadFromRC(); // 1: a changed system page counts as changed

// The files that have a copy, to compare it with the shipped version after an update.
void kyRcGetRWFileArr(std::vector<unsigned>& ids);
CString kyRcMapIDToFileName(unsigned id);
bool kyRcLoadSysFile(unsigned id, CString& contents); // as shipped
bool kyRcLoadRWFile(unsigned id, CString& contents);  // as changed
