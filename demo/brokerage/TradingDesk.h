// Takes orders, changes them, and fills them at the market's prices. What an order gets depends on the market alone,
// not on when somebody asks.
#pragma once

#include "brokerage/Book.h"
#include "brokerage/Rules.h"

namespace brokerage
{
// An order as it stands in the book now, or why nothing was done.
struct Outcome {
    Outcome(const Order& done) : order(&done) {}
    Outcome(Refusal why) : refusal(why) {}

    const Order* order = nullptr;
    Refusal refusal;
};

class CTradingDesk
{
public:
    CTradingDesk(CBook& book, house::IPrices& prices) : book_(book), prices_(prices), now_(book.GetLastTime()) {}

    // With what the market did since the last call. All other operations act at the time of this one.
    void CatchUp();
    Time GetTime() const { return now_; }
    CValuation Value(Venue venue) const { return {prices_, venue, now_}; }

    // The legs come with their codes alone, the price with its type and what the customer named. Without a date it is
    // for the day that is traded now.
    Outcome Place(Account& account, Order order);
    Outcome TakeOff(Order& order, int quantity);
    Outcome Cancel(Order& order) { return TakeOff(order, order.GetOpen()); }
    Outcome ChangePrice(Order& order, Price price);

    // A trade that the brokerage books itself, beside the market. It is history at once.
    void Book(const Account& account, Order order, Money price, Time time);

private:
    std::vector<house::Quotation> Quote(const Order& order) const; // of each leg; none when one is not listed
    void TakeOffers(Order& order, const std::vector<house::Quotation>& quotations);
    void FillAtOnce(Order& order, const std::vector<house::Quotation>& quotations);
    void FillWaiting(Order& order, Time until);
    void FillAfterHours(Order& order);
    int CountFillable(const Order& order) const;
    bool Fill(const Order& order, Event fill); // as far as it can
    void Expire(const Order& order, Time time);
    int GetLastDate(Venue venue, const Position& position) const;
    void EndDay(Account& account, Time until);
    void ClearLoans(const Account& account, Time until);

    CBook& book_;
    house::IPrices& prices_;
    Time now_;
};
} // namespace brokerage
