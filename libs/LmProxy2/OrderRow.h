// The order of which a pushed row tells.
#pragma once

#include "LmProxy2/TradeNotify.h"

Lm_TT ReadTradeType(int code); // rows number two of them in their own way

// Fills in what concerns the order. False when the row tells of none.
bool ReadOrder(const CString& row, LmTradeNotify& notify);
