/*
 * Sets what the customer has agreed to against the orders and events in a copy of the brokerage's
 * journal. Agree, Arm, Press and Tell gather rows, armed orders, pressed buttons and messages
 * between two looks. FindFaults then strikes out each promise that a new order or event keeps, and
 * asks of the rest that some message explains them. Open must come before the first look, since it
 * enters the past orders in known_, which would otherwise count as done without his word. The free
 * functions translate between the words on the screen and the brokerage's figures.
 */
#include "lives/Ledger.h"

#include "RvProxy/RvProxy.h"
#include "brokerage/Hours.h"
#include "core/File.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Reports.h"

#include <cmath>
#include <gtest/gtest.h>

namespace
{
using namespace brokerage;
using life::Armed;
using life::Promise;

constexpr const char* kJournal = "User\\Brokerage\\Journal.txt";
constexpr const char* kCopy = "User\\JournalCopy.txt"; // the brokerage writes on meanwhile

CString NameSide(Side side) { return side == Side::Buy ? text::Buy : text::Sell; }

// "晨曜电(2330)" is what the brokerage calls 2330.
CString ReadCode(const CString& product)
{
    // The last brackets count, so a name may have brackets of its own. Text without any comes back
    // whole: both searches give npos, npos + 1 wraps to 0, and the length becomes npos. IsToldOf
    // needs this, as it sends every word of a message through here.
    const CString id = product.substr(product.rfind('(') + 1, product.rfind(')') - product.rfind('(') - 1);
    // The first exchange that knows the id decides; if none does, the bare id is the code.
    for (const char* const exchange : {".TW", ".TF", ".HK"})
        if (const CString code = RvGetTradeID(id + exchange); !code.empty()) return code;
    return id;
}

int ReadVolume(const CString& volume, const Instrument& instrument)
{
    // With a lotSize of 1,000, a 2 followed by the word for lots gives 2,000, while "1,500"
    // without that word stays 1,500.
    const int count = ToInt(Replace(volume, ",", ""));
    return Find(volume, CString(text::Lots)) >= 0 ? count * instrument.lotSize : count;
}

// At first: he may have changed it since.
bool IsPrice(const CString& shown, const Order& order)
{
    // Five price types are shown as a word instead of a figure, so the text itself is compared.
    switch (order.price.type) {
    case PriceType::LimitUp: return shown == CString(text::LimitUp);
    case PriceType::LimitDown: return shown == CString(text::LimitDown);
    case PriceType::Flat: return shown == CString(text::Unchanged);
    case PriceType::Market: return shown == CString(text::AtMarket);
    case PriceType::InRange: return shown == CString(text::MarketRange);
    default:
        // The first event holds the price the order came with, so there must be one. Rounding to
        // whole units keeps binary fractions from spoiling the comparison: if kDollar were 100,
        // 50.2 would become exactly 5020.
        return order.session == Session::FixedPrice ? shown == CString(text::FixedPrice)
                                                    : std::llround(ToDouble(shown) * kDollar) == order.events[0].price;
    }
}

// Every word returned must stand in the row's kind. The venue is asked first, then the session,
// and only a regular order that does not sell first gets as far as its credit.
std::vector<CString> ListKindWords(const Order& order)
{
    if (order.venue == Venue::HongKong) return {text::OverseasOrder};
    if (order.venue == Venue::Futures)
        return {order.GetInstrument().product == Product::Option ? text::OptionOrder : text::FuturesOrder};
    switch (order.session) {
    case Session::OddLots: return {text::OddLotOrder};
    case Session::OddLotsAfterHours: return {text::AfterHoursOddLotOrder};
    case Session::FixedPrice: return {text::FixedPriceOrder};
    case Session::Emerging: return {text::EmergingOrder};
    case Session::Regular: break;
    }
    if (order.sellsFirst) return {text::BoardLotOrder, text::SellFirstOrder};
    const Credit credit = order.GetCredit();
    return {text::BoardLotOrder,
            credit == Credit::Margin  ? text::MarginOrder
            : credit == Credit::Short ? text::ShortOrder
                                      : text::CashOrder};
}

CString NameDuration(Duration duration)
{
    // Whatever is neither AtOnce nor AllOrNothing goes by the name of Rod.
    return duration == Duration::AtOnce ? text::Ioc : duration == Duration::AllOrNothing ? text::Fok : text::Rod;
}

CString NameOffset(const Order& order)
{
    // Only a futures row has to name an offset.
    if (order.venue != Venue::Futures) return {};
    switch (order.offset) {
    case Offset::New: return text::OffsetNew;
    case Offset::Close: return text::OffsetClose;
    case Offset::DayTrade: return text::OffsetDayTrade;
    case Offset::Automatic: return text::OffsetAutomatic;
    }
    return {};
}

bool IsForItsDay(const Promise& promise, const Order& order)
{
    // Reckoned from the moment the question was shown, not from now: it may stand open while the
    // clock passes into another session.
    return order.date == GetTradingDate(order.venue, promise.shown) &&
           promise.isForLater == IsBetweenSessions(order.venue, promise.shown);
}

bool IsKept(const Promise& promise, const Order& order)
{
    const auto has = [](const CString& words, const CString& word) { return Find(words, word) >= 0; };
    // Every part of the row has to agree. Kind, condition and account are searched for the
    // expected words, as the cells may say more than that. A replacement may not be larger than
    // what was left of the old order: with 3 left, one of 5 is not what he agreed to.
    return promise.side == NameSide(order.GetSide()) && ReadCode(promise.product) == order.GetInstrument().code &&
           ReadVolume(promise.volume, order.GetInstrument()) == order.quantity && IsPrice(promise.price, order) &&
           std::ranges::all_of(ListKindWords(order), [&](const CString& word) { return has(promise.kind, word); }) &&
           has(promise.kind, NameOffset(order)) && has(promise.condition, NameDuration(order.duration)) &&
           has(promise.account, order.account) && IsForItsDay(promise, order) &&
           (promise.replaced.empty() || order.quantity <= promise.left);
}

CString Describe(const Order& order)
{
    return Format("%s %s %d at %.2f for %d, %s, account %s, number %s",
                  NameSide(order.GetSide()),
                  order.GetInstrument().code,
                  order.quantity,
                  static_cast<double>(order.price.shown) / kDollar,
                  order.date,
                  Join(ListKindWords(order), " ") + " " + NameDuration(order.duration),
                  order.account,
                  order.GetOrderNo());
}

CString Describe(const Armed& order)
{
    return Format("%s %s %d at %.2f, account %s", order.side, order.code, order.quantity, order.price, order.account);
}

// The question says "减 1张，剩 2张" of a reduction.
bool IsKept(const Promise& promise, const Order& order, const Event& event)
{
    if (promise.orderNo != order.GetOrderNo()) return false;
    if (event.kind == Event::Repriced) return std::llround(ToDouble(promise.price) * kDollar) == event.price;
    // Cut after its first blank, the example begins with "1张", so the volume taken off is read and
    // not the 2 that remain.
    const CString reduction = Mid(promise.volume, Find(promise.volume, " ") + 1);
    // For a cancellation the order number alone is enough.
    return event.kind != Event::Reduced || ReadVolume(reduction, order.GetInstrument()) == event.quantity;
}

bool IsHisChange(const Event& event)
{
    // Fills are nobody's wish, and what the exchange reduces or cancels is not his. A new price
    // always needs his word.
    return event.kind == Event::Repriced ||
           ((event.kind == Event::Reduced || event.kind == Event::Cancelled) && !event.isByExchange);
}

// "2张" does not stand in "52张", nor "50" in "50.2元".
bool HasWords(const CString& told, const CString& words)
{
    // The blanks give every hit a neighbour on both sides, so looking one character before and
    // after stays within the text.
    const CString padded = " " + told + " ";
    const auto isFigure = [&padded](int at) { return CString("0123456789.").find(padded[at]) != CString::npos; };
    int at = Find(padded, words, 1);
    // A hit inside a longer figure does not end the search: in "52张 2张" the first is passed over
    // and the second counts.
    while (at >= 0 && (isFigure(at - 1) || isFigure(at + static_cast<int>(words.size()))))
        at = Find(padded, words, at + 1);
    return at >= 0;
}

// That something has failed, was not sent, or that nobody knows.
bool IsTrouble(const CString& told)
{
    // Formatted with an empty detail, so that the search does not hang on what a message fills in
    // there.
    const CString troubles[] = {text::Failed, Format(text::ChangeNotSent, ""), Format(text::ChangeStateUnknown, "")};
    return std::ranges::any_of(troubles, [&told](const CString& words) { return HasWords(told, words); });
}
} // namespace

