// The quick-trade window with the oldest ladder. No command opens it.
#pragma once

#include "trade/quick/QuickTradeWnd.h"

class CQuickTradeWnd3 : public CQuickTradeWnd
{
public:
    CQuickTradeWnd3();

private:
    bool RunSettingsDialog() override;
    void OnFill() override { RequeryPositions(); }
};
