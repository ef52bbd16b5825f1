/*
 * Turns what a customer typed into a symbol id, and an id into the text that is shown for it. The
 * silent look-up goes from the exact code to looser readings, and the search dialog opens only
 * when that has found nothing. All look-ups go through the stock manager; while there is none,
 * they find nothing.
 */
#include "symbols/SymbolResolution.h"

#include "RvProxy/RvProxy.h"
#include "symbols/StockMgr.h"

namespace
{
std::optional<CString> LookUpID(const CSymbolTableMgr& table, const CString& code)
{
    CString id;
    return table.LookUpSymbolGetString(field::ID, code, {}, id) ? std::optional(id) : std::nullopt;
}

// Without a code every symbol of that name fits. None unless exactly one does.
std::optional<CString> LookUpName(const CSymbolTableMgr& table, const CString& name, const CString& code = {})
{
    std::vector<SymbolInfo> found = table.FindSymbols(name);
    // Only names that are equal apart from upper and lower case stay, and with a code that must be
    // equal too. Two symbols of one name therefore give nothing, rather than the wrong one.
    std::erase_if(found, [&](const SymbolInfo& symbol) {
        return CompareNoCase(symbol.name, name) != 0 || (!code.empty() && CompareNoCase(symbol.code, code) != 0);
    });
    return found.size() == 1 ? std::optional(found.front().id) : std::nullopt;
}
} // namespace

std::optional<CString> LookUpTypedSymbol(const CString& typed)
{
    const CString text = Trim(typed);
    if (text.empty() || !GetStockMgr()) return {};
    const CSymbolTableMgr& table = *GetStockMgr()->GetSymbolTableMgr();
    // The order matters: a text that is a symbol's code is taken as such before it is tried as a
    // name.
    if (const auto id = LookUpID(table, text)) return id;
    // ".ABC" is looked up as "ABC" under kExchNone. A leading point settles the reading, so names
    // are not tried after it.
    if (text.starts_with('.')) return LookUpID(table, RvGetZelkID(kExchNone, Mid(text, 1)));
    if (const auto id = LookUpName(table, text)) return id;

    // The text is trimmed, so the blank can't come first and the code before it is never empty.
    const int blank = Find(text, " ");
    if (blank < 0) return {};
    // The name tells apart the symbols of one code on several exchanges.
    const CString code = Left(text, blank);
    const auto named = LookUpName(table, Trim(Mid(text, blank)), code);
    // If the name doesn't settle it, the code alone decides.
    return named ? named : LookUpID(table, code);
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

std::optional<ResolvedSymbol> ResolveSymbolText(CWnd* owner, const CString& typed)
{
    const auto id = FindSymbolInList(owner, typed);
    // An id without an info text counts as not found, so that a result has both.
    const auto text = id ? GetSymbolInfoText(*id) : std::nullopt;
    if (!text) return {};
    return ResolvedSymbol{.id = *id, .text = *text};
}

std::optional<ResolvedSymbol> ResolveSymbolInControl(CWnd& control)
{
    const HWND handle = control.GetSafeHwnd();
    if (!handle) return {};
    const auto symbol = ResolveSymbolText(control.GetTopLevel(), control.GetWindowText());
    // The search dialog may have been open in between, and the control may be gone since. It is
    // looked up again by its handle before it is touched.
    if (!FromHandle(handle)) return {};
    if (symbol) control.SetWindowText(symbol->text);
    return symbol;
}

std::optional<CString> GetSymbolInfoText(const CString& id)
{
    SymbolInfo symbol;
    if (!GetStockMgr() || !GetStockMgr()->GetSymbolTableMgr()->GetSymbolInfo(id, symbol)) return {};
    return FormatSymbolInfoText(symbol);
}

CString FormatSymbolInfoText(const SymbolInfo& symbol)
{
    // On a default exchange the code is enough, as "2330"; otherwise the full id is shown, as
    // "2330.TW".
    const bool isUsual = GetStockMgr() && GetStockMgr()->GetSymbolListMgr()->IsDefaultExchange(symbol.exchange);
    return (isUsual ? symbol.code : symbol.id) + " " + symbol.name;
}

CString ConvertSymbolID(const CString& id, SymbolNaming naming)
{
    const CString name = GetSymbolName(id);
    if (name.empty()) return id;
    if (naming == SymbolNaming::Name) return name;
    // A name was found, so there is a stock manager and it needs no test here.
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
    // The last point counts: "2330.TW" gives "TW". Without a point, or with it only in front, the
    // result is empty.
    return point > 0 ? Mid(id, point + 1) : CString();
}

bool IsKnownSymbol(const CString& id)
{
    return !id.empty() && GetStockMgr() && LookUpID(*GetStockMgr()->GetSymbolTableMgr(), id);
}
