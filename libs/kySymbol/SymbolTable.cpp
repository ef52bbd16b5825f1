/*
 * Answers questions about symbols from the source's records at the moment of each call, so no fact
 * about a symbol is kept here. The LookUp methods let Find settle which exchange a code belongs to
 * and then read one field of the record. What is kept is the order of the exchanges, the
 * authorized exchanges and the search index. The first two share a lock; the index has its own, so
 * that building it over the whole market does not hold up look-ups. The index is made by the first
 * search and stays until RebuildSymbolTable drops it.
 */
#include "kySymbol/SymbolTable.h"

#include "RvProxy/SymbolSearch.h"

#include <mutex>

namespace
{
CString GetSuffix(int exchange) { return CString(GetExchangeSuffix(exchange)); }

// Goes through the exchange numbers from kExchTW to kExchGE. An empty suffix skips the loop and
// gives kExchNone, so it cannot match an exchange that has no suffix.
int GetExchange(const CString& suffix)
{
    for (int exchange = kExchTW; exchange <= kExchGE && !suffix.empty(); ++exchange) {
        if (CompareNoCase(GetExchangeSuffix(exchange), suffix) == 0) return exchange;
    }
    return kExchNone;
}

SymbolInfo ToInfo(const FeedSymbol& symbol)
{
    // The code ends at the last point: "2330.TW" gives 2330, and an id without a point is its own
    // code.
    return {symbol.exchange, symbol.id, symbol.id.substr(0, symbol.id.rfind('.')), symbol.name, symbol.type};
}

int GetTradingDate(const ISymbolSource& source, int exchange)
{
    const auto exchanges = source.GetExchanges();
    const auto found = std::ranges::find(exchanges, exchange, &ExchangeInfo::id);
    return found == exchanges.end() ? kNoInt : found->tradingDate;
}

// What the table tells beside the symbol's own facts; kNoInt when it is none of these.
int GetTableFact(const FeedSymbol& symbol, int field)
{
    switch (field) {
    case field::Type: return symbol.type;
    case field::SubType: return symbol.subType;
    case field::Exchange: return symbol.exchange;
    case field::PriceDecimals: return symbol.decimals;
    case field::PriceSteps: return symbol.spreadRule;
    default: return kNoInt;
    }
}
} // namespace

struct CSymbolTableMgr::Inside {
    explicit Inside(const ISymbolSource& from) : source(from) {}

    // Only a reference, so the source has to outlive the table.
    const ISymbolSource& source;
    mutable std::mutex lock; // guards what follows
    std::vector<int> defaultOrder;
    std::vector<int> authorized;

    std::mutex searchLock;
    std::shared_ptr<const CSymbolSearch> search; // made by the first who searches
};

CSymbolTableMgr::CSymbolTableMgr(const ISymbolSource& source) : inside_(std::make_unique<Inside>(source))
{
    SetDefaultExchanges({});
}

CSymbolTableMgr::~CSymbolTableMgr() = default;

std::shared_ptr<const FeedSymbol> CSymbolTableMgr::Find(const CString& symbol, const CString& exchange) const
{
    const ISymbolSource& source = inside_->source;
    // A given exchange replaces one in the symbol: "2330.TW" with "TE" looks for "2330.TE", and
    // the default exchanges are not tried after it.
    if (!exchange.empty()) return source.FindSymbol(GetSymbolAndExchID(symbol).first + "." + exchange);
    if (auto found = source.FindSymbol(symbol)) return found;
    // Reached only when the text is no id as it stands. A code that several exchanges have belongs
    // to the first of them in this order.
    for (const int place : GetDefaultExchanges()) {
        if (auto found = source.FindSymbol(symbol + "." + GetSuffix(place))) return found;
    }
    return nullptr;
}

bool CSymbolTableMgr::LookUpSymbolGetString(int field, const CString& symbol, const CString& exchange,
                                            CString& text) const
{
    const auto found = Find(symbol, exchange);
    if (!found) return false;
    // The board may be stored as a number, which is the code of its character: 65 becomes "A". An
    // empty text counts as unknown and leaves the result untouched.
    if (field == field::ID) text = found->id;
    else if (field == field::Name) text = found->name;
    else if (field == field::Exchange) text = GetSuffix(found->exchange);
    else if (field == field::Board && found->facts.Has(field)) text = static_cast<char>(found->facts.GetInt(field));
    else if (const CString& fact = found->facts.GetText(field); !fact.empty()) text = fact;
    else return false;
    return true;
}

bool CSymbolTableMgr::LookUpSymbolGetInt(int field, const CString& symbol, const CString& exchange, int& value) const
{
    const auto found = Find(symbol, exchange);
    if (!found) return false;
    // The record's own columns go before its facts. TableDate replaces whatever these gave,
    // because it is a property of the exchange. If kNoInt is left at the end, the value is not
    // written.
    int fact = GetTableFact(*found, field);
    if (fact == kNoInt) fact = found->facts.GetInt(field);
    if (field == field::TableDate) fact = GetTradingDate(inside_->source, found->exchange);
    if (fact == kNoInt) return false;
    value = fact;
    return true;
}

