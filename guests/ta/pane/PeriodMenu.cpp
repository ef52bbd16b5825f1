/*
 * Copies the first popup of the K chart menu and drops the three adjusted periods from it when the
 * symbol's key reports no adjusted data.
 */
#include "ta/pane/PeriodMenu.h"

#include "kyStock/StockKey.h"
#include "resources/commands/Panes.h"
#include "resources/menus/Technical.h"

CMenu MakePeriodMenu(const CStockKey& key)
{
    CMenu periods = *CMenu(menu::KChart).GetItems().front().popup;
    RemoveMissingPeriods(periods, key);
    return periods;
}

void RemoveMissingPeriods(CMenu& menu, const CStockKey& key)
{
    if (key.IsAdjustDataAvailable()) return;
    for (const CommandId adjusted : {cmd::DailyAdjusted, cmd::WeeklyAdjusted, cmd::MonthlyAdjusted})
        menu.Remove(adjusted);
}
