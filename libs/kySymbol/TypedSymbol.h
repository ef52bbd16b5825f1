// Which symbol a customer means by what he has typed.
#pragma once

#include "core/Text.h"

#include <optional>

class CSymbolTableMgr;

// The one that is meant by "2330", "2330.TW", its name, or its code with a blank and its name. ".TXFA7" is a code as
// its exchange writes it, and "5" is 00005.HK as long as no other code has that number.
std::optional<CString> LookUpTypedSymbol(const CSymbolTableMgr& table, const CString& typed);

// All of that name, in whichever Chinese characters he writes it.
std::vector<CString> LookUpNamed(const CSymbolTableMgr& table, const CString& name);
