// Who is trusted by the pages inside the program, and pages that are shown outside it.
#pragma once

#include "core/Text.h"

// Once, before the first page: the servers of the login get headers, cookies and the script bridge.
void SetUpWebPages();

// In the customer's own browser. He is told when there is none, or when the address is none of the web.
void OpenUrlInBrowser(const CString& address);
