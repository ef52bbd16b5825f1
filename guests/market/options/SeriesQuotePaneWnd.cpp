#include "market/options/SeriesQuotePaneWnd.h"

#include "kyStock/StockKey.h"
#include "tick/views/TickQuoteWnd.h"

namespace
{
class CCallReportTickQuoteWnd : public CTickQuoteWnd
{
};
class CPutReportTickQuoteWnd : public CTickQuoteWnd
{
};
const RuntimeClass<CCallReportTickQuoteWnd> callView;
const RuntimeClass<CPutReportTickQuoteWnd> putView;
} // namespace

// The chain alone decides which series it shows, so its symbol is locked for everybody else.
bool CSeriesQuotePaneWnd::Create(CWnd& parent, int id)
{
    GetModeData()->lockSymbol = true;
    return CSingleViewPaneWnd::Create(parent, id, {.view = tickview::Quote});
}

std::string_view CCallQuotePaneWnd::GetChildViewClass(int kind) const
{
    return kind == tickview::Quote ? "CCallReportTickQuoteWnd" : "";
}

std::string_view CPutQuotePaneWnd::GetChildViewClass(int kind) const
{
    return kind == tickview::Quote ? "CPutReportTickQuoteWnd" : "";
}
