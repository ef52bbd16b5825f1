// The brokerage's book: accounts and orders. Every event is a line of XML in a file of the customer's folder, written
// before it counts; a new start reads them again.
#pragma once

#include "brokerage/Account.h"
#include "core/Xml.h"

namespace brokerage
{
class CBook
{
public:
    // Goes on with what the file holds.
    explicit CBook(const CString& file);

    // Each fails when the event could not be written; then it did not happen.
    bool OpenAccount(const CString& id, Venue venue, int date, Money deposit);
    bool SetMark(const Account& account, const CString& mark, bool isSet);
    Order* Place(const Order& order, Time time); // it gets its number here
    bool Fill(const Order& order, const Event& fill);
    bool TakeOff(const Order& order, const Event& cut);
    bool ChangePrice(const Order& order, const Price& price, Time time);
    // The orders that are over become history: what ended on earlier days, and all when the clock has fallen.
    bool BeginDay(Time now);
    bool Archive(const Order& order);

    Account* FindAccount(const CString& id);
    std::map<CString, Account>& GetAccounts() { return accounts_; }
    Order* FindOrder(const CString& id);

    Time GetDayBegin() const { return dayBegin_; }
    Time GetLastTime() const { return lastTime_; } // of the latest event since then
    int CountDays() const { return days_; }

private:
    bool Record(const CXmlNode& line);
    void Apply(const CXmlNode& line);
    void ApplyOrder(const CXmlNode& line);
    void ApplyDay(Time now);
    void AddEvent(Order& order, Event event);

    CString file_;
    std::map<CString, Account> accounts_;
    std::deque<Order> orders_; // by their numbers
    Time dayBegin_;
    Time lastTime_;
    int days_ = 0;
    int events_ = 0;
};
} // namespace brokerage
