/*
 * Takes a quote as current only while the market is alive and counts the symbol as loaded.
 */
#include "kyStock/CurrentQuote.h"

#include "RvProxy/Market.h"

bool HasCurrentQuote(const CString& symbol)
{
    const SymbolPtr found = CMarket::Get().IsAlive() ? CMarket::Get().Find(symbol) : nullptr;
    return found && CMarket::Get().CountLoaded({found}) > 0;
}
