// Why the market stands still for this customer, in words that say what he can do. Windows ask whenever they are
// painted: a main window repaints all that is in it when the state of the connection changes.
#pragma once

#include "core/Ids.h"

// Of the prices that a page shows; empty: they live.
CString GetReasonOfStandstill();

// What a window says that waits for data: what it is reading, or why that does not come.
CString GetWaitingText(TextId reading);
