// Takes orders and answers questions about them, endpoint by endpoint.
#pragma once

#include "brokerage/Rules.h"
#include "core/Xml.h"

class CTradingDesk
{
public:
    CTradingDesk(CBook& book, IPrices& prices) : book_(book), prices_(prices) {}

    struct Request {
        std::map<CString, CString> form;
        std::vector<CString> accounts;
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
    void ListOrders(const Request& request, CXmlNode result);
    void ListFills(const Request& request, CXmlNode result);
    void ListHoldings(const Request& request, CXmlNode result);
    void ListMoney(const Request& request, CXmlNode result);
    void TradingDay(const Request& request, CXmlNode result);

    void BeginDay();
    void FillOrders(); // those whose price the market has reached
    Refusal Place(const CString& account, const Row& values, BookOrder& order);
    Refusal Change(const CString& account, const CString& orderId, const Row& values);
    Refusal Cancel(const CString& account, const CString& orderId);
    BookOrder* FindOrder(const CString& account, const CString& orderId);
    void WriteOrder(const BookOrder& order, CXmlNode row);

    CBook& book_;
    IPrices& prices_;
    house::Time seen_; // by the last request
};
