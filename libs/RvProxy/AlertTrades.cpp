#include "RvProxy/AlertTrades.h"

#include "RvProxy/Market.h"
#include "RvProxy/inside/AlertTeller.h"
#include "RvProxy/inside/FeedEvents.h"

namespace
{
CFeedEvents<RvAlertTSEvent> events;
CFollowedSymbols followed;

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

void RvAddAlertTSEvent(RvAlertTSEvent event) { events.Add(event); }
void RvRemoveAlertTSEvent(RvAlertTSEvent event) { events.Remove(event); }

void RvAddAlertTS(const CString& ids)
{
    const std::vector<CString> wanted = Split(ids, ",");
    for (const CString& id : wanted)
        followed.Add(id);
    CMarket::Get().Load(FindSymbols(wanted));
}

void RvRemoveAlertTS(const CString& ids)
{
    const std::vector<CString> wanted = Split(ids, ",");
    for (const CString& id : wanted)
        followed.Remove(id);
    CMarket::Get().Unload(FindSymbols(wanted));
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
