// Whether a symbol's prices are those of this moment.
#pragma once

#include "core/Text.h"

// The line lives, and the quote has come since somebody wants it. What is known from an earlier look may be hours old.
bool HasCurrentQuote(const CString& symbol);
