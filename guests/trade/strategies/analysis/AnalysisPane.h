// The ticked legs over the levels of the index, as curves or as a table, for the days that he wants to hold them.
#pragma once

#include "trade/strategies/analysis/PayOffChart.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"
#include "ui/ReportControl.h"

class CStrategyAnalysisPane : public CXTResizeDialog
{
public:
    explicit CStrategyAnalysisPane(CWnd* owner);
    ~CStrategyAnalysisPane() override;

    const CStrategyModel& GetModel() const { return model_; }
    CPayOffChart& GetChart() { return chart_; }
    CXTPReportControl& GetTable() { return table_; }
    void SetLegs(const OrderArray& orders); // Recalculate follows
    void Recalculate(double ranges);

protected:
    bool OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}

private:
    class CPointRow;

    void FillLegBox();
    void ShowDays();
    void OnDaysTyped();
    void SetDays(int days);
    void OnTab(int) { ShowResult(); }
    void ShowResult();
    void ShowTable();
    std::optional<int> GetRun() const; // none: all

    CStrategyModel model_;
    double ranges_ = 2;
    int holdingDays_ = 0; // 0: until the first leg ends
    CComboBox metric_;
    CComboBox legs_;
    CEdit days_;
    CSliderCtrl slider_;
    CTabCtrl tabs_;
    CPayOffChart chart_{model_};
    CXTPReportControl table_;
    int tableLowest_ = 0; // the level of its first row
};
