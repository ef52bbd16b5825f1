// The settings of a chart that is always drawn in the same way, whatever the customer has chosen for that of the day.
#pragma once

#include <memory>

class CTickModeData;

// By minute, without indicator, average and other symbols. The view is its kind.
std::unique_ptr<CTickModeData> MakeChartSettings(int view);

// From those of the page; there may be none.
void TakeFonts(CTickModeData& settings, const CTickModeData* from);

// The fonts, the scale and its labels, and how the line is drawn.
void TakeChartLook(CTickModeData& settings, const CTickModeData& from);
