// Builds folders.
#pragma once

#include "core/File.h"

// The folder with all that are missing above it; true when it is there afterwards.
inline bool gfnBuildFolders(const CString& path) { return CreateDirectory(path); }
