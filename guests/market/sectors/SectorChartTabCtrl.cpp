/*
 * Fills the tabs with one chart or three and keeps the selected tab in step with the type in the
 * settings.
 */
#include "market/sectors/SectorChartTabCtrl.h"

#include "market/sectors/SectorModeData.h"
#include "resources/texts/Market.h"

void CSectorChartTabCtrl::FillTabs(bool single)
{
    constexpr TextId kTexts[] = {text::SectorRatioChart, text::SectorShareChart, text::SectorShareGapChart};
    const int count = single ? 1 : static_cast<int>(std::size(kTexts));
    SetShowRotationBtn(!single);
    if (GetTabCount() == count) return;
    RemoveAllTabs();
    for (int tab = 0; tab < count; ++tab)
        InsertTab(-1, kTexts[tab]);
}

void CSectorChartTabCtrl::SelectFromSettings(const CSectorModeData& settings)
{
    // Types count from 1, tabs from 0; a type without a tab leaves the selection alone.
    if (settings.type >= 1 && settings.type <= GetTabCount()) SetCurSel(settings.type - 1);
}
