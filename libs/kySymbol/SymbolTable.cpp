#include "kySymbol/SymbolTable.h"

#include "RvProxy/SymbolSearch.h"

#include <map>
#include <shared_mutex>
#include <unordered_map>

namespace
{
constexpr std::pair<int, const char*> kSuffixes[] = {
    {kExchTW, "TW"},
    {kExchTE, "TE"},
    {kExchTF, "TF"},
    {kExchSG, "SG"},
    {kExchFX, "FX"},
    {kExchFS, "FS"},
    {kExchHK, "HK"},
    {kExchSH, "SH"},
    {kExchSZ, "SZ"},
    {kExchJP, "JP"},
    {kExchUS, "US"},
    {kExchLN, "LN"},
    {kExchGE, "GE"},
};

CString GetSuffix(int exchange)
{
    const auto found = std::ranges::find(kSuffixes, exchange, &std::pair<int, const char*>::first);
    return found == std::end(kSuffixes) ? CString() : found->second;
}

int GetExchange(const CString& suffix)
{
    for (const auto& [exchange, text] : kSuffixes) {
        if (CompareNoCase(text, suffix) == 0) return exchange;
    }
    return kExchNone;
}

SymbolInfo ToInfo(const FeedSymbol& symbol)
{
    return {symbol.exchange, symbol.id, symbol.id.substr(0, symbol.id.rfind('.')), symbol.name, symbol.type};
}

// What the table tells beside the symbol's own facts; kNoInt when it is none of these.
int GetTableFact(const FeedSymbol& symbol, int field)
{
    switch (field) {
    case symbolfield::Type: return symbol.type;
    case symbolfield::SubType: return symbol.subType;
    case symbolfield::Exchange: return symbol.exchange;
    case symbolfield::Decimals: return symbol.decimals;
    case symbolfield::SpreadRule: return symbol.spreadRule;
    default: return kNoInt;
    }
}
} // namespace

struct CSymbolTableMgr::Inside {
    using SymbolPtr = std::shared_ptr<const FeedSymbol>;

    explicit Inside(const ISymbolSource& from) : source(from) {}

    const ISymbolSource& source;
    mutable std::shared_mutex lock; // guards all that follows
    std::map<int, int> tableDates;
    std::unordered_map<CString, SymbolPtr> symbols; // by id and by read id, in upper case
    std::vector<int> defaultOrder;
    std::vector<int> authorized;

    std::mutex searchLock;
    std::shared_ptr<const CSymbolSearch> search; // made when somebody searches first, dropped with every change

    void DropSearch()
    {
        const std::scoped_lock guard(searchLock);
        search.reset();
    }

    SymbolPtr FindID(const CString& id) const
    {
        const auto symbol = symbols.find(MakeUpper(id));
        return symbol == symbols.end() ? nullptr : symbol->second;
    }

    SymbolPtr Find(const CString& symbol, const CString& exchange) const
    {
        if (!exchange.empty()) return FindID(symbol.substr(0, symbol.rfind('.')) + "." + exchange);
        if (SymbolPtr found = FindID(symbol)) return found;
        for (const int place : defaultOrder) {
            if (SymbolPtr found = FindID(symbol + "." + GetSuffix(place))) return found;
        }
        return nullptr;
    }

    void Add(const SymbolPtr& symbol)
    {
        symbols[MakeUpper(symbol->id)] = symbol;
        if (!symbol->readID.empty()) symbols.emplace(MakeUpper(symbol->readID), symbol);
    }

    template <class Condition>
    void Remove(Condition condition)
    {
        std::erase_if(symbols, [&](const auto& entry) { return condition(*entry.second); });
    }
};

CSymbolTableMgr::CSymbolTableMgr(const ISymbolSource& source) : inside_(std::make_unique<Inside>(source))
{
    SetDefaultExchanges({});
    RebuildSymbolTable(-1);
}

CSymbolTableMgr::~CSymbolTableMgr() = default;

bool CSymbolTableMgr::LookUpSymbolGetString(int field, const CString& symbol, const CString& exchange,
                                            CString& text) const
{
    const std::shared_lock guard(inside_->lock);
    const auto found = inside_->Find(symbol, exchange);
    if (!found) return false;
    if (field == field::ID) text = found->id;
    else if (field == field::Name) text = found->name;
    else if (field == symbolfield::Exchange) text = GetSuffix(found->exchange);
    else if (field == field::Board && found->facts.Has(field)) text = static_cast<char>(found->facts.GetInt(field));
    else if (const CString& fact = found->facts.GetText(field); !fact.empty()) text = fact;
    else return false;
    return true;
}

bool CSymbolTableMgr::LookUpSymbolGetInt(int field, const CString& symbol, const CString& exchange, int& value) const
{
    const std::shared_lock guard(inside_->lock);
    const auto found = inside_->Find(symbol, exchange);
    if (!found) return false;
    int fact = GetTableFact(*found, field);
    if (fact == kNoInt) fact = found->facts.GetInt(field);
    if (field == symbolfield::TableDate) {
        const auto date = inside_->tableDates.find(found->exchange);
        if (date != inside_->tableDates.end()) fact = date->second;
    }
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
    const std::shared_lock guard(inside_->lock);
    const auto found = inside_->FindID(id);
    if (found) info = ToInfo(*found);
    return found != nullptr;
}

