// The key figures and the Greeks of the ticked legs, and how far the index may move.
#pragma once

#include "trade/strategies/analysis/StrategyModel.h"
#include "ui/Dialog.h"
#include "ui/Edits.h"
#include "ui/Lists.h"

inline constexpr double kUsualRanges = 2;

// To the parent: he wants to know it for another range.
inline constexpr Message<void()> WM_RANGESCHANGED{0x5B0};

class CStrategySummaryPane : public CXTResizeDialog
{
public:
    explicit CStrategySummaryPane(CWnd* owner);
    ~CStrategySummaryPane() override;

    double GetRanges() const { return ranges_; }
    void FillSummary(const CStrategyModel& model);
    int GetHeight() const { return GetTemplateSize().cy; }

protected:
    bool OnInitDialog() override;
    void OnSize(CSize size) override;
    void OnOK() override { Recalculate(); } // the Enter key
    void OnCancel() override {}

private:
    void Recalculate();

    double ranges_ = kUsualRanges;
    CNumEdit edit_;
    CListCtrl list_;
};
