/*
 * Picks the companion that a table's settings call for, and cuts strips off the top of an area.
 */
#include "quote/QuoteCompanion.h"

#include "quote/QuotePaneWnd.h"
#include "quote/filters/QuoteFilter.h"
#include "quote/warrants/WarrantAnalysis.h"
#include "quote/warrants/WarrantSearchBar.h"

CRect CQuoteCompanion::PlaceAbove(CWnd& strip, int height, CRect area)
{
    // A strip taller than the area is cut: 30 in an area from 0 to 20 ends at 20 and leaves none.
    const int bottom = std::min(area.top + height, area.bottom);
    strip.MoveWindow({area.left, area.top, area.right, bottom});
    strip.ShowWindow(true);
    area.top = bottom;
    return area;
}

void CQuoteCompanion::EditColumns() { table_.EditColumns(); }

std::unique_ptr<CQuoteCompanion> MakeQuoteCompanion(CQuotePaneWnd& table)
{
    const CQuoteModeData& settings = table.GetSettings();
    // The filter's type is asked first and outranks the table's own.
    if (settings.filter.showType == 0 || settings.filter.showType == 1) return std::make_unique<CQuoteFilter>(table);
    switch (settings.showType) {
    case ShowType::WarrantAnalysis: return std::make_unique<CWarrantAnalysis>(table);
    case ShowType::WarrantSearch: return std::make_unique<CWarrantSearch>(table);
    default: return nullptr;
    }
}
