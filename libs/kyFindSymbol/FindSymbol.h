// The search for a symbol on behalf of web pages.
#pragma once

#include "core/Text.h"

class CWnd;

// Lets the customer choose. The id ("2330.TW") goes to the page as it is; false and empty when he chose nothing.
bool DoQuery(CWnd* owner, CString& symbol);
