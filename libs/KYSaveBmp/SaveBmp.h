#pragma once

#include "core/Text.h"

class CBitmap;

// As an uncompressed BMP file. False: a file that was there is as it was.
[[nodiscard]] bool SaveDIB(const CBitmap& picture, const CString& path);
