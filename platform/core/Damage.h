// Files that can't be read. Nothing in them is lost, and their customer learns of it.
#pragma once

#include "core/Text.h"

enum class FileTrouble {
    None,
    Damaged, // it was kept under another name
    Newer,   // of a later version; it is kept before it is written over
};

// As KeepAside, told in the log.
CString KeepDamaged(const CString& path);

std::vector<CString> TakeDamaged(); // the paths of all since the last call; any thread
