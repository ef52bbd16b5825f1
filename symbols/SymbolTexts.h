// What panes write of symbols.
#pragma once

#include "core/Text.h"

// Why there is nothing of it to show, and what he can do.
CString DescribeMissingSymbol(const CString& symbol);

CString StripExchangeSuffix(const CString& id); // "2330" of "2330.TW"

CString WrapHtml(const CString& head, const CString& body);
