// What the floating window of the mini mode shows: the day of a symbol above its quote, without tabs.
#pragma once

#include "trade/mini/MiniTradeQuoteWnd.h"

class CMiniZelkChartWnd : public CMiniTradeQuoteWnd
{
protected:
    std::vector<CMQTabContainerWnd::ViewClass> GetViewClasses() const override;
};
