// What trading costs, and what an account can afford.
#pragma once

#include "brokerage/Account.h"

namespace brokerage
{
// For all that one leg of an order has filled, so that many small fills cost what a single one would.
Money GetFee(const Order& order, const Leg& leg, Money amount, int quantity);
Money GetTax(const Leg& leg, Money amount, Money dayTraded = 0); // of this amount

// A sold option binds its premium and this less what it is out of the money, but at least the half.
inline constexpr Money kOptionRisk = 48'000 * kDollar;
Money GetInitialMargin(const Instrument& future); // for one that nothing covers
inline Money ToMaintenanceMargin(Money initial) { return Dollars(initial * 3 / 4); }

// The prices of one moment. Each is asked for once.
class CValuation
{
public:
    CValuation(house::IPrices& prices, Venue venue, Time now) : prices_(prices), venue_(venue), now_(now) {}

    const house::Quotation* Find(const CString& code); // null: not listed
    Money GetLast(const Position& position);           // what is no longer listed stands at its cost

    Money GetMargin(const Instrument& sold); // of one option that nothing covers

private:
    house::IPrices& prices_;
    Venue venue_;
    Time now_;
    std::map<CString, std::optional<house::Quotation>> known_;
};

struct Funds {
    Money money = 0;
    Money floating = 0;    // gain of open futures
    Money optionValue = 0; // of those bought, less those sold
    Money margin = 0;      // that positions bind
    Money heldBack = 0;    // for working orders

    Money GetEquity() const { return money + floating; }
    Money GetFree() const { return GetEquity() - margin - heldBack; }
};

// What each contract binds beside those that cover it, by its code. They add up to the account's.
std::map<CString, Money> GetMargins(const Account& account, CValuation& prices);

// With a further order, or with another form of one of the account's own.
Funds GetFunds(const Account& account, CValuation& prices, const Order* wanted = nullptr);

// Whether it may do nothing but close: the sale of a holding, the purchase against a short sale.
bool MustClose(const Order& order);
// Whether it sells what covers a sold option, which binds more from then on.
bool TakesCover(const Account& account, const Order& order, CValuation& prices);
// What it can close of the leg's position beside the account's other working orders.
int GetClosable(const Account& account, const Order& order, const Leg& leg);
} // namespace brokerage