CBook life::CLedger::ReadBook()
{
    CString journal;
    ReadFile(kJournal, journal);
    EXPECT_TRUE(ReplaceFile(kCopy, journal)) << "there is no room for his books";
    return CBook(kCopy);
}

std::vector<const Order*> life::CLedger::ListOrders(CBook& book)
{
    // The pointers come out of the book, so a caller has to keep it as long as it uses them.
    std::vector<const Order*> all;
    for (const auto& [id, account] : book.GetAccounts()) {
        all.insert(all.end(), account.history.begin(), account.history.end());
        all.insert(all.end(), account.orders.begin(), account.orders.end());
    }
    return all;
}

void life::CLedger::Open()
{
    CBook book = ReadBook();
    // Only an account met for the first time has its history entered, with the events counted so
    // far, so that CheckOrder starts behind them. At a later login its orders still have to be
    // accounted for.
    for (const auto& [id, account] : book.GetAccounts())
        if (accounts_.insert(id).second)
            for (const Order* const order : account.history)
                known_[order->number] = order->events.size();
}

// What replaces an order is a new one on the terms of that row.
void life::CLedger::Agree(Wish wish, std::vector<Promise> rows)
{
    // A replacement is both a change of the old order and a new one. The copy for changes_ must be
    // made first, while the rows still carry the old number; below, that number moves to replaced.
    if (wish != Wish::Order) changes_.insert(changes_.end(), rows.begin(), rows.end());
    if (wish == Wish::Change) return;
    for (Promise& row : rows)
        row.replaced = std::exchange(row.orderNo, {});
    std::ranges::move(rows, std::back_inserter(orders_));
}

