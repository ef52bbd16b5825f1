/*
 * Lets the customer search for a symbol and hands on its id.
 */
#include "kyFindSymbol/FindSymbol.h"

#include "kySymbol/SymbolList.h"

bool DoQuery(CWnd* owner, CString& symbol)
{
    SymbolInfo chosen;
    const bool isChosen = CKYSymbolListMgr().DoSearchUI(owner, {}, chosen);
    // Replaced also when the result is false.
    symbol = chosen.id;
    return isChosen;
}
