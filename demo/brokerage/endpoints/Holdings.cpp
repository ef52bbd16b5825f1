/*
 * Gathers what an account holds and has moved today into one Holding per instrument code.
 * GetHoldings adds positions first, then today's trades, then orders still open, each quantity
 * going to the lots of a credit or to the odd lots. Emerging stocks are split last, when their
 * totals are complete. Holding::Get joins cash lots and odd lots again for callers that want one
 * figure.
 */
#include "brokerage/endpoints/Holdings.h"

namespace brokerage
{
namespace
{
// One order for an emerging stock may be for lots and for shares beside them.
void SplitMovements(Holding& holding)
{
    Movements& all = holding.lots[Credit::Cash];
    for (int Movements::*const what :
         {&Movements::buyOrders, &Movements::bought, &Movements::sellOrders, &Movements::sold}) {
        // With lots of 1,000, 2,300 bought becomes 300 odd and 2,000 in lots. held is not in the
        // list because GetHoldings has already split it.
        holding.oddLots.*what = all.*what % holding.instrument.lotSize;
        all.*what -= holding.oddLots.*what;
    }
}
} // namespace

Movements& Movements::operator+=(const Movements& other)
{
    held += other.held;
    buyOrders += other.buyOrders;
    bought += other.bought;
    sellOrders += other.sellOrders;
    sold += other.sold;
    return *this;
}

Movements Holding::Get(Credit credit) const
{
    // Works on a copy, so adding the odd lots leaves the holding as it was.
    Movements all = lots.contains(credit) ? lots.at(credit) : Movements();
    return credit == Credit::Cash ? all += oddLots : all;
}

CString WriteAveragePrice(const Position& position)
{
    return ToAverage(position.GetSumOfPrices(), position.GetQuantity());
}

std::map<CString, Holding> GetHoldings(const Question& question)
{
    std::map<CString, Holding> holdings;
    const auto find = [&](const Instrument& instrument) -> Holding& {
        return holdings.try_emplace(instrument.code, instrument).first->second;
    };
    const auto movementsOf = [&](const Order& order, const Leg& leg) -> Movements& {
        Holding& holding = find(leg.instrument);
        return order.IsOddLots() ? holding.oddLots : holding.lots[order.GetCredit()];
    };
    for (const auto& [key, position] : question.account.positions) {
        const int held = position.GetQuantity() * SignOf(position.side);
        Holding& holding = find(position.instrument);
        // The remainder keeps its sign: -1,300 gives -300 here and -1,000 below.
        if (position.credit == Credit::Cash) holding.oddLots.held += held % position.instrument.lotSize;
        holding.lots[position.credit].held += held - held % position.instrument.lotSize;
    }
    for (const Trade* trade : question.GetTodaysTrades()) {
        Movements& moved = movementsOf(*trade->order, *trade->leg);
        (trade->leg->side == Side::Buy ? moved.bought : moved.sold) += trade->event.quantity;
        (trade->leg->side == Side::Buy ? moved.buyOrders : moved.sellOrders) += trade->event.quantity;
    }
    for (const Order* order : question.account.orders) {
        for (const Leg& leg : order->legs) {
            // Skipped before movementsOf, which would add an empty holding for an order with
            // nothing open.
            if (order->GetOpen() == 0) continue;
            Movements& moved = movementsOf(*order, leg);
            (leg.side == Side::Buy ? moved.buyOrders : moved.sellOrders) += order->GetOpen();
        }
    }
    for (auto& [code, holding] : holdings)
        if (holding.instrument.product == Product::EmergingStock) SplitMovements(holding);
    return holdings;
}
} // namespace brokerage