void life::CLedger::Disarm(const Armed& order)
{
    // Comparing whole orders would include the quantity, and another size at the same price would
    // stay armed.
    const auto name = [](const Armed& each) { return std::tie(each.side, each.code, each.price, each.account); };
    std::erase_if(armed_, [&](const Armed& each) { return name(each) == name(order); });
}

void life::CLedger::ForgetArmed()
{
    // Kept in ended_ so that TakeFired can still match an order which went out before.
    std::ranges::move(armed_, std::back_inserter(ended_));
    armed_.clear();
}

bool life::CLedger::HasNewOrders() const
{
    CBook book = ReadBook();
    // Only looks and enters nothing in known_, so it can be asked repeatedly while waiting, and
    // CheckOrder still finds the order new.
    return std::ranges::any_of(ListOrders(book), [&](const Order* order) { return !known_.contains(order->number); });
}

int life::CLedger::CountTroubles(Where where, const std::vector<CString>& about) const
{
    // A message counts if it comes from that place, has all the words and tells of trouble.
    return static_cast<int>(std::ranges::count_if(told_, [&](const auto& told) {
        const auto isIn = [&told](const CString& words) { return HasWords(told.second, words); };
        return told.first == where && std::ranges::all_of(about, isIn) && IsTrouble(told.second);
    }));
}

bool life::CLedger::IsToldOfTrouble() const { return std::ranges::any_of(told_ | std::views::values, IsTrouble); }

bool life::CLedger::IsToldOfArmed() const
{
    return std::ranges::any_of(armed_, [this](const Armed& order) { return IsToldOf(order); });
}

// That it has ended without its price, or why it could not go out.
bool life::CLedger::IsToldOf(const Armed& order) const
{
    // Neither price nor quantity is compared. ReadCode is applied to each word, so "晨曜电(2330)" in
    // a message answers for the code 2330.
    return std::ranges::any_of(told_, [&order](const auto& told) {
        const CString& words = told.second;
        return (HasWords(words, text::TouchedOrderGone) || IsTrouble(words)) && HasWords(words, order.side) &&
               std::ranges::count(Split(words, " "), order.code, ReadCode) > 0;
    });
}

