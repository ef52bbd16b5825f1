// An alert of the customer's that was met, as the lists of the day show it.
#pragma once

#include "KyAlert/AlertWatch.h"
#include "ZelkSymbolAlertData/AlertItem.h"
#include "core/Time.h"

CTime GetMoment(const CAlertWatch::Hit& hit, CTime now); // when it was met; it may be found later
std::shared_ptr<ZelkSymbolAlertCenterDataItem> MakeAlertItem(const CAlertWatch::Hit& hit, CTime now);
void ShowAlertSymbol(const CString& symbol); // in the window that he used last
