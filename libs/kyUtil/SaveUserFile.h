// Saves what LoadUserFile reads. What a full disk refuses waits in memory (core/WaitingFiles.h), and is read from
// there.
#pragma once

#include "core/WaitingFiles.h"
#include "kyUtil/UserFile.h"

// As SaveXmlFile and ReplaceFile. False: it waits.
bool SaveUserFile(const CString& path, CXmlNode root, int version);
bool SaveUserFile(const CString& path, const CString& contents, const FileStorer& store = WriteWaitingFile);
bool WriteUserFile(const CString& path, const CString& contents); // false: nothing waits, and the file is as it was

bool ReadUserFile(const CString& path, CString& contents); // as ReadFile

// Gives a file that is damaged, or that only a later version knows, another name. Nothing replaces it before.
void KeepUserFile(const CString& path);
void KeepNewerFile(const CString& path, int version); // where it is of a later version than this one
