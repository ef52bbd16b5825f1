// An alert of a strategy's sensor, which comes as JSON.
#pragma once

#include "ZelkSymbolAlertData/AlertItem.h"

// Never null. A text that can't be read gives an item without a symbol, and so does one that names none.
std::shared_ptr<ZelkSymbolAlertCenterDataItem> ParseSensorAlertJson(const CString& text);
