// A request as an endpoint gets it, and the tables of all endpoints by subject.
#pragma once

#include "brokerage/Customer.h"
#include "brokerage/Hours.h"
#include "brokerage/Wording.h"

#include <span>

namespace brokerage
{
using Row = std::vector<CString>;
CString At(const Row& row, int place); // empty where the row ends before it

using Attributes = std::initializer_list<std::pair<const char*, FormatValue>>;
CXmlNode Put(CXmlNode element, Attributes attributes);
CXmlNode AddDetail(CXmlNode row, Attributes attributes);
void Refuse(CXmlNode result, const Refusal& refusal);

inline constexpr int kSource = 5;    // all orders come by the internet
inline constexpr int kOwnSource = 9; // but for those that the brokerage gives for its customer

// The office in which an identified customer is served.
struct Office {
    CBook& book;
    CTradingDesk& desk;
    house::IPrices& prices;
    const CCustomer& customer;
    std::function<CString(const CString& page)> openPage; // its address for him
};

// A question about several accounts is put once for each.
struct Question {
    Office& office;
    const Account& account;
    const Row& values;
    CXmlNode data; // of the reply, which is its parent
    CValuation prices = office.desk.Value(account.venue);

    CXmlNode AddRow(Attributes attributes = {}) { return Put(data.AppendChild("Row"), attributes); }
    Time GetTime() const { return office.desk.GetTime(); }

    std::vector<const Trade*> GetTodaysTrades() const;
    // Of the days from the first value to the second, today among them. What is no date sets no bound.
    bool IsAsked(int date) const;
    std::vector<const Trade*> GetAskedTrades() const;
    std::vector<const Order*> GetAskedOrders() const;
};

struct Query {
    std::string_view name;
    std::optional<Venue> venue; // of the accounts that may be asked; none: any of the customer's
    void (*answer)(Question& question);
};
using Queries = std::span<const Query>;

Queries GetOrderLists();
Queries GetStockQueries();
Queries GetFuturesQueries();
Queries GetHongKongQueries();
Queries GetServiceQueries();

// What several subjects answer with.
void WriteOrder(const Order& order, Time now, CXmlNode row);
void ListOrders(Question& question);
void ListFills(Question& question);
void ListHoldings(Question& question);
void ListOpenInterest(Question& question);

// For each day of trades that are still to be paid or were paid today: what the account gets.
std::map<int, Money> SumUnsettled(const Question& question);
inline int GetPayDate(int tradingDate) { return AddTradingDays(tradingDate, 2); }
} // namespace brokerage
