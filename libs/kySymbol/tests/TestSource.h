// A small market and a customer, for tests.
#pragma once

#include "kySymbol/SymbolSource.h"

// The data is public so that a test can change it under a manager already built on it. Changing it
// announces nothing: the test then calls UpdateGroups, UpdateTSLogin or RebuildSymbolTable itself.
struct TestSource final : ISymbolSource {
    std::vector<FeedSymbol> symbols;
    std::vector<FeedGroup> groups;
    std::vector<int> authorized;
    // Empty unless a test sets it, which states no preference among the exchanges.
    std::vector<int> order;
    std::map<CString, std::vector<AccountHolding>> holdings;

    TestSource()
    {
        Add("2330.TW", "台曜电", kExchTW, kTypeStock);
        Add("2317.TW", "鸿海", kExchTW, kTypeStock);
        Add("TXFA7.TF", "台指01", kExchTF, kTypeFuture);
        // The same code as the first symbol on another exchange, with characters that XML must
        // escape.
        Add("2330.HK", "O'Neil & <Co>", kExchHK, kTypeOtherStock);
        // Each entry has its identity, the parent's key and its members; an empty parent key marks
        // a top group.
        groups = {
            {{1, "G00010", "类股", true}, "", {}},
            {{1, "G10010050", "电子", false}, "G00010", {"2330.TW", "2317.TW"}},
            {{1, "G10010060", "空", false}, "G00010", {}},
            {{101, "G90010", "Extra", true}, "", {}},
        };
    }

    void Add(const CString& id, const CString& name, int exchange, int type)
    {
        FeedSymbol symbol;
        symbol.id = id;
        symbol.name = name;
        symbol.exchange = exchange;
        symbol.type = type;
        symbol.facts = {{field::LotSize, 1000}, {field::Board, 'T'}, {field::EnglishName, "E" + id}};
        symbols.push_back(symbol);
    }

    std::vector<ExchangeInfo> GetExchanges() const override
    {
        return {{kExchTW, "TW", 20261225}, {kExchTF, "TF", 20261225}, {kExchHK, "HK", 20261224}};
    }
    // Hands out a copy, so a symbol already given away stays valid when Add makes the vector grow.
    // Case is ignored, and an unknown ID gives null.
    std::shared_ptr<const FeedSymbol> FindSymbol(const CString& id) const override
    {
        for (const FeedSymbol& symbol : symbols) {
            if (CompareNoCase(symbol.id, id) == 0) return std::make_shared<FeedSymbol>(symbol);
        }
        return nullptr;
    }
    std::vector<std::shared_ptr<const FeedSymbol>> GetSymbols(int exchange) const override
    {
        std::vector<std::shared_ptr<const FeedSymbol>> found;
        for (const FeedSymbol& symbol : symbols) {
            if (symbol.exchange == exchange) found.push_back(std::make_shared<FeedSymbol>(symbol));
        }
        return found;
    }
    std::vector<FeedGroup> GetGroups() const override { return groups; }
    std::vector<int> GetAuthorizedExchanges() const override { return authorized; }
    void TellListsChanged(bool isCountChanged) const override { told += isCountChanged ? "count " : "content "; }
    // Mutable because the interface declares TellListsChanged const, yet each call has to be
    // recorded.
    mutable CString told;

    std::vector<int> GetDefaultExchanges() const override { return order; }
    std::vector<AccountHolding> GetHoldings(const CString& service) const override
    {
        // Uses find because operator[] would insert an entry and cannot be called in a const
        // method.
        const auto accounts = holdings.find(service);
        return accounts == holdings.end() ? std::vector<AccountHolding>() : accounts->second;
    }
};
