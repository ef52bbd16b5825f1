// Corrects a tracked strategy: what each leg has cost and how many he holds, and at which gain or loss he is told.
#pragma once

#include "kyReport/ReportCtrl.h"
#include "kyUI/SpinBox.h"
#include "trade/strategies/tracking/StrategyHistory.h"

class CStrategyRecordEditSetting : public CDialog
{
public:
    static constexpr ControlId<CRevUvezudAzev> kReport{6948};
    enum Column { Product, Cost, Held };

    CStrategyRecordEditSetting(CWnd* owner, const CStrategyHistoryItem& item);
    ~CStrategyRecordEditSetting() override;

    const CStrategyHistoryItem& GetItem() const { return item_; }
    CRevUvezudAzev& GetReport() { return report_; }

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;

private:
    CStrategyHistoryItem item_;
    int takeProfit_;
    int stopLoss_;
    CDeltaSpinBox takeProfitBox_;
    CDeltaSpinBox stopLossBox_;
    CRevUvezudAzev report_;
};
