/*
 * Decides whether an order may stand and at what limit. Its caller runs ChoosePrice first, which
 * turns the named price or price type into a limit, and then CheckOrder, which tests terms,
 * quantity, repetition, holdings and funds. The first test that fails gives the answer, and an
 * empty Refusal means consent. Nothing here changes the book or the account; the one result
 * besides the refusal is the price that ChoosePrice writes.
 */
#include "brokerage/Rules.h"

namespace brokerage
{
namespace
{
constexpr Money kAnyPrice = 1'000'000 * kDollar;

bool IsAtMarket(PriceType type) { return type == PriceType::Market || type == PriceType::InRange; }

// A combination may cost nothing, or less.
Refusal ChooseCombinedPrice(const Order& order, Price& price)
{
    // The sign makes the limit harmless on both sides: a buyer takes a net price up to 1,000,000,
    // a seller one down to -1,000,000, so that even a pair he pays to be rid of is accepted.
    if (IsAtMarket(price.type)) price = {.type = price.type, .limit = kAnyPrice * SignOf(order.GetSide())};
    else if (price.type == PriceType::Limit) price.limit = price.shown;
    else return kWrongTerms;
    return {};
}

// In range means half a percent around the last price, measured on the underlying if that is
// larger: an option at 50 on an index at 20,000 gives a buyer 50 + 100 = 150. Otherwise it is the
// daily limit, and where that is 0, ten percent beyond the last price.
Money GetMarketLimit(const Order& order, PriceType type, const house::Quotation& quotation)
{
    const int sign = SignOf(order.GetSide());
    if (type == PriceType::InRange) return quotation.last + std::max(quotation.last, quotation.underlying) / 200 * sign;
    const Money limit = order.GetSide() == Side::Buy ? quotation.highest : quotation.lowest;
    return limit != 0 ? limit : quotation.last + quotation.last / 10 * sign;
}

// Where the exchange sets no limits, a price that is off by a digit is refused.
Refusal CheckPrice(Money price, const house::Quotation& quotation)
{
    const bool hasLimits = quotation.highest != 0;
    // Integer division by nine: with a last price of 90, anything from 10 to 810 passes.
    const Money lowest = hasLimits ? quotation.lowest : quotation.last / 9;
    const Money highest = hasLimits ? quotation.highest : quotation.last * 9;
    if (price <= 0 || price < lowest || price > highest) return kOutsideLimits;
    return quotation.IsOnLadder(price) ? Refusal() : kBetweenSteps;
}

bool IsQuantityValid(const Order& order)
{
    constexpr int kMostLots = 499;
    constexpr int kMostHongKongLots = 3000;
    const int lot = order.GetInstrument().lotSize;
    if (order.quantity <= 0) return false;
    // Odd lots stay below one whole lot, so the multiple and the cap below do not concern them.
    if (order.IsOddLots()) return order.quantity < lot;
    if (order.session != Session::Emerging && order.quantity % lot != 0) return false;
    return order.quantity <= lot * (order.venue == Venue::HongKong ? kMostHongKongLots : kMostLots);
}

Refusal CheckTerms(const Order& order)
{
    const Instrument& first = order.GetInstrument();
    if ((first.product == Product::EmergingStock) != (order.session == Session::Emerging)) return kWrongTerms;
    if (order.IsCombination()) {
        const Instrument& second = order.legs[1].instrument;
        const bool isSpread = order.legs[0].side != order.legs[1].side;
        // Both legs share a family but are different contracts. Futures must also be bought
        // against sold, while two options may lie on the same side.
        if (first.family != second.family || first.code == second.code) return kWrongTerms;
        if (first.product == Product::Future && !isSpread) return kWrongTerms;
    }
    if (order.session != Session::Regular && order.duration != Duration::Day) return kWrongTerms;
    const bool borrows = order.GetCredit() != Credit::Cash || order.sellsFirst;
    return borrows && (!AllowsCredit(first) || order.IsOddLots()) ? kNoCredit : Refusal();
}

bool IsRepeated(const Account& account, const Order& order)
{
    // The order's own number is skipped, or a changed order would clash with itself. Without a
    // customer's id nothing counts as repeated.
    return !order.customerId.empty() && std::ranges::any_of(account.orders, [&](const Order* other) {
        return other->number != order.number && other->customerId == order.customerId;
    });
}
} // namespace

bool AllowsCredit(const Instrument& instrument)
{
    return instrument.product == Product::Stock || instrument.product == Product::Fund;
}

Refusal ChoosePrice(const Order& order, const house::Quotation& quotation, Price& price)
{
    // Combinations leave before CheckPrice, because the limits and steps of a single leg say
    // nothing about a net price.
    if (order.IsCombination()) return ChooseCombinedPrice(order, price);
    if (IsAtMarket(price.type) || order.session == Session::FixedPrice) {
        price = {.type = price.type, .limit = GetMarketLimit(order, price.type, quotation)};
        return {};
    }
    switch (price.type) {
    case PriceType::Limit: break;
    case PriceType::LimitUp: price.shown = quotation.highest; break;
    case PriceType::LimitDown: price.shown = quotation.lowest; break;
    case PriceType::Flat: price.shown = quotation.reference; break;
    default:
        if (price.type != PriceType::Lasting || order.venue != Venue::HongKong) return kWrongTerms;
    }
    price.limit = price.shown;
    return CheckPrice(price.shown, quotation);
}

// Whoever only closes is let out, however little money he has, unless it covers what he has sold.
Refusal CheckOrder(const Account& account, const Order& order, CValuation& prices)
{
    if (const Refusal refusal = CheckTerms(order)) return refusal;
    if (!IsQuantityValid(order)) return kNoQuantity;
    if (IsRepeated(account, order)) return kTwice;
    // Closing means that each leg has enough to close for all that is still open; one leg that
    // falls short makes the whole order an opening one.
    const auto closes = [&](const Leg& leg) { return GetClosable(account, order, leg) >= order.GetOpen(); };
    const bool onlyCloses = std::ranges::all_of(order.legs, closes);
    if (onlyCloses && !TakesCover(account, order, prices)) return {};
    if (!onlyCloses && MustClose(order)) return kNoStock;
    if (GetFunds(account, prices, &order).GetFree() >= 0) return {};
    if (onlyCloses) return kNeededAsCover;
    return order.venue == Venue::Futures ? kNoMargin : kNoMoney;
}
} // namespace brokerage
