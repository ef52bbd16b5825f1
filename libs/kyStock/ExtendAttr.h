// Attributes beside the fields: texts of named values, 'V1="2026" V4="C"'.
#pragma once

#include "RvProxy/Feed.h"

// Null when the symbol lacks it.
const CString* FindExtendAttr(const FeedSymbol& symbol, int number);

// False, and the value stays as it is, when the text has no such name.
bool ParseExtAttr(std::string_view text, std::string_view name, CString& value);
bool FindExtAttrField(const FeedSymbol& symbol, int number, std::string_view name, CString& value);
