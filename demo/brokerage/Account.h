// An account: its money and positions, which follow from nothing but its deposit and its fills.
#pragma once

#include "brokerage/Order.h"

#include <deque>
#include <map>
#include <set>

namespace brokerage
{
inline Money Dollars(Money amount) { return amount / kDollar * kDollar; }

// What so much is paid with at this price: Taiwan's stocks in whole dollars.
Money GetAmount(const Instrument& instrument, Money price, int quantity);

// What is left of one fill.
struct Lot {
    const Order* order = nullptr;
    int fill = 0; // its event's number
    int date = 0;
    int quantity = 0;
    Money price = 0;
    Money fee = 0, tax = 0; // the parts that belong to this quantity

    Money GetCharges() const { return fee + tax; }
};

struct Position {
    Instrument instrument;
    Credit credit = Credit::Cash;
    Side side = Side::Buy;
    std::deque<Lot> lots; // as they were opened

    int GetQuantity() const;
    int GetQuantityOf(int date) const;
    Money GetCost() const; // without charges
    Money GetSumOfPrices() const;
    Money GetCharges() const;
    Money GetAveragePrice() const { return GetSumOfPrices() / GetQuantity(); }
    Money GetGain(Money price) const; // if it were closed at this price, before all charges
};

// One leg of one fill, and what it did to the account.
struct Trade {
    const Order* order = nullptr;
    const Leg* leg = nullptr;
    Event event;
    Event::LegFill fill;
    Money net = 0; // what the account got; less than 0: paid
    std::deque<Lot> closed;
    Money gain = 0; // of what it closed, before all charges

    Money GetAmount() const { return brokerage::GetAmount(leg->instrument, fill.price, event.quantity); }

    // Of what it closed; the charges are those of opening and closing it.
    int CountClosed() const;
    Money GetClosedFee() const;
    Money GetClosedTax() const;
    Money GetNetGain() const { return gain - GetClosedFee() - GetClosedTax(); }
};

inline constexpr int kLoanPercent = 60;      // of a margin purchase
inline constexpr int kGuaranteePercent = 90; // of a short sale, whose proceeds stay with the brokerage too

// How much of what is held against it a leg closes. A new position stands beside it. What is sold first takes no odd
// lots with it, which buy none back either.
int CountClosing(const Order& order, const Leg& leg, int held);

// What leaves the account when a position of this amount is opened, and comes back with the gain when it is closed.
Money GetStake(Product product, Credit credit, Side side, Money amount);

struct Report {
    const Order* order = nullptr;
    Event event;
};

struct Account {
    CString id;
    Venue venue = Venue::Taiwan;
    int opened = 0;
    Money deposit = 0;
    Money money = 0;
    std::map<std::tuple<CString, Credit, Side>, Position> positions;
    std::vector<Trade> trades;
    std::vector<Order*> orders;  // of the day, as they came
    std::vector<Order*> history; // of earlier days
    std::vector<Report> reports; // of the day's orders
    std::set<CString> marks;     // what the customer has signed or applied for

    const Position* FindPosition(const CString& code, Credit credit, Side side) const;
    int GetHeld(const CString& code, Credit credit, Side side) const;
    // How many of the shares that it would sell were bought on the same day, or are sold first.
    int CountDayTraded(const Order& order, const Event& fill) const;
    void Settle(const Order& order, const Event& fill);
};
} // namespace brokerage
