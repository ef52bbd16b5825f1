/*
 * Settles fills into money, positions and trades. For each leg of a fill, Settle closes lots of
 * the opposite position, opens a position with what is left over, and books the cash. A lot keeps
 * the price and the charges of the fill that opened it; when it is closed it moves into the trade,
 * which can then tell its gain and charges by itself. Lots stand in the order of their fill
 * numbers, on which ChooseLot and GiveBack depend.
 */
#include "brokerage/Account.h"

#include "brokerage/Funds.h"

#include <numeric>

namespace brokerage
{
namespace
{
template <class Lots, class Value>
auto Sum(const Lots& lots, Value value)
{
    decltype(value(Lot())) sum = 0;
    for (const Lot& lot : lots)
        sum += value(lot);
    return sum;
}

Money GetExactAmount(const Trade& trade)
{
    return trade.fill.price * trade.event.quantity * trade.leg->instrument.multiplier;
}

// Of a fee or a tax: whole dollars, as the charges themselves.
Money GetShare(Money charge, int part, int whole) { return Dollars(charge * part / whole); }

// Splits a lot, whose quantity must not be 0. The part taken has its charges rounded down and the
// remainder keeps the rest, so nothing is lost: 1000 of 3000 shares with a fee of 20 dollars take
// 6 along and leave 14.
Lot TakeFrom(std::deque<Lot>& lots, std::deque<Lot>::iterator lot, int most)
{
    Lot taken = *lot;
    taken.quantity = std::min(most, lot->quantity);
    taken.fee = GetShare(lot->fee, taken.quantity, lot->quantity);
    taken.tax = GetShare(lot->tax, taken.quantity, lot->quantity);
    lot->quantity -= taken.quantity;
    lot->fee -= taken.fee;
    lot->tax -= taken.tax;
    if (lot->quantity == 0) lots.erase(lot);
    return taken;
}

Money GetStakeOf(const Position& position, Money price, int quantity)
{
    const Instrument& instrument = position.instrument;
    return GetStake(instrument.product, position.credit, position.side, price * quantity * instrument.multiplier);
}

bool IsDayTrade(const Lot& lot, int date) { return lot.date == date && lot.order->IsSetOff(); }

// What was opened on the same day goes first for an order that is set off against it, and last for all others. Of the
// rest it is the oldest. A loan that is cleared is one of the day.
std::deque<Lot>::iterator ChooseLot(std::deque<Lot>& lots, const Order& order, int date)
{
    // This may find none, so Close checks for the end.
    if (order.ClearsLoan()) return std::ranges::find(lots, date, &Lot::date);
    const auto fitting =
        std::ranges::find_if(lots, [&](const Lot& lot) { return IsDayTrade(lot, date) == order.IsSetOff(); });
    return fitting == lots.end() ? lots.begin() : fitting;
}

void Close(Trade& trade, Position& position, int quantity)
{
    std::deque<Lot>& lots = position.lots;
    while (quantity > 0 && !lots.empty()) {
        const auto next = ChooseLot(lots, *trade.order, trade.event.date);
        if (next == lots.end()) return;
        const Lot& lot = trade.closed.emplace_back(TakeFrom(lots, next, quantity));
        trade.gain +=
            (trade.fill.price - lot.price) * lot.quantity * position.instrument.multiplier * SignOf(position.side);
        // The stake comes back at the opening price, and Settle adds the gain later. A share
        // bought for cash at 100 and sold at 110 gives 100 here and 10 there.
        trade.net += GetStakeOf(position, lot.price, lot.quantity);
        quantity -= lot.quantity;
    }
}

void Open(Trade& trade, Position& position, int rest)
{
    position.instrument = trade.leg->instrument;
    position.credit = trade.order->GetCredit();
    position.side = trade.leg->side;
    // Event numbers rise, so adding at the end keeps the lots sorted for GiveBack. The lot gets
    // only its part of the charges; GetClosedFee and GetClosedTax count the other part.
    position.lots.push_back({.order = trade.order,
                             .fill = trade.event.number,
                             .date = trade.event.date,
                             .quantity = rest,
                             .price = trade.fill.price,
                             .fee = GetShare(trade.fill.fee, rest, trade.event.quantity),
                             .tax = GetShare(trade.fill.tax, rest, trade.event.quantity)});
    trade.net -= GetStakeOf(position, trade.fill.price, rest);
}

void GiveBack(std::deque<Lot>& lots, const Lot& lot)
{
    // A lot that was closed in part is still there and takes its quantity back. One that was used
    // up returns to its old place and not to the end, or it would no longer count as the oldest.
    const auto place = std::ranges::lower_bound(lots, lot.fill, {}, &Lot::fill);
    if (place == lots.end() || place->fill != lot.fill) {
        lots.insert(place, lot);
        return;
    }
    place->quantity += lot.quantity;
    place->fee += lot.fee;
    place->tax += lot.tax;
}

// What he has sold first out of his holding becomes a day trade when he buys it back: the sale closes that purchase,
// what it had closed is his again, and the tax that was too much comes back.
Money SetOff(Trade& sale, std::deque<Lot>& lots)
{
    const auto isOfDay = [date = sale.event.date](const Lot& lot) { return IsDayTrade(lot, date); };
    Money taxes = 0;
    // Each round uses up a lot on one side, and what it puts into either list is not found there
    // again, so the loop ends.
    for (;;) {
        const auto held = std::ranges::find_if_not(sale.closed, isOfDay);
        const auto bought = std::ranges::find_if(lots, isOfDay);
        if (held == sale.closed.end() || bought == lots.end()) break;
        const int quantity = std::min(held->quantity, bought->quantity);
        const Lot returned = TakeFrom(sale.closed, held, quantity);
        const Lot& closed = sale.closed.emplace_back(TakeFrom(lots, bought, quantity));
        GiveBack(lots, returned);
        // Per share: held at 90, sold at 100 and bought back at 95, the gain of 10 becomes 5,
        // since 90 - 95 is -5.
        sale.gain += (returned.price - closed.price) * quantity;
        const Money amount = sale.fill.price * quantity;
        taxes += GetTax(*sale.leg, amount) - GetTax(*sale.leg, amount, amount);
    }
    sale.fill.tax -= taxes;
    // Only the tax changes the cash: a stake of 90 with a gain of 10 has become a stake of 95 with
    // a gain of 5.
    sale.net += taxes;
    return taxes;
}
} // namespace

Money GetAmount(const Instrument& instrument, Money price, int quantity)
{
    const Money exact = price * quantity * instrument.multiplier;
    // Depends on the order of the products: those up to EmergingStock are rounded.
    return instrument.product <= Product::EmergingStock ? Dollars(exact) : exact;
}

int Position::GetQuantity() const
{
    return Sum(lots, [](const Lot& lot) { return lot.quantity; });
}

int Position::GetQuantityOf(int date) const
{
    return Sum(lots, [date](const Lot& lot) { return lot.date == date ? lot.quantity : 0; });
}

Money Position::GetCost() const
{
    // Rounded lot by lot: two lots of a single share at 10.5 cost 20, not 21.
    return Sum(lots, [this](const Lot& lot) { return GetAmount(instrument, lot.price, lot.quantity); });
}

Money Position::GetSumOfPrices() const
{
    return Sum(lots, [](const Lot& lot) { return lot.price * lot.quantity; });
}

Money Position::GetCharges() const
{
    return Sum(lots, [](const Lot& lot) { return lot.GetCharges(); });
}

Money Position::GetGain(Money price) const
{
    return (GetAmount(instrument, price, GetQuantity()) - GetCost()) * SignOf(side);
}

int Trade::CountClosed() const
{
    return Sum(closed, [](const Lot& lot) { return lot.quantity; });
}

Money Trade::GetClosedFee() const
{
    const int opened = event.quantity - CountClosed();
    // Takes the opened part off with the same rounding as Open, so that both add up to the whole
    // fee, then adds what opening the closed lots had cost.
    return fill.fee - GetShare(fill.fee, opened, event.quantity) + Sum(closed, [](const Lot& lot) { return lot.fee; });
}

Money Trade::GetClosedTax() const
{
    const int opened = event.quantity - CountClosed();
    return fill.tax - GetShare(fill.tax, opened, event.quantity) + Sum(closed, [](const Lot& lot) { return lot.tax; });
}

int CountClosing(const Order& order, const Leg& leg, int held)
{
    if (order.offset == Offset::New) return 0;
    // Whole lots only: of 2500 held, with lots of 1000, it closes 2000.
    if (order.sellsFirst) return held / leg.instrument.lotSize * leg.instrument.lotSize;
    return order.IsOddLots() && leg.side == Side::Buy ? 0 : held;
}

Money GetStake(Product product, Credit credit, Side side, Money amount)
{
    // Comes before the credit, because a future moves only its gain and its charges.
    if (product == Product::Future) return 0;
    if (credit == Credit::Margin) return amount * (100 - kLoanPercent) / 100;
    if (credit == Credit::Short) return amount * kGuaranteePercent / 100;
    // Less than 0 for what is sold, as its proceeds come in at once.
    return amount * SignOf(side);
}

const Position* Account::FindPosition(const CString& code, Credit credit, Side side) const
{
    const auto position = positions.find({code, credit, side});
    return position == positions.end() ? nullptr : &position->second;
}

int Account::GetHeld(const CString& code, Credit credit, Side side) const
{
    const Position* const position = FindPosition(code, credit, side);
    return position ? position->GetQuantity() : 0;
}

int Account::CountDayTraded(const Order& order, const Event& fill) const
{
    const Leg& leg = order.legs.front();
    if (leg.side == Side::Buy || !order.IsSetOff()) return 0;
    const Position* const held = FindPosition(leg.instrument.code, Credit::Cash, Side::Buy);
    if (!held) return fill.quantity;
    const int closing = std::min(CountClosing(order, leg, held->GetQuantity()), fill.quantity);
    const int ofDay =
        Sum(held->lots, [&fill](const Lot& lot) { return IsDayTrade(lot, fill.date) ? lot.quantity : 0; });
    // What goes beyond the holding is sold first. If 3000 are sold and 2500 closed, 1000 of them
    // from the same day, that makes 500 + 1000 = 1500. It must be asked before Settle, which
    // changes the holding.
    return fill.quantity - closing + std::min(ofDay, closing);
}

// Each leg closes what stands against it, and opens with the rest.
void Account::Settle(const Order& order, const Event& fill)
{
    for (std::size_t i = 0; i < order.legs.size(); ++i) {
        // The trade keeps pointers to the order and its leg, so both must stay where they are as
        // long as the account has the trade.
        Trade trade{.order = &order, .leg = &order.legs[i], .event = fill, .fill = fill.legs[i]};
        const auto& [instrument, side] = *trade.leg;
        if (const auto against = positions.find({instrument.code, order.GetCredit(), Opposite(side)});
            against != positions.end()) {
            const int closing = CountClosing(order, *trade.leg, against->second.GetQuantity());
            Close(trade, against->second, std::min(closing, fill.quantity));
            // A position without lots must not stay, for GetAveragePrice divides by the quantity.
            if (against->second.lots.empty()) positions.erase(against);
        }
        if (const int rest = fill.quantity - trade.CountClosed(); rest > 0) {
            Position& position = positions[{instrument.code, order.GetCredit(), side}];
            Open(trade, position, rest);
            // The new lot must be in the position by now, since SetOff takes from there. The sales
            // it looks at are already booked, so the tax goes straight to the money.
            for (Trade& sale : trades) {
                const bool isOfDay = sale.event.date == fill.date && sale.leg->instrument.code == instrument.code;
                if (side == Side::Buy && sale.order->sellsFirst && isOfDay) money += SetOff(sale, position.lots);
            }
        }
        trade.net += trade.gain - trade.fill.fee - trade.fill.tax;
        // Stakes and gain are exact; this brings stocks to whole dollars. One share bought at 10.5
        // costs 10, so 0.5 comes back, and sold at 10.5 it brings 10, so 0.5 goes.
        trade.net += (GetExactAmount(trade) - trade.GetAmount()) * SignOf(side);
        money += trade.net;
        trades.push_back(std::move(trade));
    }
}
} // namespace brokerage
