// How the report bar of a main window is divided.
#pragma once

#include "core/Settings.h"

class CTradeReportModeData
{
public:
    enum Layout { Merged = 0, Stacked = 1, SideBySide = 2 };

    void Load(const CSettingsKey& settings);
    void Save(CSettingsKey settings) const;

    int GetLayout() const { return layout_; }
    void SetLayout(int layout); // one that does not exist changes nothing

    // Where the bar between both lists stands in Stacked and in SideBySide; 0: in the middle.
    double GetRatio(int layout) const { return layout == Stacked ? stackedRatio_ : sideRatio_; }
    void SetRatio(int layout, double ratio) { (layout == Stacked ? stackedRatio_ : sideRatio_) = ratio; }

private:
    int layout_ = SideBySide;
    double stackedRatio_ = 0;
    double sideRatio_ = 0;
};
