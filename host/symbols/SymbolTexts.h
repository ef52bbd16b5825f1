// Texts as panes of web pages write them.
#pragma once

#include "core/Text.h"

CString StripExchangeSuffix(const CString& id); // "2330" of "2330.TW"

CString WrapHtml(const CString& head, const CString& body);
