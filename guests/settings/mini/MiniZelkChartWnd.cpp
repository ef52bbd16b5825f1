/*
 * Sets a chart above a quote table whose height is 5 plus its rows: 4 rows of 20 give 85, and
 * without a symbol 5 remain.
 */
#include "settings/mini/MiniZelkChartWnd.h"

#include "tick/pane/TickModeData.h"

namespace
{
const RuntimeClass<CMiniZelkChartWnd> record;
const RuntimeClass<CMiniZelkQuoteWnd> recordOfQuote;
} // namespace

std::vector<CMQTabContainerWnd::ViewClass> CMiniZelkChartWnd::GetViewClasses() const
{
    return {{tickview::Chart, "CMQTickChartWnd"}, {tickview::Quote, "CMiniZelkQuoteWnd"}};
}

int CMiniZelkQuoteWnd::CalcPreferredHeight() const
{
    constexpr int kMargins = 5;
    const CStockKey* const key = GetCurrentStockAttr();
    return kMargins + (key ? GetLayout(*key).CountRows() * GetRowHeight() : 0);
}
