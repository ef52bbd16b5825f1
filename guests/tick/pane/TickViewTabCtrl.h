// The tabs by which the customer chooses a view of a symbol's page. A tab's data is its kind.
#pragma once

#include "panes/PaneTabCtrl.h"

class CColorSet;
class CTickModeData;

class CTickViewTabCtrl : public CPaneTabCtrl
{
public:
    // A single view gets no tab.
    void Refresh(const CTickModeData& settings, const CColorSet& colors, const std::vector<int>& kinds, int current);
};
