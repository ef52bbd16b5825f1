/*
 * Answers the questions of the symbol and list managers from the running program. Facts and groups
 * come from the market object, while exchanges and accounts come from the proxy's login data.
 * Nothing is cached here, so an answer reflects what these two hold at the time of the call.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/Market.h"
#include "kySymbol/SymbolSource.h"

namespace
{
std::vector<int> GetExchangeList(LoginValue value)
{
    CString text;
    KYSGetLoginInfo(value, text);
    std::vector<int> exchanges;
    for (const CString& id : Split(text, ","))
        exchanges.push_back(ToInt(id));
    return exchanges;
}

class CMarketSource final : public ISymbolSource
{
public:
    std::vector<ExchangeInfo> GetExchanges() const override { return CMarket::Get().GetExchanges(); }
    std::shared_ptr<const FeedSymbol> FindSymbol(const CString& id) const override
    {
        return CMarket::Get().GetFacts(id);
    }
    std::vector<std::shared_ptr<const FeedSymbol>> GetSymbols(int exchange) const override
    {
        return CMarket::Get().GetAllFacts(exchange);
    }
    // Returned by value, so UpdateGroups can remove groups from its copy without touching the
    // market's.
    std::vector<FeedGroup> GetGroups() const override { return *CMarket::Get().GetGroups(); }

    std::vector<int> GetAuthorizedExchanges() const override { return GetExchangeList(LoginValue::Exchanges); }
    std::vector<int> GetDefaultExchanges() const override { return GetExchangeList(LoginValue::DefaultExchanges); }

    std::vector<AccountHolding> GetHoldings(const CString& service) const override
    {
        std::vector<AccountHolding> holdings;
        for (const TSAccount& account : KYSGetTSAccounts(service))
            holdings.push_back({account.id, account.kind, Split(account.symbols, ",")});
        return holdings;
    }

    void TellListsChanged(bool isCountChanged) const override
    {
        // Both cases raise the same event; only the text tells listeners whether the number of
        // lists changed.
        KYSCall(ProgramEvent::SymbolListCountChanged, isCountChanged ? "ListCntChange" : "");
    }
};
} // namespace

const ISymbolSource& GetMarketSource()
{
    // Created on the first call and then shared; it has no fields, so sharing needs no lock.
    static const CMarketSource source;
    return source;
}
