/*
 * Tells whether a symbol is both found and counted as loaded.
 */
#include "kyTrade/CurrentQuote.h"

#include "RvProxy/Market.h"

bool HasCurrentQuote(const CString& symbol)
{
    const SymbolPtr found = CMarket::Get().Find(symbol);
    return found && CMarket::Get().CountLoaded({found}) > 0;
}
