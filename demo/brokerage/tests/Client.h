// A customer of the brokerage, whose program speaks with it through the trading plug-in.
#pragma once

#include "LmProxy2/border/TradePlugin.h"
#include "brokerage/Brokerage.h"
#include "core/Xml.h"
#include "core/testing/TestFolder.h"

#include <mutex>

inline constexpr int kMonday = 20261228;
inline house::Time At(int hour, int minute, int date = kMonday) { return {date, (hour * 60 + minute) * 60'000}; }

// A market that stands still; each side of a book has two prices. What it traded in between, a test tells.
//
//   2330   580 / 581     7501  30 / 30.05    00005  60 / 60.05, lots of 400
//   TXFN01  23000 / 23001     TXFN02  23050 / 23052     calls C23000  300 / 302, C23200  200 / 202
//   puts P19000  4 / 5, P19400  8 / 9, P19800  20 / 21, P19900  24 / 25
//   warrants on the index at 23000: 030001  0.80 / 0.81, 03001P  0.02 / 0.03
class StandingPrices : public house::IPrices
{
public:
    std::optional<house::Quotation> GetQuotation(const house::Pit& pit, house::Time now) override;
    std::vector<house::Print> FindPrints(const house::Pit& pit, const house::PrintSearch& search) override;
    house::Money GetClose(const CString&, int) override { return 23'100 * house::kDollar; }
    std::vector<house::Instrument> ListContracts() override { return {}; }

    void Trade(const CString& code, double price, int volume, house::Time time);
    void Move(const CString& code, double by);

private:
    std::mutex gate_;
    std::multimap<CString, house::Print> prints_;
    std::map<CString, house::Money> moves_;
};

struct Answer {
    bool isGood = false;
    CString error; // its code
    DUDItemList items;
    CString result;

    // These fields of each record, as "a b,c d".
    CString List(const CString& fields) const;
    CString Get(const CString& field) const { return ReadXml(result).SelectSingleNode("//Record").GetAttribute(field); }
    CString GetPage() const { return ReadXml(result).SelectSingleNode("//Info/Data").GetText(); }
    // The same of the attributes of a named endpoint's rows.
    CString ListRows(const CString& attributes) const;
};

class CustomerTest : public testing::Test
{
protected:
    enum Group { Stocks = 2, Issues = 3, Futures = 4, HongKong = 5 };

    CustomerTest();
    ~CustomerTest() override;

    void Open(); // the brokerage starts anew, with the book that it had
    CXmlNode LogIn(const CString& id, const CString& password = "demo");

    // Rows are written as they are signed: values with ",", sides and conditions as letters, rows with ";".
    Answer Ask(int group, int subCommand, const CString& rows = {}) const; // without a signature
    Answer Send(int group, int subCommand, const CString& rows) const
    {
        return Send(group, subCommand, rows, Sign(group, rows));
    }
    Answer Send(int group, int subCommand, const CString& rows, const DUDSignature& signature) const;
    Answer AskByName(int group, const CString& endpoint, const DUDParamRow& values = {}) const;
    DUDSignature Sign(int group, const CString& rows) const;

    Answer Buy(const CString& lots, const CString& price, const CString& customerId = {}) const;
    Answer Sell(const CString& lots, const CString& price) const
    {
        return Send(Stocks, 1, ",0,0,S,2330," + lots + ",0," + price);
    }
    CString GetMoney() const { return Ask(Stocks, 41).Get("F2"); }

    DUDAccountRecord GetAccount(int group) const;
    static std::vector<DUDParamRow> ToRows(const CString& rows);
    // One member of each record, as "first,second".
    static CString List(const TradeRecordList& records, int member);

    CTestFolder folder;
    StandingPrices prices;
    house::IPrices* market = &prices;
    std::unique_ptr<CBrokerage> brokerage;
    DUDObject* plugin = nullptr;
    CXmlNode login; // of "second", who has money and nothing else
    CString user;
    CString password;
};
