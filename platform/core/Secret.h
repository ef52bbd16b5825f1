// Passwords and the like on their way into files. They are encrypted with a key that lies in the user's own folder and
// that only this user can read.
#pragma once

#include "core/Text.h"

CString ProtectSecret(std::string_view secret);                      // empty when there is no key
bool RevealSecret(std::string_view protectedBytes, CString& secret); // false when the bytes or the key are others
