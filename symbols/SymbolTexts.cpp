/*
 * Makes texts for symbols: why one is missing, an id without its exchange, and a small HTML page.
 * DescribeMissingSymbol goes from the empty symbol to the missing right, then to data still
 * loading, and calls a symbol unknown only when none of these applies.
 */
#include "symbols/SymbolTexts.h"

#include "kyStock/StockKey.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"
#include "services/Standstill.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"

namespace
{
bool IsExchangeSuffix(const CString& suffix)
{
    for (int exchange = kExchTW; exchange <= kExchGE; ++exchange) {
        // An empty suffix belongs to no exchange here, even if one has an empty suffix itself.
        if (!suffix.empty() && CompareNoCase(GetExchangeSuffix(exchange), suffix) == 0) return true;
    }
    return false;
}
} // namespace

CString DescribeMissingSymbol(const CString& symbol)
{
    if (symbol.empty()) return text::TypeASymbol;
    const CSymbolTableMgr& table = *GetStockMgr()->GetSymbolTableMgr();
    const CString exchange = table.GetSymbolAndExchID(symbol).second;
    if (IsExchangeSuffix(exchange) && !table.IsAuthorizedExch(exchange))
        return Format(text::SymbolWithoutRight, symbol);
    // Who asks may not have heard of it yet. It may come between the two questions.
    const bool isComing = MayStillCome(symbol) || IsKnownSymbol(symbol);
    return isComing ? GetWaitingText(text::Loading) : Format(text::SymbolUnknown, symbol);
}

CString StripExchangeSuffix(const CString& id)
{
    const CString trimmed = TrimRight(id);
    if (CStockMgr* const stocks = GetStockMgr()) return stocks->GetSymbolTableMgr()->GetSymbolAndExchID(trimmed).first;
    // Without a stock manager the text is cut at its last point; a text that has none stays whole.
    return trimmed.substr(0, trimmed.rfind('.'));
}

CString WrapHtml(const CString& head, const CString& body)
{
    return "<html><head>" + head + "</head>" + body + "</html>";
}
