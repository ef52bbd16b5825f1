/*
 * Runs the quote of one option series as a tick pane with settings fixed in code. Create fills
 * settings_, ShowSeries then sets the symbol, and the subclass for calls or puts names the window
 * class of the single view. Both view classes take all their behaviour from CTickQuoteWnd.
 */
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
// GetChildViewClass returns these class names as text, so renaming a class means changing its
// string there too.
const RuntimeClass<CCallReportTickQuoteWnd> callView;
const RuntimeClass<CPutReportTickQuoteWnd> putView;
} // namespace

// The chain alone decides which series it shows, so its symbol is locked for everybody else.
bool CSeriesQuotePaneWnd::Create(CWnd& parent, int id)
{
    // Filled before CWnd::Create, since handlers that run during creation can already read them
    // through GetModeData.
    settings_.watchListID = {kListSymbols, {}};
    settings_.layout = ticklayout::Single;
    settings_.subchart = tickview::Quote;
    settings_.showTab = false;
    settings_.showBenchmark = false;
    settings_.lockSymbol = true;
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD, .doubleClicks = true});
}

void CSeriesQuotePaneWnd::SetFonts(const CModeData& settings)
{
    settings_.fontSize = settings.fontSize;
    settings_.textFont = settings.textFont;
    settings_.digitFont = settings.digitFont;
    settings_.useDefaultFaces = settings.useDefaultFaces;
    OnFontChanged();
}

std::vector<int> CSeriesQuotePaneWnd::GetKindsToShow() const
{
    // Without a stock key the list is empty, so no quote view is asked for.
    return GetStockKey() ? std::vector<int>{tickview::Quote} : std::vector<int>();
}

std::string_view CCallQuotePaneWnd::GetChildViewClass(int kind) const
{
    return kind == tickview::Quote ? "CCallReportTickQuoteWnd" : "";
}

std::string_view CPutQuotePaneWnd::GetChildViewClass(int kind) const
{
    return kind == tickview::Quote ? "CPutReportTickQuoteWnd" : "";
}
