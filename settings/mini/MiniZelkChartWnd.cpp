#include "settings/mini/MiniZelkChartWnd.h"

#include "tick/pane/TickModeData.h"

namespace
{
const RuntimeClass<CMiniZelkChartWnd> record;
} // namespace

std::vector<CMQTabContainerWnd::ViewClass> CMiniZelkChartWnd::GetViewClasses() const
{
    return {{tickview::Chart, "CMQTickChartWnd"}, {tickview::Quote, "CMQTickQuoteWnd"}};
}
