// Links, menus and stored paths name what differs between installations and customers in brackets:
// "\[Kyro.USER]\Page\a.kyp", "http://[Kyro.HTMLSERVER]/news?ID=[Kyro.SYMBOL]".
#pragma once

#include "core/Text.h"

// With the values of the current login. The key for market data can be among them: such a text is for the servers of
// the program alone, and never for a log.
CString ExpandPlaceholders(const CString& text, const CString& symbol = {});

// The same for the address of a web page: a foreign one learns nothing of the customer or of his machine.
CString ExpandWebAddress(const CString& address, const CString& symbol = {});

// For what is stored, so that it holds for another user and another folder too.
CString CollapsePlaceholders(const CString& text);

// "HOME" of "[Kyro.RCFILE]\HOME", a file that comes with the program; empty for everything else.
CString GetRcFileName(const CString& text);
