// All strikes at which a strategy can be had, with what each of them costs, earns and risks. He orders those that he
// chooses.
#pragma once

#include "kyReport/ReportCtrl.h"
#include "kyStock/StockkeyPool.h"
#include "trade/strategies/rules/RuleBase.h"
#include "trade/strategies/rules/StrategyFigures.h"
#include "ui/Dialog.h"
#include "ui/Edits.h"

class CStrategyCompareDlg : public CXTResizeDialog
{
public:
    CStrategyCompareDlg(CWnd* owner, const CRuleBase& rule, const CString& name);
    ~CStrategyCompareDlg() override;

    static constexpr ControlId<CRevUvezudAzev> kReport{7016};
    CRevUvezudAzev& GetReport() { return report_; }
    const CStrategyPackVector& GetChosenPacks() const { return chosen_; }

protected:
    bool OnInitDialog() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnOK() override;

private:
    class CRow;

    void FillList();
    void UpdateRows();
    void ShowRecommended();
    void OnSeriesReloaded();
    void Recalculate();
    void CalcMissing();
    int OnRvNotify(const RvNotify& notify);

    const CRuleBase rule_;
    const CString name_;
    CStrategyPackVector chosen_;
    indexoptions::CQuotes index_;
    CStockkeyPoolMgr quotes_;
    int subscription_ = 0;
    bool hadPrice_ = false; // of the index, when the list was filled
    CTimer missing_{this, &CStrategyCompareDlg::CalcMissing};
    CComboBox month_;
    CComboBox spacing_;
    CNumEdit ranges_;
    CRevUvezudAzev report_;
};
