// What stands below the legs of strategies: their figures, the chart of the index, and the analysis. He moves the
// borders between them.
#pragma once

#include "trade/strategies/analysis/AnalysisPane.h"
#include "trade/strategies/analysis/StrategyKChart.h"
#include "trade/strategies/analysis/SummaryPane.h"
#include "ui/Docking.h"

class CStrategyPanes : public CWnd
{
public:
    CStrategyPanes();
    ~CStrategyPanes() override;

    bool Create(CWnd& parent) { return CWnd::Create({.parent = &parent, .style = WS_CHILD | WS_VISIBLE}); }
    void SetLegs(const OrderArray& orders); // those that he has ticked; again after each change
    void OnPriceChanged();                  // of one of them, or of the index; nothing while it is out of sight

    CStrategyAnalysisPane& GetAnalysis() { return analysis_; }

    bool PreTranslateMessage(const Msg& msg) override { return docking_.PreTranslateMessage(msg); }

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;

private:
    void Recalculate();
    void Relayout() { OnSize(GetClientRect().Size()); }

    CXTPDockingPaneManager docking_;
    CStrategySummaryPane summary_{this};
    CStrategyKChart chart_;
    CStrategyAnalysisPane analysis_{this};
    CTimer recalculation_{this, &CStrategyPanes::Recalculate};
    CXTPDockingPane* summaryPane_ = nullptr; // while nothing is laid out
    int summaryHeight_ = 0;
    int width_ = 0;
};
