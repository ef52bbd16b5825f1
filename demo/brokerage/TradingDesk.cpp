/*
 * Moves the book through time and lets orders in. CatchUp must run first: it sets now_, at which
 * all other operations act, replays the market's trades for waiting orders, expires those that are
 * over, settles positions whose last day has ended and starts a new day. Place and ChangePrice
 * quote the legs, ask the rules, write to the book and then take what is offered at once. Fills
 * from either path pass through Fill, which trims them to what may be filled and works out the
 * charges before the book records them.
 */
#include "brokerage/TradingDesk.h"

#include "brokerage/Hours.h"

#include <limits>

namespace brokerage
{
namespace
{
using house::Offer;
using house::Quotation;

constexpr int kMidnight = 24 * 60 * 60'000;

// A clock that is put right by a little has not begun its day again.
bool HasFallen(Time now, Time before)
{
    // One minute: from 10:00:30 back to 10:00:00 is a correction, and CatchUp merely waits for the
    // clock to pass the old time; back to 09:59:00 is a fall.
    constexpr int kCorrection = 60'000;
    return now < Time{before.date, before.millisecond - kCorrection};
}

// A buyer accepts his limit or less, a seller his limit or more; the sign turns both into one
// comparison.
bool Accepts(const Order& order, Money price) { return (order.price.limit - price) * SignOf(order.GetSide()) >= 0; }

// The fills that the order books give at once, from the best price on. Both legs of a combination go in step.
std::vector<Event> PlanFills(const Order& order, const std::vector<Quotation>& quotations)
{
    // These are copies, so volumes can be used up here without touching the quotations. A buyer
    // meets the asks, a seller the bids.
    std::vector<std::vector<Offer>> books;
    for (std::size_t i = 0; i < order.legs.size(); ++i)
        books.push_back(order.legs[i].side == Side::Buy ? quotations[i].asks : quotations[i].bids);

    std::vector<Event> fills;
    for (int rest = order.GetOpen(); rest > 0 && std::ranges::none_of(books, &std::vector<Offer>::empty);) {
        // With one leg, front and back are the same book and the second offer repeats the first.
        const Offer first = books.front().front(), second = books.back().front();
        if (!Accepts(order, order.Combine(first.price, second.price))) break;
        // The smallest of the three is used up on each turn, so the loop moves on. For 5 wanted,
        // offers of 3 and 4 on one leg and 4 and 2 on the other give fills of 3, 1 and 1.
        Event fill{.quantity = std::min({rest, first.volume, second.volume})};
        for (std::size_t i = 0; i < books.size(); ++i) {
            fill.legs[i].price = books[i].front().price;
            books[i].front().volume -= fill.quantity;
            if (books[i].front().volume == 0) books[i].erase(books[i].begin());
        }
        rest -= fill.quantity;
        fills.push_back(fill);
    }
    return fills;
}

// For orders of one leg; the prices of a pair are set by PlanFills.
Event MakeFill(int date, Time time, int quantity, Money price)
{
    return {.time = time, .date = date, .quantity = quantity, .legs = {{{.price = price}}}};
}

// Contracts on an index end at a whole point.
Money GetFinalPrice(const Instrument& contract, Money underlying)
{
    const bool isWarrant = contract.product == Product::Warrant;
    if (!isWarrant) underlying = Dollars(underlying);
    if (contract.product == Product::Future) return underlying;
    // What the contract is worth if exercised, and not less than nothing: a call with strike
    // 20,000 and an underlying of 20,050 gives 50, a put gives 0.
    const Money value = std::max<Money>((underlying - contract.strike) * (contract.isCall ? 1 : -1), 0);
    // The ratio counts millionths of a share per warrant: a value of 10 at a ratio of 100,000
    // gives 1. Multiplying first keeps the fraction from being lost.
    return isWarrant ? value * contract.ratio / 1'000'000 : value;
}
} // namespace

// A clock that falls replays its day: the old one is traded to its end first.
void CTradingDesk::CatchUp()
{
    const Time now = house::Now();
    const bool hasFallen = HasFallen(now, now_);
    if (now <= now_ && !hasFallen) return;
    // After a fall the old day is played to midnight, so its orders and positions end under their
    // own date.
    const Time until = hasFallen ? Time{now_.date, kMidnight} : now;
    // Set before the loop on purpose: Book compares dates with now_, and FillWaiting takes offers
    // for pairs only if until equals now_, which keeps today's offers out of a day that is
    // replayed.
    now_ = now;
    for (auto& [id, account] : book_.GetAccounts()) {
        for (Order* order : account.orders) {
            if (order->GetOpen() > 0) FillWaiting(*order, until);
            // Lasting orders outlive a clock that falls. One that must close but has nothing left
            // to close is over as well.
            const bool isOver = (hasFallen && order->price.type != PriceType::Lasting) || CountFillable(*order) == 0;
            const Time end = GetEnd(*order);
            // Filling comes first, so trades up to the order's end still count. It ends at its own
            // end if that came earlier than until.
            if (isOver || end <= until) Expire(*order, std::min(end, until));
        }
        // Positions are settled after the orders, since the last fills may still change them.
        EndDay(account, until);
    }
    if (hasFallen || now.date != book_.GetDayBegin().date) book_.BeginDay(now);
}

// 0: it may stand for ever. Old books lack the last day of warrants: such a one ends at its cost once it is listed no
// more.
int CTradingDesk::GetLastDate(Venue venue, const Position& position) const
{
    const Instrument& instrument = position.instrument;
    const bool isMissing = venue == Venue::Taiwan && position.credit == Credit::Cash && position.side == Side::Sell;
    // Shares sold first for cash must be bought back on the day of the sale, which the oldest lot
    // dates.
    if (isMissing) return position.lots.front().date;
    if (instrument.product != Product::Warrant || instrument.expiry != 0) return instrument.expiry;
    const int today = GetTradingDate(venue, now_);
    // A warrant without a last day that is still quoted goes on; otherwise the trading day before
    // today counts as its last.
    return prices_.GetQuotation({venue, instrument.code, today}, now_) ? 0 : AddTradingDays(today, -1);
}

// Contracts and warrants that have expired are settled in cash, on the terms of their last day. What was sold first and
// is still missing is bought in.
void CTradingDesk::EndDay(Account& account, Time until)
{
    // Gathered as copies first, because Book changes the positions that the loop walks through.
    std::vector<std::pair<Position, Time>> ended;
    for (const auto& [key, position] : account.positions) {
        const int lastDate = GetLastDate(account.venue, position);
        const Time end = GetDayEnd(account.venue, lastDate);
        // The date of 0 is excluded here, so a position without a last day is left alone whatever
        // GetDayEnd makes of it.
        if (lastDate != 0 && end <= until) ended.emplace_back(position, end);
    }
    for (const auto& [position, end] : ended) {
        const Instrument& instrument = position.instrument;
        // The opposite side for the full quantity closes the position through the ordinary way of
        // an order.
        Order order{.legs = {{instrument, Opposite(position.side)}}, .quantity = position.GetQuantity()};
        const auto quotation = prices_.GetQuotation({account.venue, instrument.code, end.date}, end);
        if (instrument.expiry == end.date) {
            // The quotation of the last day may carry other terms than those kept with the
            // position; without one the kept terms serve.
            const Instrument& terms = quotation ? quotation->instrument : instrument;
            order.reason = "到期结算";
            Book(account, order, GetFinalPrice(terms, prices_.GetClose(terms.underlying, end.date)), end);
        } else {
            order.reason = position.side == Side::Sell ? "先卖未回补，代为买回" : "到期结算";
            // A missing quotation falls back on the average price, so the position closes without
            // a gain or loss on its price.
            Book(account, order, quotation ? quotation->last : position.GetAveragePrice(), end);
        }
    }
    // Runs after the settlements above, on the positions that they leave.
    ClearLoans(account, until);
}

// What was bought on margin and sold short on one day pays for each other. Both are closed at one price, and have paid
// their charges already.
void CTradingDesk::ClearLoans(const Account& account, Time until)
{
    std::vector<std::tuple<Order, Money, Time>> orders;
    for (const auto& [key, bought] : account.positions) {
        const Instrument& stock = bought.instrument;
        const Position* const sold = account.FindPosition(stock.code, Credit::Short, Side::Sell);
        if (bought.credit != Credit::Margin || !sold) continue;
        const int date = bought.lots.back().date;
        // Only lots of the day of the newest margin purchase pair up: 3,000 bought and 2,000 sold
        // short on that day close 2,000 on each side.
        const int quantity = std::min(bought.GetQuantityOf(date), sold->GetQuantityOf(date));
        const Time end = GetDayEnd(account.venue, date);
        if (quantity == 0 || end > until) continue;
        const auto quotation = prices_.GetQuotation({account.venue, stock.code, date}, end);
        // Two orders, one for each side, share quantity, price and time. They are kept until the
        // loop is done, since booking changes the positions.
        for (const Position* const position : {&bought, sold})
            orders.emplace_back(Order{.legs = {{stock, Opposite(position->side)}},
                                      .quantity = quantity,
                                      .creditType = static_cast<int>(position->credit),
                                      .offset = Offset::DayTrade,
                                      .reason = "资券相抵"},
                                quotation ? quotation->last : bought.GetAveragePrice(),
                                end);
    }
    for (const auto& [order, price, end] : orders)
        Book(account, order, price, end);
}

void CTradingDesk::Book(const Account& account, Order order, Money price, Time time)
{
    // The caller gives legs, quantity and reason; account, dates and price are filled in here, so
    // the order lives for that one day.
    order.account = account.id;
    order.date = order.lastDate = time.date;
    order.price = {.shown = price, .limit = price};
    const Order* const placed = book_.Place(order, time);
    if (!placed) return;
    Fill(*placed, MakeFill(time.date, time, order.quantity, price));
    // Ends whatever Fill could not take, so that no booked order stays open in the market.
    Expire(*placed, time);
    if (time.date < now_.date) book_.Archive(*placed);
}

// It takes from every trade at its price or a better one, as much as that trade had.
void CTradingDesk::FillWaiting(Order& order, Time until)
{
    if (order.IsAfterHours()) {
        // Nothing happens before the order's end, for the closing price is known only then.
        if (GetEnd(order) <= until) FillAfterHours(order);
        return;
    }
    if (order.IsCombination()) { // nobody trades the pair: it waits until both legs are offered
        // Offers exist for the present moment alone, so a pair takes nothing for time gone by or
        // after the day's end.
        if (until == now_ && now_ < GetDayEnd(order.venue, order.date)) TakeOffers(order, Quote(order));
        return;
    }
    const bool buys = order.GetSide() == Side::Buy;
    // The point up to which the trades have been looked through. Starting there keeps one trade
    // from filling the same order twice.
    const Time after = order.watchedUntil;
    const int lastDate = std::min(order.lastDate, GetTradingDate(order.venue, until));
    // One search for each trading date between the last look and now, within the order's own
    // dates, so a desk that slept for days still finds the trades of each.
    for (int date = std::max(order.date, GetTradingDate(order.venue, after)); date <= lastDate && order.GetOpen() > 0;
         date = AddTradingDays(date, 1)) {
        const house::PrintSearch search{.lowest = buys ? 0 : order.price.limit,
                                        .highest = buys ? order.price.limit : std::numeric_limits<Money>::max(),
                                        .after = after,
                                        .until = until,
                                        .volume = order.GetOpen()};
        const house::Pit pit{order.venue, order.GetInstrument().code, date, order.IsOddLots()};
        // Each fill gets the price of the trade, not the limit: a buyer at 100 with 5,000 open
        // meets 2,000 at 99.5 and 4,000 at 100, and gets 2,000 and then 3,000.
        for (const auto& [price, volume, time] : prices_.FindPrints(pit, search)) {
            // Leaving here skips the line that moves watchedUntil, so the next call looks from the
            // same point again.
            if (!Fill(order, MakeFill(date, time, std::min(volume, order.GetOpen()), price))) return;
        }
    }
    order.watchedUntil = until;
}

// All meet at the closing price.
void CTradingDesk::FillAfterHours(Order& order)
{
    const Time end = GetEnd(order);
    const auto quotation = prices_.GetQuotation({order.venue, order.GetInstrument().code, order.date}, end);
    // The whole open quantity is filled at once if the limit allows the closing price; without a
    // quotation the order stays open for CatchUp to expire.
    if (quotation && Accepts(order, quotation->last))
        Fill(order, MakeFill(order.date, end, order.GetOpen(), quotation->last));
}

// The result follows the order of the legs, which PlanFills and Place rely on. One leg without a
// quotation empties it, so callers need test only for empty.
std::vector<Quotation> CTradingDesk::Quote(const Order& order) const
{
    std::vector<Quotation> quotations;
    for (const Leg& leg : order.legs) {
        const house::Pit pit{order.venue, leg.instrument.code, GetTradingDate(order.venue, now_), order.IsOddLots()};
        auto quotation = prices_.GetQuotation(pit, now_);
        if (!quotation) return {};
        quotations.push_back(std::move(*quotation));
    }
    return quotations;
}

void CTradingDesk::TakeOffers(Order& order, const std::vector<Quotation>& quotations)
{
    if (quotations.empty()) return;
    std::vector<Event> fills = PlanFills(order, quotations);
    int offered = 0;
    for (const Event& fill : fills)
        offered += fill.quantity;
    // All or nothing is settled on the plan, before the first fill is booked; a fill once booked
    // is not taken back here.
    if (order.duration == Duration::AllOrNothing && offered < order.GetOpen()) return;
    for (Event& fill : fills) {
        fill.time = now_;
        fill.date = GetTradingDate(order.venue, now_);
        Fill(order, fill);
    }
}

// A new order, and one with a new price.
void CTradingDesk::FillAtOnce(Order& order, const std::vector<Quotation>& quotations)
{
    if (order.IsAfterHours()) return;
    TakeOffers(order, quotations);
    // What an order for this moment did not get ends now; a day order's rest waits for
    // FillWaiting.
    if (order.duration != Duration::Day) Expire(order, now_);
}

// An order that must close opens nothing, whatever has become of the position since it was placed.
int CTradingDesk::CountFillable(const Order& order) const
{
    int most = order.GetOpen();
    if (!MustClose(order)) return most;
    // The account must be in the book, since the pointer is followed without a test.
    const Account& account = *book_.FindAccount(order.account);
    for (const Leg& leg : order.legs)
        most = std::min(most, account.GetHeld(leg.instrument.code, order.GetCredit(), Opposite(leg.side)));
    return most;
}

bool CTradingDesk::Fill(const Order& order, Event fill)
{
    // Counted anew for each fill, because the one before may have used up the position.
    fill.quantity = std::min(fill.quantity, CountFillable(order));
    if (fill.quantity == 0) return false;
    // Must precede booking, as it is counted against the account as it stands before this fill.
    fill.dayTraded = book_.FindAccount(order.account)->CountDayTraded(order, fill);
    for (std::size_t i = 0; i < order.legs.size(); ++i) {
        const Leg& leg = order.legs[i];
        Money amount = fill.legs[i].price * fill.quantity, dayTraded = fill.legs[i].price * fill.dayTraded;
        Money fees = 0, taxes = 0;
        // Charges are worked out on the order's total so far, less what earlier fills paid. If the
        // total comes to 25 and the first fill paid 20, this one pays 5, so splitting an order
        // into many fills does not change its charges.
        for (const Event& earlier : order.events) {
            amount += earlier.legs[i].price * earlier.quantity;
            dayTraded += earlier.legs[i].price * earlier.dayTraded;
            fees += earlier.legs[i].fee;
            taxes += earlier.legs[i].tax;
        }
        amount *= leg.instrument.multiplier;
        if (amount == 0 || order.ClearsLoan()) continue; // an option that ends worthless
        fill.legs[i].fee = GetFee(order, leg, amount, order.filled + fill.quantity) - fees;
        fill.legs[i].tax = GetTax(leg, amount, dayTraded) - taxes;
    }
    return book_.Fill(order, fill);
}

void CTradingDesk::Expire(const Order& order, Time time)
{
    if (order.GetOpen() == 0) return;
    // With quantity open, a count of 0 means the order had to close and its position is gone;
    // GetLapse words the ending by that flag.
    book_.TakeOff(
        order,
        {.time = time, .quantity = order.GetOpen(), .isByExchange = true, .lostPosition = CountFillable(order) == 0});
}

Outcome CTradingDesk::Place(Account& account, Order order)
{
    const int today = GetTradingDate(order.venue, now_);
    // A date of 0 means today; an order made out for another day is refused rather than moved.
    if (order.date != 0 && order.date != today) return kOtherDay;
    order.account = account.id;
    order.date = today;
    // Only a lasting order keeps a last day of its own. GetEnd is asked after this, once both
    // dates are set.
    if (order.price.type != PriceType::Lasting) order.lastDate = order.date;
    if (order.lastDate < order.date) return kWrongTerms;
    if (now_ >= GetEnd(order)) return kClosed;
    if (order.duration != Duration::Day && IsBetweenSessions(order.venue, now_)) return kCannotWait;

    // The same quotations serve the checks and the first fills, so an order is filled on the
    // prices it was judged by.
    const std::vector<Quotation> quotations = Quote(order);
    if (quotations.empty()) return order.IsOddLots() ? kWrongTerms : kUnknownProduct; // warrants have whole lots alone
    if (std::ranges::any_of(quotations, &Quotation::isHalted)) return kHalted;
    // Orders arrive with codes alone, and the rules below need the full terms, so this has to come
    // before them.
    for (std::size_t i = 0; i < quotations.size(); ++i)
        order.legs[i].instrument = quotations[i].instrument;
    if (const Refusal refusal = ChoosePrice(order, quotations.front(), order.price)) return refusal;
    // After hours the price is already known, so CheckOrder judges the order by it and not by the
    // daily limit that ChoosePrice put there.
    if (order.session == Session::FixedPrice && IsAfterHours(now_)) order.price.limit = quotations.front().last;
    CValuation valuation = Value(order.venue);
    if (const Refusal refusal = CheckOrder(account, order, valuation)) return refusal;

    Order* const placed = book_.Place(order, now_);
    if (!placed) return kBookFailed;
    // The order is in the book by now, and what is returned may already be filled or expired.
    FillAtOnce(*placed, quotations);
    return *placed;
}

Outcome CTradingDesk::TakeOff(Order& order, int quantity)
{
    if (order.GetOpen() == 0) return kNothingOpen;
    // More than is open means all of it: with 3,000 open, 5,000 takes off 3,000. In lots of 1,000,
    // a cut of 1,500 is refused.
    const int cut = std::min(quantity, order.GetOpen());
    const bool isInLots = !order.IsOddLots() && order.session != Session::Emerging;
    if (cut <= 0 || (isInLots && cut % order.GetInstrument().lotSize != 0)) return kNoQuantity;
    if (!book_.TakeOff(order, {.time = now_, .quantity = cut})) return kBookFailed;
    return order;
}

Outcome CTradingDesk::ChangePrice(Order& order, Price price)
{
    if (order.GetOpen() == 0) return kNothingOpen;
    if (order.session == Session::FixedPrice) return kWrongTerms;
    const std::vector<Quotation> quotations = Quote(order);
    if (quotations.empty()) return kUnknownProduct;

    // The rules judge a copy, so a refusal leaves the booked order untouched. The copy keeps its
    // number, by which the test for repeated orders passes over the original.
    Order changed = order;
    changed.price = price;
    if (const Refusal refusal = ChoosePrice(order, quotations.front(), changed.price)) return refusal;
    CValuation valuation = Value(order.venue);
    if (const Refusal refusal = CheckOrder(*book_.FindAccount(order.account), changed, valuation)) return refusal;
    if (!book_.ChangePrice(order, changed.price, now_)) return kBookFailed;
    FillAtOnce(order, quotations);
    return order;
}
} // namespace brokerage