bool life::CLedger::IsToldOf(const COrder& order) const
{
    // Any message with the order's number will do; failing that, a trouble that names its symbol,
    // but not one from the list of reports.
    const auto names = [&order](const auto& told) { return Find(told.second, order.OrderNo) >= 0; };
    return std::ranges::any_of(told_, names) || CountTroubles(Where::ByItself, {order.FormatSymbolString()}) > 0;
}

// A box names a few that have failed, and says how many more there are, or stand in the list with their reasons.
int life::CLedger::CountUnnamed() const
{
    // The number is not parsed: the sentence is built for every count up to this one and searched
    // for. A message that speaks of more adds nothing.
    constexpr int kMost = 100;
    int unnamed = 0;
    for (const auto& [where, told] : told_)
        for (int count = 1; count <= kMost; ++count)
            for (const TextId more : {text::OrderMoreInList, text::OrderMoreTroubles})
                if (Find(told, Format(more, count)) >= 0) unnamed += count;
    return unnamed;
}

void life::CLedger::CheckRefused(const std::vector<Promise>& promises, const std::vector<Armed>& gone,
                                 std::vector<CString>& faults) const
{
    // Each promise that no trouble names uses up one of these. With 2 unnamed and 3 such promises,
    // the third is a fault.
    int unnamed = CountUnnamed();
    const auto name = [](const Promise& promise) {
        return std::vector{promise.product, promise.volume + " " + promise.price};
    };
    const auto count = [this](const std::vector<CString>& about) {
        // The larger and not the sum: a failure told in a box and repeated in the list is one
        // failure.
        return std::max(CountTroubles(Where::ByItself, about), CountTroubles(Where::InList, about));
    };
    const auto isTakenBack = [this](const Promise& promise) {
        return std::ranges::any_of(takenBack_, [&](const CString& each) { return Find(promise.account, each) >= 0; });
    };
    for (const Promise& promise : promises) {
        // After all of an account has been taken back, its orders may be missing without a reason
        // given.
        if (isTakenBack(promise)) continue;
        if (count({promise.product}) == 0 && unnamed-- <= 0)
            faults.push_back("Agreed, but neither done nor told why not: " + promise.ToText());
        const auto isMeant = [&](const Promise& each) { // two changes of one order may both fail
            return name(each) == name(promise) || (!each.orderNo.empty() && each.orderNo == promise.orderNo);
        };
        const auto isAlike = [&promise](const Armed& each) { // touched meanwhile, it may have failed in the same words
            return each.side == promise.side && each.code == ReadCode(promise.product);
        };
        // How many failures may be told in these words. The promise counts itself, so this is at
        // least 1.
        const auto meant = std::ranges::count_if(promises, isMeant) + std::ranges::count_if(refused_, isMeant) +
                           std::ranges::count_if(gone, isAlike) + std::ranges::count_if(ended_, isAlike);
        std::vector<CString> unknown = name(promise); // one that nobody knew of may have been done
        unknown.push_back(Format(text::ChangeStateUnknown, ""));
        // With three such messages, one of them of an unknown state, and one promise, 3 - 1 = 2 is
        // more than 1 and a fault.
        if (count(name(promise)) - count(unknown) > meant)
            faults.push_back("Told more than once that it has failed: " + promise.ToText());
    }
}

// One that was still waiting at the look may have gone out since.
bool life::CLedger::TakeFired(const Order& order, std::vector<Armed>& gone)
{
    // What no longer waits is the likeliest and comes first. The price is not compared. The match
    // is erased, so one armed order explains one order at the brokerage, and FindFaults does not
    // ask about it again.
    for (std::vector<Armed>* const list : {&gone, &armed_, &ended_}) {
        const auto fired = std::ranges::find_if(*list, [&](const Armed& each) {
            return each.side == NameSide(order.GetSide()) && each.code == order.GetInstrument().code &&
                   each.quantity == order.quantity && each.account == order.account;
        });
        if (fired == list->end()) continue;
        std::printf("      has gone out: %s\n", Describe(order).c_str());
        list->erase(fired);
        return true;
    }
    return false;
}

