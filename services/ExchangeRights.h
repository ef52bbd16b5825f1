// What the login says about the customer's rights to single exchanges.
#pragma once

#include "core/Text.h"

// By an exchange's id: the id of the source of its real-time data. 0: there is none.
int GetLoginKeyValueInt(const CString& key);

bool IsInExchAuthSet(int exchange);         // alerts and messages about its symbols are for him
int GetSymbolExchId(const CString& symbol); // 0: unknown

bool IsTrustLoginExchangeFlagged(); // he must sign for the data of the United States
