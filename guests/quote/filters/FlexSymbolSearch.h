// Where the service is that finds contracts by a query. The login names it.
#pragma once

#include "core/Text.h"

CString GetFlexSymbolSearchUrl(const CString& json, const CString& kind); // empty, and logged: it names none
CString BuildFilterBaseUrl();
