// For files that their customer would hardly miss.
#pragma once

#include "core/File.h"

// As ReplaceFile, without a wait for the disk: a power cut may cost the file.
bool ReplaceUnflushed(const CString& path, std::string_view contents, FileError* error = nullptr);
