// Texts as they stand in web addresses and forms.
#pragma once

#include "core/Text.h"

// Letters and digits stay, a blank becomes "+", every other byte "%" and two digits.
CString UrlEncode(std::string_view bytes);
// Ends where a "%" has no two digits after it.
CString UrlDecode(std::string_view text);
