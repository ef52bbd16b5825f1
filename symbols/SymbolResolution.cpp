/*
 * Turns typed text into symbol ids, and ids into texts, with the tables of the stock manager.
 * FindSymbolInList opens the dialog only when the lookup finds nothing. MayStillCome asks the
 * market instead, to tell a symbol not yet loaded from an unknown one.
 */
#include "symbols/SymbolResolution.h"

#include "RvProxy/Market.h"
#include "kySymbol/TypedSymbol.h"
#include "symbols/StockMgr.h"

std::optional<CString> LookUpTypedSymbol(const CString& typed)
{
    return GetStockMgr() ? LookUpTypedSymbol(*GetStockMgr()->GetSymbolTableMgr(), typed) : std::nullopt;
}

std::optional<CString> AskForSymbol(CWnd* owner, const CString& typed)
{
    SymbolInfo chosen;
    if (!GetStockMgr() || !GetStockMgr()->GetSymbolListMgr()->DoSearchUI(owner, Trim(typed), chosen)) return {};
    return chosen.id;
}

std::optional<CString> FindSymbolInList(CWnd* owner, const CString& typed)
{
    const auto id = LookUpTypedSymbol(typed);
    return id ? id : AskForSymbol(owner, typed);
}

std::optional<CString> GetSymbolInfoText(const CString& id)
{
    SymbolInfo symbol;
    if (!GetStockMgr() || !GetStockMgr()->GetSymbolTableMgr()->GetSymbolInfo(id, symbol)) return {};
    return FormatSymbolInfoText(symbol);
}

CString FormatSymbolInfoText(const SymbolInfo& symbol)
{
    const bool isUsual = GetStockMgr() && GetStockMgr()->GetSymbolListMgr()->IsDefaultExchange(symbol.exchange);
    // "2330" and the name for a usual exchange, "2330.TW" and the name for another.
    return (isUsual ? symbol.code : symbol.id) + " " + symbol.name;
}

CString ConvertSymbolID(const CString& id, SymbolNaming naming)
{
    const CString name = GetSymbolName(id);
    if (name.empty()) return id;
    if (naming == SymbolNaming::Name) return name;
    // The stock manager exists here, because without it the name would have been empty.
    return Format("%s(%s)", name, GetStockMgr()->HandleDefaultExchangeSymbol(id));
}

CString GetSymbolName(const CString& id)
{
    CString name;
    if (GetStockMgr()) GetStockMgr()->LookUpSymbolGetString(field::Name, id, {}, name);
    return name;
}

CString GetSymbolExchangePart(const CString& id)
{
    const int point = ReverseFind(id, ".");
    // The last point counts: "A.B.US" gives "US". Without a point, or with nothing before it, the
    // result is empty.
    return point > 0 ? Mid(id, point + 1) : CString();
}

bool IsKnownSymbol(const CString& id)
{
    CString known;
    return !id.empty() && GetStockMgr() && GetStockMgr()->LookUpSymbolGetString(field::ID, id, {}, known);
}

bool MayStillCome(const CString& id)
{
    const std::vector<ExchangeInfo> exchanges = CMarket::Get().GetExchanges();
    const auto own =
        std::ranges::find_if(exchanges, [suffix = GetSymbolExchangePart(id)](const ExchangeInfo& exchange) {
            return CompareNoCase(GetExchangeSuffix(exchange.id), suffix) == 0;
        });
    // While no exchanges are listed, any id may still come. After that its suffix must belong to a
    // listed exchange, in capitals or not, for which the market has no facts yet.
    return exchanges.empty() || (own != exchanges.end() && CMarket::Get().GetAllFacts(own->id).empty());
}
