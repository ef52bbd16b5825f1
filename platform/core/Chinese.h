// Who writes in traditional characters and who in simplified ones means the same names.
#pragma once

#include "core/Text.h"

CString ToSimplified(std::string_view text); // each character alone; all others stay
CString ToOwnScript(std::string_view text);  // as the program's own texts are written: the same, but for 後 and 於
