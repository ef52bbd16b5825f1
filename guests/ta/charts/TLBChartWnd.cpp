// The three-line break chart: a column only where the close makes a new high or low, whatever time has passed.
#include "ta/charts/TAChartWnd.h"

namespace
{
class CTLBChartWnd : public CTAChartWnd
{
public:
    std::vector<std::vector<CString>> GetExportTable() const override { return {}; }
    bool AllowsTimeSection() const override { return false; }

    // Drawings on columns would not fit the bars of the same dates.
    CString GetSubChartName(int subChart) const override { return subChart == 0 ? "6" : Format("6.1,%d", subChart); }

private:
    int GetLineBreaks() const override { return std::max(GetHostModeData().GetTLBCount(), 1); }
    int GetTitleBar() const override { return analysis_.GetPeriodBars().GetCount() - 1; }

    KChartPeriod GetIndicators() const override
    {
        KChartPeriod period = GetDefaultPeriod(analysis_.GetFrequency());
        for (CKChartSubSetting& sub : period.subs)
            sub.isShown = sub.indicator.id == indicator::Volume;
        return period;
    }

    TAPlotOptions GetOptions() const override
    {
        TAPlotOptions options = CTAChartWnd::GetOptions();
        options.charts = {kMainChart, 0};
        options.selected.reset();
        options.highLow = false;
        return options;
    }
};

const RuntimeClass<CTLBChartWnd> record;
} // namespace
