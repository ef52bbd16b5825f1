// The tabs of what sectors are compared by.
#pragma once

#include "panes/PaneTabCtrl.h"

class CSectorModeData;

class CSectorChartTabCtrl : public CPaneTabCtrl
{
public:
    void FillTabs(bool single); // national indices have no shares
    void SelectFromSettings(const CSectorModeData& settings);
};
