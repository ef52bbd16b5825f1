// The language library, and what the program itself knows before it is loaded.
#pragma once

#include "core/Ids.h"

namespace text
{
inline constexpr TextId LoginServers{44320};
inline constexpr TextId Region{60108};
} // namespace text

// Loads the library for a choice of language: 0 as the region has it, 1 traditional, 2 simplified Chinese. If it is not
// installed, the other one serves. The answer is the region of the library that serves now, "TW" or "CN"; it is empty
// when there is none, and the reason tells why.
CString LoadLanguageLibrary(int language, CString* reason = nullptr);
CString GetAppRegionCode(); // of the library that serves
