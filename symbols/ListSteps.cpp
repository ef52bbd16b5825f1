/*
 * Walks a list as a ring: from index 0 of 5, step -1 gives (0 - 1 + 5) % 5 = 4.
 */
#include "symbols/ListSteps.h"

#include "symbols/StockList.h"

CString GetListNeighbour(const CStockList& list, const CString& symbol, int step)
{
    const int count = list.GetCount();
    int index = list.FindSymbol(symbol);
    if (index < 0) return list.GetSymbolID(0);
    do
        index = (index + step + count) % count;
    while (list.FindSymbol(list.GetSymbolID(index)) != index);
    return list.GetSymbolID(index);
}