CString CSymbolTableMgr::LookUpNameGetSymbolID(const CString& name) const
{
    const std::shared_lock guard(inside_->lock);
    CString id; // the first one of that name, whatever the order in the table
    for (const auto& [key, symbol] : inside_->symbols) {
        if (symbol->name == name && (id.empty() || symbol->id < id)) id = symbol->id;
    }
    return id;
}

std::vector<SymbolInfo> CSymbolTableMgr::GetSymbols(int exchange, int type) const
{
    std::vector<SymbolInfo> infos;
    {
        const std::shared_lock guard(inside_->lock);
        for (const auto& [key, symbol] : inside_->symbols) {
            const bool wanted = (exchange < 0 || symbol->exchange == exchange) && (type < 0 || symbol->type == type);
            if (wanted && key == MakeUpper(symbol->id)) infos.push_back(ToInfo(*symbol));
        }
    }
    std::ranges::sort(infos, {}, &SymbolInfo::id);
    return infos;
}

std::vector<SymbolInfo> CSymbolTableMgr::FindSymbols(const CString& text, int exchange, int most) const
{
    std::shared_ptr<const CSymbolSearch> search;
    {
        const std::scoped_lock guard(inside_->searchLock);
        if (!inside_->search) inside_->search = std::make_shared<const CSymbolSearch>(GetSymbols());
        search = inside_->search;
    }
    return search->Find(text, exchange, most);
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
    const bool isDefault = !code.empty() && !exchange.empty() && CompareNoCase(exchange, GetDefaultExchange()) == 0;
    return isDefault ? code : symbol;
}

CString CSymbolTableMgr::GetDefaultExchange(const CString& symbol) const
{
    const std::shared_lock guard(inside_->lock);
    if (symbol.empty()) return GetSuffix(inside_->defaultOrder.front());
    const auto found = inside_->Find(symbol, {});
    return found ? GetSuffix(found->exchange) : CString();
}

CString CSymbolTableMgr::FindExchID(int exchange) const { return GetSuffix(exchange); }

CString CSymbolTableMgr::MapExchIDsToExchName(const CString& ids) const
{
    std::vector<CString> names;
    for (const CString& id : Split(ids, ",")) {
        if (const CString name = GetSuffix(ToInt(id)); !name.empty()) names.push_back(name);
    }
    return Join(names, ",");
}

void CSymbolTableMgr::SetDefaultExchanges(const std::vector<int>& order)
{
    const std::scoped_lock guard(inside_->lock);
    inside_->defaultOrder = order.empty() ? std::vector<int>{kExchTW, kExchTE, kExchTF} : order;
}

std::vector<int> CSymbolTableMgr::GetDefaultExchanges() const
{
    const std::shared_lock guard(inside_->lock);
    return inside_->defaultOrder;
}

void CSymbolTableMgr::InitAuthorizedExch()
{
    auto exchanges = inside_->source.GetAuthorizedExchanges();
    const std::scoped_lock guard(inside_->lock);
    inside_->authorized = std::move(exchanges);
}

bool CSymbolTableMgr::IsAuthorizedExch(const CString& exchange) const
{
    const std::shared_lock guard(inside_->lock);
    return std::ranges::find(inside_->authorized, GetExchange(exchange)) != inside_->authorized.end();
}

bool CSymbolTableMgr::IsSupportUJKExch() const
{
    const std::shared_lock guard(inside_->lock);
    return std::ranges::any_of(inside_->symbols, [](const auto& entry) {
        return entry.second->exchange >= 10 && entry.second->exchange <= 12;
    });
}

void CSymbolTableMgr::RebuildSymbolTable(int exchange)
{
    const std::vector<ExchangeInfo> exchanges = inside_->source.GetExchanges();
    std::vector<Inside::SymbolPtr> symbols;
    for (const ExchangeInfo& info : exchanges) {
        if (exchange >= 0 && info.id != exchange) continue;
        const auto added = inside_->source.GetSymbols(info.id);
        symbols.insert(symbols.end(), added.begin(), added.end());
    }

    {
        const std::scoped_lock guard(inside_->lock);
        for (const ExchangeInfo& info : exchanges)
            inside_->tableDates[info.id] = info.tradingDate;
        inside_->Remove([&](const FeedSymbol& symbol) { return exchange < 0 || symbol.exchange == exchange; });
        for (const Inside::SymbolPtr& symbol : symbols)
            inside_->Add(symbol);
    }
    inside_->DropSearch();
}

void CSymbolTableMgr::UpdateSymbols(int exchange, const std::vector<CString>& ids)
{
    const auto symbols = inside_->source.GetSymbols(exchange);
    const auto isMeant = [&](const FeedSymbol& symbol) {
        return std::ranges::any_of(ids, [&](const CString& id) { return CompareNoCase(id, symbol.id) == 0; });
    };
    {
        const std::scoped_lock guard(inside_->lock);
        inside_->Remove(isMeant);
        for (const Inside::SymbolPtr& symbol : symbols) {
            if (isMeant(*symbol)) inside_->Add(symbol);
        }
    }
    inside_->DropSearch();
}
