// Pages that are shown outside the program.
#pragma once

#include "core/Text.h"

// In the customer's own browser. He is told when there is none, or when the address is none of the web.
void OpenUrlInBrowser(const CString& address);
