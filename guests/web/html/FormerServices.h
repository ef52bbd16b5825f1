// What is left of the brokerage's former web services. The section "Web" of "ky.ini" names it.
#pragma once

#include "core/Text.h"

// "ExcludedService": a text in the addresses of a service that still answers for itself. The page map is not asked
// about them, and the history keeps the link that led there.
bool IsExcludedService(const CString& address);

// "ContentHosts": the name and the number of the former content server, with "," between them. Its pages are titled
// by their file: "report_htm". Empty for any other address.
CString GetContentPageName(const CString& address);
