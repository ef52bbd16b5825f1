// The notice in the corner of the screen when an alert is met. It stays until he has closed it.
#pragma once

#include "ui/Popup.h"

struct ZelkSymbolAlertCenterDataItem;

// What its links do, as its owner is told.
enum class AlertLink : int { Close = 1, CloseAll, Symbol, Buy, Sell, History };

std::unique_ptr<CPopup> MakeAlertPopup(const ZelkSymbolAlertCenterDataItem& alert, const CString& value);
