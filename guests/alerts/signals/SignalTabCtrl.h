// The tabs of the signal pane: one for all conditions, and a number for each. What a number stands for, its tip tells.
#pragma once

#include "panes/PaneTabCtrl.h"

class CSignalUIDataManager;

class CSignalTabCtrl final : public CPaneTabCtrl
{
public:
    static constexpr ControlId<CSignalTabCtrl> kId{9182};

    explicit CSignalTabCtrl(const CSignalUIDataManager& signals) : signals_(signals) {}

    void FillTabs(int count); // the first one is chosen

protected:
    CString GetToolTipText(int tab) const override;
    CString GetMenuText(int tab) const override { return GetToolTipText(tab); }

private:
    const CSignalUIDataManager& signals_;
};
