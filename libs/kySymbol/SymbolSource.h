// What the symbol lists know of the market and of the customer who logged in.
#pragma once

#include "RvProxy/Feed.h"

// What a trading account holds.
struct AccountHolding {
    CString account;
    int kind = 0; // 1 stocks, 2 futures and options, 3 Hong Kong
    std::vector<CString> symbols;
    friend bool operator==(const AccountHolding&, const AccountHolding&) = default;
};

// Answers on every thread.
class ISymbolSource
{
public:
    virtual std::vector<ExchangeInfo> GetExchanges() const = 0;
    virtual std::shared_ptr<const FeedSymbol> FindSymbol(const CString& id) const = 0; // null when unknown
    virtual std::vector<std::shared_ptr<const FeedSymbol>> GetSymbols(int exchange) const = 0;
    virtual std::vector<FeedGroup> GetGroups() const = 0;

    virtual std::vector<int> GetAuthorizedExchanges() const = 0;
    virtual std::vector<int> GetDefaultExchanges() const = 0; // in the order in which codes are looked up
    virtual std::vector<AccountHolding> GetHoldings(const CString& service) const = 0; // of one trading service

    // Tells the whole program that the customer changed his lists in a window of this library.
    virtual void TellListsChanged(bool isCountChanged) const = 0;

protected:
    ~ISymbolSource() = default;
};

// The program's own: the market data library and the login.
const ISymbolSource& GetMarketSource();
