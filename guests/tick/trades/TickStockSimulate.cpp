/*
 * Lists trial matches with bid, ask, price and volume, for stocks alone. For other symbols nothing
 * is requested and a notice is drawn in place of the list.
 */
#include "tick/trades/TickStockSimulate.h"

#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"

namespace
{
const RuntimeClass<CTickStockSimulate> record;
} // namespace

std::vector<int> CTickStockSimulate::GetColumns() const
{
    using namespace field;
    return {Time, BestBid, BestAsk, Price, Volume};
}

CString CTickStockSimulate::GetColumnTitle(int field) const
{
    if (field == field::Price) return text::TrialPriceColumn;
    return field == field::Volume ? CString(text::TrialVolumeColumn) : CTickTSWnd::GetColumnTitle(field);
}

// Also serves DrawList as the test for a stock, so changing when the button shows changes when the
// list is drawn.
bool CTickStockSimulate::HasOrderButton() const
{
    return GetCurrentStockAttr() && GetCurrentStockAttr()->GetSymbolType() == kTypeStock;
}

void CTickStockSimulate::UpdateTicks(CStockKey& key)
{
    if (key.GetSymbolType() == kTypeStock) key.UpdateTick(tick::TrialStocks);
}

void CTickStockSimulate::DrawList(CDC& dc)
{
    if (!GetCurrentStockAttr()) return;
    if (HasOrderButton()) CTickTSWnd::DrawList(dc);
    else DrawNotice(dc, text::NoTrialMatches);
}
