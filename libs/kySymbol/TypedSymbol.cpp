#include "kySymbol/TypedSymbol.h"

#include "RvProxy/RvProxy.h"
#include "core/Chinese.h"
#include "kySymbol/SymbolTable.h"

#include <functional>

namespace
{
std::optional<CString> LookUpID(const CSymbolTableMgr& table, const CString& code)
{
    CString id;
    return table.LookUpSymbolGetString(field::ID, code, {}, id) ? std::optional(id) : std::nullopt;
}

// None unless exactly one of those that a search for the text finds is meant.
std::optional<CString> LookUpOnly(const CSymbolTableMgr& table, const CString& text,
                                  const std::function<bool(const SymbolInfo&)>& isMeant)
{
    std::vector<SymbolInfo> found = table.FindSymbols(text);
    std::erase_if(found, [&](const SymbolInfo& symbol) { return !isMeant(symbol); });
    return found.size() == 1 ? std::optional(found.front().id) : std::nullopt;
}

// Without a code every symbol of that name fits.
std::optional<CString> LookUpName(const CSymbolTableMgr& table, const CString& name, const CString& code = {})
{
    return LookUpOnly(table, name, [&](const SymbolInfo& symbol) {
        return CompareNoCase(ToSimplified(symbol.name), ToSimplified(name)) == 0 &&
               (code.empty() || CompareNoCase(symbol.code, code) == 0);
    });
}

// Only the codes of Hong Kong are numbers, whose leading zeros may be missing: "6203" and "006203" are two companies.
// Its stocks have five digits; "0005.HK" is a page of the exchange.
std::optional<CString> LookUpNumber(const CSymbolTableMgr& table, const CString& number)
{
    constexpr std::size_t kDigits = 5;
    if (number.find_first_not_of("0123456789") != CString::npos) return {};
    const auto strip = [](const CString& code) {
        return code.substr(std::min(code.find_first_not_of('0'), code.size()));
    };
    const auto isOfHongKong = [](const CString& id) { return id.ends_with(".HK"); };
    const auto id = LookUpOnly(table, number, [&](const SymbolInfo& symbol) {
        return strip(symbol.code) == strip(number) && (symbol.code.size() == kDigits || !isOfHongKong(symbol.id));
    });
    return id && isOfHongKong(*id) ? id : std::nullopt;
}
} // namespace

std::optional<CString> LookUpTypedSymbol(const CSymbolTableMgr& table, const CString& typed)
{
    const CString text = Trim(typed);
    if (text.empty()) return {};
    if (const auto id = LookUpID(table, text)) return id;
    if (text.starts_with('.')) return LookUpID(table, RvGetZelkID(kExchNone, Mid(text, 1)));
    if (const auto id = LookUpName(table, text)) return id;
    if (const auto id = LookUpNumber(table, text)) return id;

    const int blank = Find(text, " ");
    if (blank < 0) return {};
    // The name tells apart the symbols of one code on several exchanges.
    const CString code = Left(text, blank);
    const auto named = LookUpName(table, Trim(Mid(text, blank)), code);
    return named ? named : LookUpID(table, code);
}
