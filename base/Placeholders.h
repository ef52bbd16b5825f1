// Links, menus and stored paths name what differs between installations and customers in brackets:
// "\[Kyro.USER]\Page\a.kyp", "https://[Kyro.HTMLSERVER]/news?ID=[Kyro.SYMBOL]".
#pragma once

#include "core/Text.h"

// With the values of the current login. A web address learns who the customer is, and where his files lie, only if it
// is trusted: whoever else wrote it finds the names still in it. The key for market data can be in such a text, so it
// is never for a log.
CString ExpandPlaceholders(const CString& text, const CString& symbol = {});

// For what is stored, so that it holds for another user and another folder too.
CString CollapsePlaceholders(const CString& text);

// "HOME" of "[Kyro.RCFILE]\HOME", a file that comes with the program; empty for everything else.
CString GetRcFileName(const CString& text);
