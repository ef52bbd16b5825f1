#include "RvProxy/AlertTrades.h"

#include "RvProxy/Market.h"
#include "RvProxy/inside/AlertTeller.h"
#include "RvProxy/inside/FeedEvents.h"

namespace
{
CFeedEvents<RvAlertTSEvent> events;
CFollowedSymbols followed;
SymbolMap<SymbolPtr> loaded; // those that were listed: they are given back even when they are gone by then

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

void RvAddAlertTSEvent(RvAlertTSEvent event) { events.Add(event); }
void RvRemoveAlertTSEvent(RvAlertTSEvent event) { events.Remove(event); }

void RvAddAlertTS(const CString& ids)
{
    std::vector<SymbolPtr> wanted;
    for (const CString& id : Split(ids, ",")) {
        followed.Add(id);
        const SymbolPtr symbol = CMarket::Get().Find(id);
        if (symbol && loaded.emplace(id, symbol).second) wanted.push_back(symbol);
    }
    CMarket::Get().Load(wanted);
}

void RvRemoveAlertTS(const CString& ids)
{
    std::vector<SymbolPtr> unwanted;
    for (const CString& id : Split(ids, ",")) {
        followed.Remove(id);
        if (followed.Contains(id)) continue;
        if (const auto symbol = loaded.extract(id)) unwanted.push_back(symbol.mapped());
    }
    CMarket::Get().Unload(unwanted);
}

bool IsTradeFollowed(std::string_view symbol) { return followed.Contains(symbol); }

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
    if (trade) events.Tell(*trade);
}
