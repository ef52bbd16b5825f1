// A customer of the brokerage, whose program speaks with it through the trading plug-in.
#pragma once

#include "LmProxy2/border/TradePlugin.h"
#include "brokerage/Brokerage.h"
#include "clock/Clock.h"
#include "core/testing/TestFolder.h"

// A market that stands still: 2330 costs 580, and whoever pays 581 gets it. What it traded in between, a test tells.
class StandingPrices : public IPrices
{
public:
    bool GetPrices(const CString& stockId, StockPrices& prices) override
    {
        if (stockId != "2330") return false;
        prices = {.name = "晨曜電",
                  .reference = 580'00,
                  .highest = 638'00,
                  .lowest = 522'00,
                  .last = 580'00,
                  .bid = 580'00,
                  .ask = 581'00};
        return true;
    }
    bool IsOpen() override { return isOpen; }
    std::optional<StockTrade> FindTrade(const CString&, int lowest, int highest, house::Time after,
                                        house::Time until) override
    {
        for (const StockTrade& trade : trades) {
            if (after < trade.time && trade.time <= until && trade.price >= lowest && trade.price <= highest)
                return trade;
        }
        return {};
    }

    bool isOpen = true;
    std::vector<StockTrade> trades;
};

struct Answer {
    bool isGood = false;
    CString error; // code, and what the customer reads
    CString description;
    DUDItemList items;
    CString result;
};

inline constexpr const char* kPassword = "pw平安"; // other bytes in each code page

class CustomerTest : public testing::Test
{
protected:
    CustomerTest()
    {
        house::SetClock(
            {20261228, 10 * 60 * 60 * 1000}); // in the middle of a trading day, wherever the machine's clock stands
        GetTSObject(&plugin);
        plugin->SetEncoding("", true);
        plugin->SetMarketFlags(0xFF);
        Open();
    }

    ~CustomerTest() override { house::ResetClock(); }

    // The brokerage starts anew, with the book that it had.
    void Open()
    {
        brokerage.reset();
        brokerage = std::make_unique<CBrokerage>(
            "User/Brokerage", prices, std::vector<BrokerageCustomer>{{"A123456789", kPassword, "9A01-1", 2'000'000}});
        plugin->Init("<TSInitData><HttpTimeout>60</HttpTimeout></TSInitData>"); // another test had its own
        ASSERT_TRUE(plugin->Init(brokerage->GetConfiguration()));
    }

    Answer Ask(int group, int subCommand, const DUDParamRow& row) const { return AskForRows(group, subCommand, {row}); }
    Answer AskForRows(int group, int subCommand, const std::vector<DUDParamRow>& rows) const
    {
        Answer answer;
        answer.isGood = plugin->Execute(group, subCommand, {customer}, {}, rows, {}, answer.result, &answer.items) ==
                        DUDObject::Done;
        answer.error = answer.items.errorCode;
        answer.description = answer.items.description;
        return answer;
    }
    Answer Buy(const CString& lots, const CString& price, const CString& customerId = {}) const
    {
        return Ask(2, 1, {"", "0", "0", "1", "2330", lots, "0", price, "", customerId});
    }
    Answer BuyShares(int shares, const CString& price, const CString& customerId) const
    {
        return Ask(2, 1, {"", "1", "0", "1", "2330", std::to_string(shares), "0", price, "", customerId});
    }
    Answer Sell(const CString& lots, const CString& price) const
    {
        return Ask(2, 1, {"", "0", "0", "2", "2330", lots, "0", price});
    }
    // The sets are answered in blocks.
    Answer AskForSets(int subCommand, const std::vector<DUDOrderSet>& sets) const
    {
        std::map<std::string, DUDOrderSet> numbered;
        for (const DUDOrderSet& set : sets)
            numbered.emplace(std::to_string(numbered.size()), set);
        Answer answer;
        answer.isGood =
            plugin->ExecuteMulti(6, subCommand, "", {customer}, {}, numbered, answer.result, &answer.items) ==
            DUDObject::Done;
        answer.error = answer.items.errorCode;
        return answer;
    }
    // One member of each record, as "first,second".
    static CString List(const TradeRecordList& records, int member)
    {
        std::vector<CString> texts;
        for (const auto& record : records)
            texts.push_back(record->Get(member));
        return Join(texts, ",");
    }
    static CString Get(const Answer& answer, COrderRecord::Member member)
    {
        return answer.items.records.at(0)->Get(member);
    }

    CTestFolder folder;
    StandingPrices prices;
    std::unique_ptr<CBrokerage> brokerage;
    DUDObject* plugin = nullptr;
    DUDAccountRecord customer{.accountId = "9A01-1", .userId = "A123456789", .password = kPassword};
};
