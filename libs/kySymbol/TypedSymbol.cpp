/*
 * Turns typed text into the id of one symbol by trying readings from the strictest to the loosest:
 * id or code, the exchange's own spelling, name, Hong Kong number, and code with name. Readings
 * that rest on a search count only when exactly one symbol fits, so an ambiguous text is passed on
 * to the next reading.
 */
#include "kySymbol/TypedSymbol.h"

#include "RvProxy/RvProxy.h"
#include "core/Chinese.h"
#include "kySymbol/SymbolTable.h"

#include <functional>

namespace
{
constexpr std::string_view kHongKong = ".HK";
constexpr std::size_t kStockDigits = 5; // there; "0005.HK" is a page of the exchange, which only its own window shows

bool IsOfHongKong(const CString& id) { return id.ends_with(kHongKong); }
// A code of fewer than five characters: "0005.HK" has seven in all and may be a page, "00005.HK"
// has eight and is not.
bool MayBePage(const CString& id) { return IsOfHongKong(id) && id.size() < kStockDigits + kHongKong.size(); }

std::optional<CString> LookUpID(const CSymbolTableMgr& table, const CString& code)
{
    CString id;
    return table.LookUpSymbolGetString(field::ID, code, {}, id) ? std::optional(id) : std::nullopt;
}

// Of those that a search for the text finds.
std::vector<CString> LookUpAll(const CSymbolTableMgr& table, const CString& text,
                               const std::function<bool(const SymbolInfo&)>& isMeant)
{
    std::vector<CString> ids;
    for (const SymbolInfo& symbol : table.FindSymbols(text))
        if (isMeant(symbol)) ids.push_back(symbol.id);
    return ids;
}

// None where several may be meant.
std::optional<CString> GetOnly(const std::vector<CString>& ids)
{
    return ids.size() == 1 ? std::optional(ids.front()) : std::nullopt;
}

bool HasName(const SymbolInfo& symbol, const CString& name)
{
    return CompareNoCase(ToSimplified(symbol.name), ToSimplified(name)) == 0;
}

// Only the codes of Hong Kong are numbers, whose leading zeros may be missing: "6203" and "006203" are two companies.
std::optional<CString> LookUpNumber(const CSymbolTableMgr& table, const CString& text)
{
    const bool namesExchange = MakeUpper(text).ends_with(kHongKong);
    const CString number = namesExchange ? text.substr(0, text.size() - kHongKong.size()) : text;
    if (number.find_first_not_of("0123456789") != CString::npos) return {};
    // "00005" and "5" both become "5". A code of zeros alone becomes empty, since the position is
    // capped at its length.
    const auto strip = [](const CString& code) {
        return code.substr(std::min(code.find_first_not_of('0'), code.size()));
    };
    // Without ".HK", symbols of other exchanges with the same number count as well, so that "5"
    // stays undecided if one has it. With ".HK" only Hong Kong counts.
    const auto id = GetOnly(LookUpAll(table, number, [&](const SymbolInfo& symbol) {
        return strip(symbol.code) == strip(number) &&
               (IsOfHongKong(symbol.id) ? !MayBePage(symbol.id) : !namesExchange);
    }));
    // A single hit elsewhere is refused too, or "6203" would turn into "006203".
    return id && IsOfHongKong(*id) ? id : std::nullopt;
}
} // namespace

std::optional<CString> LookUpTypedSymbol(const CSymbolTableMgr& table, const CString& typed)
{
    const CString text = Trim(typed);
    if (text.empty()) return {};
    const auto known = LookUpID(table, text);
    // A possible page is held back: for "0005.HK" the number is tried first, and the page is the
    // answer only if nothing better is found.
    if (known && !MayBePage(*known)) return known;
    if (text.starts_with('.')) return LookUpID(table, RvGetZelkID(kExchNone, Mid(text, 1)));
    if (const auto id = GetOnly(LookUpNamed(table, text))) return id;
    if (const auto id = LookUpNumber(table, text)) return id;

    const int blank = Find(text, " ");
    if (blank < 0) return known;
    // The name tells apart the symbols of one code on several exchanges.
    const CString code = Left(text, blank), name = Trim(Mid(text, blank));
    const auto named = GetOnly(LookUpAll(table, name, [&](const SymbolInfo& symbol) {
        return HasName(symbol, name) && CompareNoCase(symbol.code, code) == 0;
    }));
    // If no symbol has both, the code alone decides, in the order of the default exchanges.
    return named ? named : LookUpID(table, code);
}

std::vector<CString> LookUpNamed(const CSymbolTableMgr& table, const CString& name)
{
    // The search also finds parts of names; HasName keeps the whole ones.
    return LookUpAll(table, name, [&name](const SymbolInfo& symbol) { return HasName(symbol, name); });
}
