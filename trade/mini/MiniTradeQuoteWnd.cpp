/*
 * Shows a symbol's title above a tab container that stands in the pane's chart place. The views
 * behind the tabs come from GetViewClasses, which the odd lot window overrides; the rest of the
 * work is common to both.
 */
#include "trade/mini/MiniTradeQuoteWnd.h"

#include "tick/pane/TickModeData.h"
#include "tick/pane/TickTitleWnd.h"

namespace
{
const RuntimeClass<CMiniTradeQuoteWnd> record;
const RuntimeClass<CMiniTradeOddQuoteWnd> recordOfOddLots;

constexpr int kContainer = tickview::Chart; // its place among the views of the pane
} // namespace

std::vector<CMQTabContainerWnd::ViewClass> CMiniTradeQuoteWnd::GetViewClasses() const
{
    return {{tickview::Chart, "CMQTickChartWnd"},
            {tickview::Quote, "CMQTickQuoteWnd"},
            {tickview::Trades, "CMQTickTSWnd"},
            {tickview::Candles, "CMQTickKWnd"},
            {tickview::Integrated, "CIntegratedInfoWnd"},
            {tickview::IntegratedTwo, "CIntegratedInfoTwoWnd"}};
}

std::vector<CMQTabContainerWnd::ViewClass> CMiniTradeOddQuoteWnd::GetViewClasses() const
{
    return {{tickview::OddLotChart, "CMQTickOddChartWnd"},
            {tickview::OddLotQuote, "CMQTickOddQuoteWnd"},
            {tickview::OddLotTrades, "CMQTickOddTSWnd"}};
}

std::string_view CMiniTradeQuoteWnd::GetChildViewClass(int kind) const
{
    return kind == kContainer ? "CMQTabContainerWnd" : std::string_view();
}

CMQTabContainerWnd& CMiniTradeQuoteWnd::GetContainer() const
{
    // The cast throws if another view stands there, and the pointer is not checked, so the views
    // must have been created first.
    return dynamic_cast<CMQTabContainerWnd&>(*GetView(kContainer));
}

bool CMiniTradeQuoteWnd::OnCreate()
{
    if (!CTickPaneWnd::OnCreate()) return false;
    // Asked for here and not in a constructor, where the override for odd lots would not be
    // reached yet.
    GetContainer().SetViewClasses(GetViewClasses());
    return true;
}

std::vector<int> CMiniTradeQuoteWnd::GetKindsToShow() const
{
    // Without a symbol key no view is shown.
    return GetStockKey() ? std::vector{kContainer} : std::vector<int>();
}

void CMiniTradeQuoteWnd::Layout()
{
    CRect rest = GetClientRect(), title = rest;
    // The title never exceeds the window: with a title height of 24, a window 200 high leaves 176
    // for the tabs, and one 10 high leaves none.
    title.bottom = rest.top = std::min(title.top + GetTitleWnd().GetTitleHeight(), title.bottom);
    GetTitleWnd().MoveWindow(title);
    GetTitleWnd().ShowWindow(true);
    GetContainer().MoveWindow(rest);
    Invalidate();
}
