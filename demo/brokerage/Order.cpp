/*
 * Answers what follows from an order's own fields and events; nothing here changes the order.
 */
#include "brokerage/Order.h"

namespace brokerage
{
Credit Order::GetCredit() const
{
    if (creditType < 1 || creditType > 6) return Credit::Cash;
    return creditType % 2 == 1 ? Credit::Margin : Credit::Short;
}

bool Order::IsSetOff() const
{
    return venue == Venue::Taiwan && GetCredit() == Credit::Cash && !IsOddLots() && session != Session::Emerging;
}

Money Order::Combine(Money first, Money second) const
{
    if (!IsCombination()) return first;
    return legs[0].side == legs[1].side ? second + first : second - first;
}

Money Order::SumFills() const
{
    Money sum = 0;
    for (const Event& event : events) {
        if (event.kind == Event::Filled) sum += event.price * event.quantity;
    }
    return sum;
}

CString Order::GetOrderNo() const
{
    // A letter for the ten thousands, then four digits: 12,345 gives "B2345". The letters repeat
    // after 260,000 orders, so the number alone identifies one for good.
    return static_cast<char>('A' + number / 10'000 % 26) + Format("%04d", number % 10'000);
}
} // namespace brokerage
