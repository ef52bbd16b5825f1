// Who is trusted by the pages inside the program, and pages that are shown outside it.
#pragma once

#include "core/Text.h"

// Once, before the first page: the servers of the login get headers, cookies and the script bridge.
void SetUpWebPages();

// In the customer's own browser, or without one in a window of the program. He is told of an address not of the web.
void OpenUrlInBrowser(const CString& address);
