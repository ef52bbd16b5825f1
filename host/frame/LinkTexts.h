// Small rules for the links and captions that the configuration holds.
#pragma once

#include "core/Text.h"

#include <optional>

// Puts the values in place of "%s", one after the other, and "%" in place of "%%". Addresses have other "%" too.
CString FillLink(std::string_view pattern, const std::vector<CString>& values);

// None unless there are digits and nothing else.
std::optional<int> ReadDigits(std::string_view text);

// A caption or a link may name a feature that the customer must have, behind ";FUNC:". The name is cut off.
bool HasUserFeature(CString& text);

// A link may be for customers with verified accounts alone, by a bit for each kind of verification; 0 is for all.
bool IsForThisLogin(int accountFlag);
// The module with the pages for watched accounts. Whoever must change his password first has another one.
int GetReportMenuId();

// Links of menus and bookmarks may be about the symbol in the symbol box.
inline constexpr const char* kMenuSymbol = "[Kyro.MENUSYMBOL]";
// When there is none, a web page has a symbol of its own, and others go on with theirs.
CString FillMenuSymbol(const CString& link, const CString& symbol);

// The part of the web server that has a symbol's pages; none when it is not known.
std::optional<CString> GetSymbolArea(const CString& symbol);