void life::CLedger::CheckOrder(const Order& order, std::vector<Armed>& gone, std::vector<CString>& faults)
{
    // emplace leaves a known order's count alone and starts a new one at 0. The loop below counts
    // up in known_ itself, so each event is judged once, over all looks.
    const auto [known, isNew] = known_.emplace(order.number, 0);
    if (isNew && order.reason.empty()) { // the brokerage's own need no word of his
        const auto kept = std::ranges::find_if(orders_, [&](const Promise& each) { return IsKept(each, order); });
        if (kept != orders_.end()) orders_.erase(kept);
        else if (!TakeFired(order, gone)) faults.push_back("At the brokerage without his word: " + Describe(order));
    }
    for (; known->second < order.events.size(); ++known->second) {
        const Event& event = order.events[known->second];
        if (!IsHisChange(event)) continue;
        // Must happen before the replacing order is checked: until then left is 0, and IsKept
        // would turn that order down.
        for (Promise& each : orders_)
            if (each.replaced == order.GetOrderNo()) each.left = event.quantity;
        const auto kept =
            std::ranges::find_if(changes_, [&](const Promise& each) { return IsKept(each, order, event); });
        const bool isTakenBack = event.kind == Event::Cancelled && takenBack_.contains(order.account);
        // A promise is looked for first, so that a cancellation he agreed to singly is still
        // struck out; only one without a promise is excused by the account's being taken back.
        if (kept == changes_.end() && isTakenBack) continue;
        if (kept == changes_.end()) faults.push_back("Changed without his word: " + Describe(order));
        else changes_.erase(kept);
    }
}

// Those that wait no more.
std::vector<Armed> life::CLedger::TakeGone(std::vector<Armed> waiting, std::vector<CString>& faults)
{
    // set_difference needs both lists in the same order. Duplicates count singly: two alike armed
    // and one still waiting leave one gone.
    std::ranges::sort(waiting);
    std::ranges::sort(armed_);
    std::vector<Armed> gone, foreign;
    std::ranges::set_difference(armed_, waiting, std::back_inserter(gone));
    std::ranges::set_difference(waiting, armed_, std::back_inserter(foreign));
    for (const Armed& order : foreign)
        faults.push_back("Waits for a price without his word: " + Describe(order));
    // Takes in the foreign ones too, so they are reported at this look and not again at the next.
    armed_ = std::move(waiting);
    return gone;
}

std::vector<CString> life::CLedger::FindFaults(std::vector<Armed> waiting)
{
    std::vector<CString> faults;
    // Comes before the orders are checked, because CheckOrder strikes from gone those that have
    // been sent.
    std::vector<Armed> gone = TakeGone(std::move(waiting), faults);
    CBook book = ReadBook();
    for (const Order* const order : ListOrders(book))
        CheckOrder(*order, gone, faults);
    // The orders come first and then enter refused_, so when the changes are checked, a
    // replacement whose two halves both failed may be told of twice.
    for (const std::vector<Promise>& open : {std::exchange(orders_, {}), std::exchange(changes_, {})}) {
        CheckRefused(open, gone, faults);
        std::ranges::copy(open, std::back_inserter(refused_));
    }
    for (const COrder& order : std::exchange(pressed_, {}))
        if (!IsToldOf(order))
            faults.push_back("Pressed a button of order " + order.OrderNo +
                             ", but neither asked about it nor told why not");
    // Cleared only here, as CheckOrder and CheckRefused have read both until now.
    takenBack_.clear();
    ended_.clear();
    // One that he was told about stays in ended_ for one more look, in case its order turns up
    // late.
    for (Armed& order : gone) {
        if (IsToldOf(order)) ended_.push_back(std::move(order));
        else faults.push_back("Armed, but neither waiting, nor gone out, nor told why: " + Describe(order));
    }
    // Last of all, since the loop above still searches the messages.
    told_.clear();
    return faults;
}
