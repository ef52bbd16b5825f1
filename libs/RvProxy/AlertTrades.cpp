#include "RvProxy/AlertTrades.h"

#include "RvProxy/Market.h"
#include "RvProxy/inside/AlertTeller.h"

#include <shared_mutex>

namespace
{
CCriticalSection eventLock; // held during a call, so that a removal waits for it
std::vector<RvAlertTSEvent> events;
std::shared_mutex followedLock;
SymbolMap<int> followed;

std::vector<SymbolPtr> FindSymbols(const std::vector<CString>& ids)
{
    std::vector<SymbolPtr> symbols;
    for (const CString& id : ids)
        if (SymbolPtr symbol = CMarket::Get().Find(id)) symbols.push_back(std::move(symbol));
    return symbols;
}

constexpr std::pair<IntField, int AlertTrade::*> kValues[] = {
    {field::Time, &AlertTrade::time},
    {field::Price, &AlertTrade::price},
    {field::PriceBefore, &AlertTrade::priceBefore},
    {field::BestBid, &AlertTrade::bid},
    {field::BestAsk, &AlertTrade::ask},
    {field::Volume, &AlertTrade::volume},
    {field::TotalVolume, &AlertTrade::totalVolume},
    {field::Side, &AlertTrade::side},
    {field::ReferencePrice, &AlertTrade::referencePrice},
    {field::LimitUp, &AlertTrade::limitUp},
    {field::LimitDown, &AlertTrade::limitDown},
};
} // namespace

void RvAddAlertTSEvent(RvAlertTSEvent event)
{
    const std::scoped_lock guard(eventLock);
    if (std::ranges::count(events, event) == 0) events.push_back(event);
}

void RvRemoveAlertTSEvent(RvAlertTSEvent event)
{
    const std::scoped_lock guard(eventLock);
    std::erase(events, event);
}

void RvAddAlertTS(const CString& ids)
{
    const std::vector<CString> wanted = Split(ids, ",");
    {
        const std::scoped_lock guard(followedLock);
        for (const CString& id : wanted)
            ++followed[id];
    }
    CMarket::Get().Load(FindSymbols(wanted));
}

void RvRemoveAlertTS(const CString& ids)
{
    const std::vector<CString> wanted = Split(ids, ",");
    {
        const std::scoped_lock guard(followedLock);
        for (const CString& id : wanted) {
            const auto known = followed.find(id);
            if (known != followed.end() && --known->second <= 0) followed.erase(known);
        }
    }
    CMarket::Get().Unload(FindSymbols(wanted));
}

bool IsTradeFollowed(std::string_view symbol)
{
    const std::shared_lock guard(followedLock);
    return followed.contains(symbol);
}

AlertTrade MakeAlertTrade(const CString& symbol, const Fields& known, const Fields& news)
{
    AlertTrade trade{.symbol = symbol};
    for (const auto& [field, value] : kValues)
        trade.*value = news.Has(field) ? news.GetInt(field) : known.GetInt(field);
    return trade;
}

std::optional<AlertTrade> RvGetLastTrade(const CString& id)
{
    const std::unique_ptr<Symbol> symbol = CMarket::Get().Copy(id);
    if (!symbol) return std::nullopt;
    const AlertTrade trade = MakeAlertTrade(symbol->GetID(), symbol->quote, {});
    return trade.totalVolume == kNoInt || trade.totalVolume <= 0 ? std::nullopt : std::optional(trade);
}

AlertTeller::~AlertTeller()
{
    if (!trade) return;
    const std::scoped_lock guard(eventLock);
    for (const RvAlertTSEvent event : events)
        event(*trade);
}
