/*
 * Reckons what an account can dispose of: its money, the margin that its positions bind, and what
 * its working orders hold back. GetFunds sends futures accounts to ReckonContracts and the others
 * to ReckonStocks. For contracts, positions become exposures, exposures become margins, and the
 * orders are then filled in on trial to see how far the margin could rise. One CValuation serves a
 * whole reckoning and keeps its quotations, so that each step sees the same prices. An order under
 * consideration is passed as wanted and counts as if it were already working.
 */
#include "brokerage/Funds.h"

#include "brokerage/Hours.h"

namespace brokerage
{
namespace
{
Money NearestDollars(Money amount) { return Dollars(amount + kDollar / 2); }

struct FutureMargin {
    std::string_view family;
    int dollars;
};
// The first entry also serves families that are not listed, see GetInitialMargin.
constexpr FutureMargin kFutureMargins[] = {{"FITXN", 184'000}, {"FIMTXN", 46'000}, {"FITE", 180'000}, {"FITF", 80'000}};

constexpr Money kLeastOptionRisk = kOptionRisk / 2;

// Both sides are counted apart, as the margin needs each of them and not only their difference.
struct Exposure {
    Instrument contract;
    int bought = 0;
    int sold = 0;

    int& Get(Side side) { return side == Side::Buy ? bought : sold; }
};
using Exposures = std::map<CString, Exposure>;

Exposures ListHeld(const Account& account)
{
    Exposures held;
    for (const auto& [key, position] : account.positions)
        held.try_emplace(position.instrument.code, position.instrument).first->second.Get(position.side) +=
            position.GetQuantity();
    return held;
}

// As if all that is open of it were filled.
void Fill(Exposures& exposures, const Order& order, const Leg& leg)
{
    Exposure& one = exposures.try_emplace(leg.instrument.code, leg.instrument).first->second;
    // The order first uses up what stands on the other side. To buy 5 against 3 sold, all of which
    // may be closed, leaves 0 sold and adds 2 bought.
    int& against = one.Get(Opposite(leg.side));
    const int closing = std::min(CountClosing(order, leg, against), order.GetOpen());
    against -= closing;
    // An order that may only close adds nothing, even if more of it is open than can be closed.
    if (!MustClose(order)) one.Get(leg.side) += order.GetOpen() - closing;
}

// By the codes of contracts, or by their families.
using Margins = std::map<CString, Money>;

// Contracts of one family cover each other, so the larger side binds; of two equal ones the bought one.
void ShareFuturesMargin(const Exposures& exposures, Margins& margins)
{
    // The net count of a family decides which side binds. With 3 FITXN bought in one month and 1
    // sold in another, the net is 2, so the bought ones bind 3 x 184,000 = 552,000 and the sold
    // one 0.
    std::map<CString, int> families;
    for (const auto& [code, one] : exposures)
        families[one.contract.family] += one.bought - one.sold;
    for (const auto& [code, one] : exposures) {
        if (one.contract.product != Product::Future) continue;
        margins[code] = GetInitialMargin(one.contract) * (families[one.contract.family] >= 0 ? one.bought : one.sold);
    }
}

// The most that a sold option loses beside a bought one; none when that one does not cover it.
std::optional<Money> GetSpreadRisk(const Instrument& sold, const Instrument& bought)
{
    // A bought option that ends before the sold one does not cover it, since the sold one would
    // then stand alone.
    if (bought.family != sold.family || bought.isCall != sold.isCall || bought.expiry < sold.expiry) return {};
    // A call sold at 20000 and bought at 20200 can lose 200 points, one bought at 19800 none. For
    // puts the sign is reversed.
    return std::max<Money>((bought.strike - sold.strike) * (sold.isCall ? 1 : -1), 0) * sold.multiplier;
}

// What each sold option binds. The bought ones cover first where they save most.
void ShareOptionsMargin(Exposures exposures, CValuation& prices, Margins& margins)
{
    // Points into the function's own copy of the exposures, whose counts are used up below while
    // the caller's stay whole.
    struct Cover {
        Exposure* sold;
        Exposure* bought;
        Money risk;
        Money saved;
    };
    std::vector<Cover> covers;
    for (auto& [code, sold] : exposures) {
        if (sold.contract.product != Product::Option || sold.sold == 0) continue;
        const Money alone = prices.GetMargin(sold.contract);
        margins[code] = alone * sold.sold;
        for (auto& [other, bought] : exposures) {
            const auto risk = GetSpreadRisk(sold.contract, bought.contract);
            // Only pairs that bind less than the sold option alone are worth keeping, so saved is
            // above 0.
            if (bought.bought > 0 && risk && *risk < alone) covers.push_back({&sold, &bought, *risk, alone - *risk});
        }
    }
    // Stable, so pairs that save equally keep the order of their codes and the result is the same
    // each time.
    std::ranges::stable_sort(covers, std::greater(), &Cover::saved);
    for (const auto& [sold, bought, risk, saved] : covers) {
        // Counts shrink from pair to pair, and a used-up option gives 0 here. With 3 sold at
        // 60,000 each and 2 bought that lower the risk to 10,000, the margin falls from 180,000 by
        // 2 x 50,000 to 80,000.
        const int count = std::min(bought->bought, sold->sold);
        margins[sold->contract.code] -= saved * count;
        sold->sold -= count;
        bought->bought -= count;
    }
}

Margins ShareMargin(const Exposures& exposures, CValuation& prices)
{
    Margins margins;
    ShareFuturesMargin(exposures, margins);
    ShareOptionsMargin(exposures, prices, margins);
    return margins;
}

// By families of contracts, as none covers another one's.
Margins SumMargins(const Exposures& exposures, CValuation& prices)
{
    // Sums by family let GetMostMargin pick the worst case for each family on its own.
    Margins sums;
    for (const auto& [code, share] : ShareMargin(exposures, prices))
        sums[exposures.at(code).contract.family] += share;
    return sums;
}

Money GetSum(const Margins& margins)
{
    Money sum = 0;
    for (const auto& [name, margin] : margins)
        sum += margin;
    return sum;
}

// The wanted order takes the place of the working one with its number, so a change is not counted
// twice. It always stands last, and TakesCover depends on that.
std::vector<const Order*> GetWorking(const Account& account, const Order* wanted)
{
    std::vector<const Order*> working;
    for (const Order* order : account.orders) {
        if (order->GetOpen() > 0 && (!wanted || order->number != wanted->number)) working.push_back(order);
    }
    if (wanted) working.push_back(wanted);
    return working;
}

// What was sold first has to be bought by the evening: its proceeds stay for the orders that do so.
void ReckonStocks(const Account& account, const std::vector<const Order*>& working, Funds& funds)
{
    // Shares sold first and not yet bought back, by code.
    std::map<CString, int> missing;
    for (const auto& [key, position] : account.positions) {
        if (position.credit != Credit::Cash || position.side != Side::Sell) continue;
        funds.margin += position.GetCost();
        missing[position.instrument.code] = position.GetQuantity();
    }
    for (const Order* order : working) {
        // Selling what is held needs no money, so such an order holds nothing back.
        if (MustClose(*order)) continue;
        const Leg& leg = order->legs.front();
        int opening = order->GetOpen();
        if (order->GetCredit() == Credit::Cash && leg.side == Side::Buy) {
            // Purchases use up the missing shares in the order of the list. With 2000 missing, an
            // order to buy 3000 holds back money for 1000 only. A code without such a sale starts
            // at 0.
            int& rest = missing[leg.instrument.code];
            const int closing = std::min(CountClosing(*order, leg, rest), opening);
            rest -= closing;
            opening -= closing;
        }
        if (opening == 0) continue;
        const Money amount = order->price.limit * opening;
        funds.heldBack += std::abs(GetStake(leg.instrument.product, order->GetCredit(), leg.side, amount)) +
                          GetFee(*order, leg, amount, opening) + GetTax(leg, amount, order->sellsFirst ? amount : 0);
    }
}

// Premiums to pay, fees and taxes.
Money GetOutlay(const Order& order, CValuation& prices)
{
    Money premium = 0, charges = 0;
    for (const Leg& leg : order.legs) {
        const house::Quotation* const quotation = prices.Find(leg.instrument.code);
        // The price of a combination belongs to the whole, so its legs are valued at their last
        // prices; so is a single order that shows no price.
        const bool hasOwnPrice = !order.IsCombination() && order.price.shown != 0;
        const Money price = hasOwnPrice || !quotation ? order.price.shown : quotation->last;
        const Money amount = price * order.GetOpen() * leg.instrument.multiplier;
        premium += GetStake(leg.instrument.product, Credit::Cash, leg.side, amount);
        charges += GetFee(order, leg, amount, order.GetOpen()) + GetTax(leg, amount);
    }
    // Premiums of the legs offset each other, but a surplus does not pay the charges: -5,000 and
    // charges of 80 make an outlay of 80.
    return std::max<Money>(premium, 0) + charges;
}

// Working orders bind what each family would if all its purchases were filled, or all its sales.
Money GetMostMargin(const Account& account, const std::vector<const Order*>& working, CValuation& prices)
{
    const Exposures held = ListHeld(account);
    // Purchases and sales are filled into separate copies, as they would otherwise close each
    // other. The legs of a combination are filled together and so go into both.
    Exposures buying = held, selling = held;
    for (const Order* order : working) {
        for (const Leg& leg : order->legs) {
            if (order->IsCombination() || leg.side == Side::Buy) Fill(buying, *order, leg);
            if (order->IsCombination() || leg.side == Side::Sell) Fill(selling, *order, leg);
        }
    }
    // Starts from what is held, so an order that would lower the margin frees nothing before it is
    // filled.
    Margins most = SumMargins(held, prices);
    for (const Exposures* const filled : {&buying, &selling})
        for (const auto& [family, margin] : SumMargins(*filled, prices))
            most[family] = std::max(most[family], margin);
    return GetSum(most);
}

void ReckonContracts(const Account& account, const std::vector<const Order*>& working, CValuation& prices, Funds& funds)
{
    for (const auto& [key, position] : account.positions) {
        const Money last = prices.GetLast(position);
        // Sold options count as negative, since buying them back costs their value.
        const int quantity = position.GetQuantity() * SignOf(position.side);
        if (position.instrument.product == Product::Future) funds.floating += position.GetGain(last);
        else funds.optionValue += last * quantity * position.instrument.multiplier;
    }
    funds.margin = GetSum(ShareMargin(ListHeld(account), prices));
    // Only what goes beyond the margin already bound is held back. It cannot fall below 0, because
    // GetMostMargin begins with the held positions.
    funds.heldBack = GetMostMargin(account, working, prices) - funds.margin;
    for (const Order* order : working)
        funds.heldBack += GetOutlay(*order, prices);
}
} // namespace

Money GetFee(const Order& order, const Leg& leg, Money amount, int quantity)
{
    // Without this the least fee would be charged for nothing.
    if (quantity == 0) return 0;
    switch (leg.instrument.product) {
    case Product::Future: return 50 * kDollar * quantity;
    case Product::Option: return 25 * kDollar * quantity;
    case Product::HongKongStock: return std::max(Dollars(amount / 400), 50 * kDollar);
    // On 100,000 the rate gives 142.50, charged as 142. On 10,000 it gives 14, which is raised to
    // 20, but stays 14 for odd lots.
    default: return std::max(Dollars(amount * 1425 / 1'000'000), (order.IsOddLots() ? 1 : 20) * kDollar);
    }
}

Money GetTax(const Leg& leg, Money amount, Money dayTraded)
{
    // Funds, warrants and stocks are taxed when sold; futures, options and Hong Kong stocks on
    // both sides.
    const Money sold = leg.side == Side::Sell ? amount : 0;
    switch (leg.instrument.product) {
    case Product::Future: return NearestDollars(amount / 50'000);
    case Product::Option: return NearestDollars(amount / 1000);
    // Rounded up: 12,345 gives 12.345 and is taxed with 13.
    case Product::HongKongStock: return Dollars(amount / 1000 + kDollar - 1);
    case Product::Fund:
    case Product::Warrant: return Dollars(sold / 1000);
    // The part sold and bought on one day pays half: 100,000 sold costs 300, or 150 if all of it
    // is day traded, or 240 if 40,000 is.
    default: return Dollars((sold * 2 - dayTraded) * 3 / 2000);
    }
}

Money GetInitialMargin(const Instrument& future)
{
    const auto known = std::ranges::find(kFutureMargins, future.family, &FutureMargin::family);
    return (known == std::end(kFutureMargins) ? kFutureMargins : known)->dollars * kDollar;
}

std::map<CString, Money> GetMargins(const Account& account, CValuation& prices)
{
    return ShareMargin(ListHeld(account), prices);
}

// A code without a quotation is remembered as well, so each code is asked for once.
const house::Quotation* CValuation::Find(const CString& code)
{
    const auto [known, isNew] = known_.try_emplace(code);
    if (isNew) known->second = prices_.GetQuotation({venue_, code, GetTradingDate(venue_, now_)}, now_);
    return known->second ? &*known->second : nullptr;
}

Money CValuation::GetLast(const Position& position)
{
    const house::Quotation* const quotation = Find(position.instrument.code);
    // Without a quotation the position is valued at its own average price.
    return quotation ? quotation->last : position.GetAveragePrice();
}

Money CValuation::GetMargin(const Instrument& sold)
{
    const house::Quotation* const quotation = Find(sold.code);
    if (!quotation) return kOptionRisk;
    // How far the option is out of the money: a call at 20500 over an underlying of 20300 is 200
    // away, a put at that strike 0. The distance lowers the margin, but not below
    // kLeastOptionRisk.
    const Money away = std::max<Money>((sold.strike - quotation->underlying) * (sold.isCall ? 1 : -1), 0);
    return quotation->last * sold.multiplier +
           std::max(kOptionRisk - Dollars(away * sold.multiplier), kLeastOptionRisk);
}

Funds GetFunds(const Account& account, CValuation& prices, const Order* wanted)
{
    Funds funds{.money = account.money};
    if (account.venue == Venue::Futures) ReckonContracts(account, GetWorking(account, wanted), prices, funds);
    else ReckonStocks(account, GetWorking(account, wanted), funds);
    return funds;
}

// Compares the margin with and without the order. Selling a bought option that covers a sold one
// raises it, although the sale itself only closes.
bool TakesCover(const Account& account, const Order& order, CValuation& prices)
{
    if (account.venue != Venue::Futures) return false;
    std::vector<const Order*> working = GetWorking(account, &order);
    const Money margin = GetMostMargin(account, working, prices);
    // Removes the order itself, which GetWorking has put last.
    working.pop_back();
    return margin > GetMostMargin(account, working, prices);
}

// Futures orders say so themselves. Otherwise the side tells: short positions are closed by
// buying, the others by selling, unless the sale is meant to come first.
bool MustClose(const Order& order)
{
    if (order.venue == Venue::Futures) return order.offset == Offset::Close;
    return order.GetCredit() == Credit::Short ? order.GetSide() == Side::Buy
                                              : order.GetSide() == Side::Sell && !order.sellsFirst;
}

// Starts from what is held on the other side and takes off what other working orders are going to
// close: with 5 held and another order selling 2, there remain 3.
int GetClosable(const Account& account, const Order& order, const Leg& leg)
{
    int closable = account.GetHeld(leg.instrument.code, order.GetCredit(), Opposite(leg.side));
    for (const Order* other : account.orders) {
        // Skips the order's own number, so that when it is changed its former version does not
        // count against it.
        if (other->GetOpen() == 0 || other->number == order.number || other->GetCredit() != order.GetCredit()) continue;
        for (const Leg& one : other->legs) {
            if (one.side == leg.side && one.instrument.code == leg.instrument.code)
                closable -= std::min(CountClosing(*other, one, closable), other->GetOpen());
        }
    }
    return CountClosing(order, leg, closable);
}
} // namespace brokerage
