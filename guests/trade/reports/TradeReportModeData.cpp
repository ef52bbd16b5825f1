/*
 * Keeps the chosen layout and one split ratio for each divided layout, and moves them to and from
 * the settings.
 */
#include "trade/reports/TradeReportModeData.h"

namespace
{
constexpr const char* kLayout = "Layout";
constexpr const char* kRatio = "PaneRatio";

// Whatever was stored, no list is squeezed out of sight.
double ToRatio(const CString& text)
{
    const double ratio = ToDouble(text);
    // A stored 1.5 becomes 0, the middle.
    return ratio > 0 && ratio < 1 ? ratio : 0;
}
} // namespace

void CTradeReportModeData::Load(const CSettingsKey& settings)
{
    *this = {};
    // A stored 7 changes nothing, which leaves the SideBySide just set by the reset.
    SetLayout(settings.GetInt(kLayout, SideBySide));
    const std::vector<CString> ratios = Split(settings.GetText(kRatio), ",");
    if (!ratios.empty()) stackedRatio_ = ToRatio(ratios[0]);
    if (ratios.size() > 1) sideRatio_ = ToRatio(ratios[1]);
}

void CTradeReportModeData::Save(CSettingsKey settings) const
{
    settings.Set(kLayout, layout_);
    settings.Set(kRatio, Format("%f,%f", stackedRatio_, sideRatio_));
}

void CTradeReportModeData::SetLayout(int layout)
{
    if (layout >= Merged && layout <= SideBySide) layout_ = layout;
}
