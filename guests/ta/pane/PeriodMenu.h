#pragma once

#include "ui/Menu.h"

class CStockKey;

// The periods in which the K charts of this symbol can be shown; its commands are cmd::SetPeriod.
CMenu MakePeriodMenu(const CStockKey& key);
void RemoveMissingPeriods(CMenu& menu, const CStockKey& key);
