// What the floating window of the mini mode shows: the day of a symbol above its quote, without tabs.
#pragma once

#include "tick/hosted/MQTickViews.h"
#include "trade/mini/MiniTradeQuoteWnd.h"

class CMiniZelkChartWnd : public CMiniTradeQuoteWnd
{
protected:
    std::vector<CMQTabContainerWnd::ViewClass> GetViewClasses() const override;
};

// The table alone, which leaves room for the chart.
class CMiniZelkQuoteWnd : public CMQTickQuoteWnd
{
public:
    int CalcPreferredHeight() const override;

protected:
    QuoteLayout GetLayout(const CStockKey& key) const override { return {.upper = GetQuoteLayout(key).upper}; }
};