bool CSymbolTableMgr::LookUpSymbolGetValue(int field, const CString& symbol, const CString& exchange, long& value) const
{
    int number = 0;
    if (!LookUpSymbolGetInt(field, symbol, exchange, number)) return false;
    value = number;
    return true;
}

bool CSymbolTableMgr::GetSymbolInfo(const CString& id, SymbolInfo& info) const
{
    // Takes the id as it is given; unlike Find, it does not go through the default exchanges.
    const auto found = inside_->source.FindSymbol(id);
    if (found) info = ToInfo(*found);
    return found != nullptr;
}

std::vector<SymbolInfo> CSymbolTableMgr::GetSymbols(int exchange, int type) const
{
    std::vector<SymbolInfo> infos;
    for (const ExchangeInfo& place : inside_->source.GetExchanges()) {
        if (exchange >= 0 && place.id != exchange) continue;
        for (const auto& symbol : inside_->source.GetSymbols(place.id)) {
            if (type < 0 || symbol->type == type) infos.push_back(ToInfo(*symbol));
        }
    }
    return infos;
}

std::vector<SymbolInfo> CSymbolTableMgr::FindSymbols(const CString& text, int exchange, int most) const
{
    std::shared_ptr<const CSymbolSearch> search;
    {
        // Held while the index is built, so that threads searching at the same time wait for one
        // index and do not each build their own.
        const std::scoped_lock guard(inside_->searchLock);
        if (!inside_->search) {
            constexpr int kAlertList = 21; // of strategies' signals: no page shows one
            std::vector<SymbolInfo> symbols = GetSymbols();
            std::erase_if(symbols, [](const SymbolInfo& symbol) { return symbol.type == kAlertList; });
            inside_->search = std::make_shared<const CSymbolSearch>(std::move(symbols));
        }
        // The copy keeps this index alive after the lock is released, even if RebuildSymbolTable
        // drops it during the search.
        search = inside_->search;
    }
    return search->Find(text, exchange, most);
}

void CSymbolTableMgr::RebuildSymbolTable()
{
    const std::scoped_lock guard(inside_->searchLock);
    inside_->search.reset();
}

std::pair<CString, CString> CSymbolTableMgr::GetSymbolAndExchID(const CString& text) const
{
    const auto point = text.rfind('.');
    if (point == CString::npos) return {text, {}};
    return {text.substr(0, point), text.substr(point + 1)};
}

CString CSymbolTableMgr::HandleDefaultExchangeSymbol(const CString& symbol) const
{
    const auto [code, exchange] = GetSymbolAndExchID(symbol);
    // Only the first default exchange counts: while that is TW, "2330.TW" is shortened to "2330"
    // and a symbol of TE keeps its suffix. ".TW" stays too, as nothing would be left of it.
    const bool isDefault = !code.empty() && !exchange.empty() && CompareNoCase(exchange, GetDefaultExchange()) == 0;
    return isDefault ? code : symbol;
}

CString CSymbolTableMgr::GetDefaultExchange(const CString& symbol) const
{
    if (symbol.empty()) return GetSuffix(GetDefaultExchanges().front());
    const auto found = Find(symbol, {});
    return found ? GetSuffix(found->exchange) : CString();
}

void CSymbolTableMgr::SetDefaultExchanges(const std::vector<int>& order)
{
    const std::scoped_lock guard(inside_->lock);
    // The order is never empty, which GetDefaultExchange needs when it takes the first entry.
    inside_->defaultOrder = order.empty() ? std::vector<int>{kExchTW, kExchTE, kExchTF} : order;
}

std::vector<int> CSymbolTableMgr::GetDefaultExchanges() const
{
    const std::scoped_lock guard(inside_->lock);
    return inside_->defaultOrder;
}

void CSymbolTableMgr::InitAuthorizedExch()
{
    // Asked before the lock is taken, so that readers do not wait for the source.
    auto exchanges = inside_->source.GetAuthorizedExchanges();
    const std::scoped_lock guard(inside_->lock);
    inside_->authorized = std::move(exchanges);
}

bool CSymbolTableMgr::IsAuthorizedExch(const CString& exchange) const
{
    const std::scoped_lock guard(inside_->lock);
    // An unknown suffix is looked for as kExchNone.
    return std::ranges::find(inside_->authorized, GetExchange(exchange)) != inside_->authorized.end();
}

bool CSymbolTableMgr::IsSupportUJKExch() const
{
    return !inside_->source.GetSymbols(kExchJP).empty() || !inside_->source.GetSymbols(kExchUS).empty();
}
