// Filters for a list of deals in short-term bills: by the kind of bill and of deal.
#pragma once

#include "tick/bills/ChoiceStripWnd.h"

// To the list; 0 stands for all.
inline constexpr Message<void(int kind)> WM_BILLKIND{0x800};
inline constexpr Message<void(int kind)> WM_DEALKIND{0x801};

class CTickChartTSSelectWnd : public CChoiceStripWnd
{
public:
    CTickChartTSSelectWnd();

    void SetNotifyWnd(HWND list) { list_ = list; }

protected:
    void OnChosen(int group) override;

private:
    HWND list_;
};
