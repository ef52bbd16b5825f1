// An alert of the customer's that was met, as the lists of the day show it.
#pragma once

#include "KyAlert/AlertList.h"
#include "ZelkSymbolAlertData/AlertItem.h"
#include "core/Time.h"

class CStockKey;

std::shared_ptr<ZelkSymbolAlertCenterDataItem> MakeAlertItem(const CStockKey& key, const AlertCondition& condition,
                                                             CTime now);
void ShowAlertSymbol(const CString& symbol); // in the window that he used last
