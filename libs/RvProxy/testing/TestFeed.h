// A feed that a test writes: it lists what the test lists, and tells what the test tells.
#pragma once

#include "RvProxy/Feed.h"
#include "RvProxy/Symbol.h"

#include <mutex>

class TestFeed : public IFeed
{
public:
    // What it answers with. Set it before the connection.
    std::vector<ExchangeInfo> exchanges = {{kExchTW, "上市", 20261224}, {kExchTF, "期貨", 20261224}};
    std::vector<FeedSymbol> symbols;
    std::vector<SpreadRule> spreadRules;
    std::vector<FeedGroup> groups;
    std::map<CString, std::vector<KYHistData>> days;
    std::map<CString, std::vector<KYHistData>> minutes;
    std::map<std::pair<CString, int>, DataTable> dataSets;
    std::map<int, DataTable> infoSets;

    // The market's side of it. What is not subscribed is kept, and told once somebody asks.
    void SetQuote(const CString& id, const Fields& changed);
    void AddTrade(const CString& id, int time, int price, int volume);
    void BeginDay(int exchange, int date);
    void Break();   // the connection is lost, the market goes on
    void Restore(); // it stands again
    IFeedReceiver& GetReceiver() { return *receiver_; }

    // How often each question came.
    int GetAsked(const CString& question);
    std::vector<CString> GetSubscribed();

    void Connect(const FeedLogin& login, IFeedReceiver& receiver) override;
    void Disconnect() override;
    void AddQuotes(const std::vector<CString>& ids) override;
    void RemoveQuotes(const std::vector<CString>& ids) override;
    void AddTicks(const CString& id, int kind, int from) override;
    void RemoveTicks(const CString& id, int kind) override;
    std::vector<ExchangeInfo> GetExchanges() override { return exchanges; }
    std::vector<FeedSymbol> GetSymbols(int exchange) override;
    std::vector<SpreadRule> GetSpreadRules() override { return spreadRules; }
    std::vector<FeedGroup> GetGroups() override { return groups; }
    std::vector<KYHistData> GetDays(const CString& id, int since) override;
    std::vector<KYHistData> GetMinutes(const CString& id, int since) override;
    DataTable GetInfoSet(int set) override;
    DataTable GetDataSet(const CString& id, int set, const CString& key) override;

private:
    std::mutex lock_;
    IFeedReceiver* receiver_ = nullptr;
    bool isLost_ = false;
    SymbolMap<Fields> quotes_;
    SymbolMap<Ticks> trades_;
    SymbolMap<bool> quoted_; // subscribed
    SymbolMap<bool> ticked_;
    std::map<CString, int> asked_;
};

// A stock as most tests want it.
FeedSymbol MakeStock(const CString& id, const CString& name);
