// Whether a price may be offered to somebody who trades.
#pragma once

#include "core/Text.h"

// The market has told its quote since somebody wants it. What is known of another symbol may be hours old, and nothing
// tells when its quote comes and is still the same.
bool HasCurrentQuote(const CString& symbol);
