// Takes orders and answers questions about them, endpoint by endpoint.
#pragma once

#include "brokerage/Rules.h"
#include "core/Xml.h"

class CTradingDesk
{
public:
    CTradingDesk(CBook& book, IPrices& prices);

    struct Request {
        std::map<CString, CString> form;
        std::vector<CString> accounts;
        CXmlNode orderSets; // of a request across markets: a Data element for each set, with its rows and signature
    };
    // Fills the reply's Result element in.
    void Answer(const CString& endpoint, const Request& request, CXmlNode result);

private:
    using Row = std::vector<CString>;
    using Handler = void (CTradingDesk::*)(const Request& request, CXmlNode result);
    struct Endpoint {
        const char* name;
        Handler handler;
    };
    static const Endpoint kEndpoints[];

    void Order(const Request& request, CXmlNode result);
    void ManyOrders(const Request& request, CXmlNode result);
    void Change(const Request& request, CXmlNode result);
    void ManyCancels(const Request& request, CXmlNode result);
    void OrdersAcrossMarkets(const Request& request, CXmlNode result);
    void CancelsAcrossMarkets(const Request& request, CXmlNode result);
    void ListOrders(const Request& request, CXmlNode result);
    void ListFills(const Request& request, CXmlNode result);
    void ListHoldings(const Request& request, CXmlNode result);
    void ListMoney(const Request& request, CXmlNode result);
    void TradingDay(const Request& request, CXmlNode result);

    // One row among several begins with its account, and is answered by a row of its own.
    using RowHandler = void (CTradingDesk::*)(const Request& request, const Row& row, CXmlNode answer);
    void AnswerSets(const Request& request, RowHandler handler, CXmlNode result);
    void OrderRow(const Request& request, const Row& row, CXmlNode answer);
    template <std::size_t idPlace>
    void CancelRow(const Request& request, const Row& row, CXmlNode answer);

    void CatchUp();
    void FillWaiting(house::Time until);
    void FillAtOnce(BookOrder& order, const StockPrices& prices);
    void Fill(BookOrder& order, const StockTrade& trade);
    Refusal Place(const CString& account, const Row& values, BookOrder& order);
    Refusal Change(const CString& account, const CString& orderId, const Row& values);
    Refusal Cancel(const CString& account, const CString& orderId);
    BookOrder* FindOrder(const CString& account, const CString& orderId);
    void WriteOrder(const BookOrder& order, CXmlNode row);

    CBook& book_;
    IPrices& prices_;
    house::Time seen_; // by the last request, or by the book before the first
};
