// The K chart of the index beside strategies, with its volume. He changes its period, and nothing else.
#pragma once

#include "kyUI/Buttons.h"
#include "ta/charts/TAChartOf.h"

class CStrategyKChart : public CTAChartOf<CToolPaneBase>
{
public:
    CStrategyKChart();
    ~CStrategyKChart() override;

    bool IsToolUsable(int) const override { return false; }
    bool AllowsPlacement() const override { return false; }
    bool CanInspect() const override { return false; }

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}

private:
    void OnColorsChanged();
    void LoadChartData();
    int OnRvNotify(const RvNotify& notify);
    void ShowPeriodMenu();
    bool IsPeriodChosen(int place) const;
    void ChoosePeriod(int place);

    int frequency_ = kDay;
    CKYIconButton button_;
};
