// The file that holds system files by name: the shipped "kyCommon.dll" and the customer's copies.
#pragma once

#include "core/Database.h"

// Both false when the file is missing or damaged.
bool OpenContainer(CDatabase& container, const CString& path);
bool CreateContainer(CDatabase& container, const CString& path); // what is whole of a damaged one is taken over

bool PutFile(CDatabase& container, const CString& name, std::string_view contents);
bool GetFile(CDatabase& container, const CString& name, CString& contents);
