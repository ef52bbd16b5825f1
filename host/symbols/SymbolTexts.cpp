/*
 * Cuts the exchange off a symbol id, by the symbol table or else at the last point, and puts page
 * parts into an HTML frame.
 */
#include "symbols/SymbolTexts.h"

#include "kyStock/StockKey.h"
#include "symbols/StockMgr.h"

CString StripExchangeSuffix(const CString& id)
{
    const CString trimmed = TrimRight(id);
    if (CStockMgr* const stocks = GetStockMgr()) return stocks->GetSymbolTableMgr()->GetSymbolAndExchID(trimmed).first;
    return trimmed.substr(0, trimmed.rfind('.'));
}

CString WrapHtml(const CString& head, const CString& body)
{
    return "<html><head>" + head + "</head>" + body + "</html>";
}
