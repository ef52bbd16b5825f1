#include "lives/Ledger.h"

#include "RvProxy/RvProxy.h"
#include "core/File.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Reports.h"

#include <cmath>

namespace
{
using namespace brokerage;
using life::Promise;

constexpr const char* kJournal = "User\\Brokerage\\Journal.txt";
constexpr const char* kCopy = "User\\JournalCopy.txt"; // the brokerage writes on meanwhile

CString NameSide(Side side) { return side == Side::Buy ? text::Buy : text::Sell; }

// "晨曜电(2330)" is what the brokerage calls 2330.
CString ReadCode(const CString& product)
{
    const CString id = product.substr(product.rfind('(') + 1, product.rfind(')') - product.rfind('(') - 1);
    for (const char* const exchange : {".TW", ".TF", ".HK"})
        if (const CString code = RvGetTradeID(id + exchange); !code.empty()) return code;
    return id;
}

int ReadVolume(const CString& volume, const Instrument& instrument)
{
    const int count = ToInt(Replace(volume, ",", ""));
    return Find(volume, CString(text::Lots)) >= 0 ? count * instrument.lotSize : count;
}

bool IsPrice(const CString& shown, const Order& order)
{
    switch (order.price.type) {
    case PriceType::LimitUp: return shown == CString(text::LimitUp);
    case PriceType::LimitDown: return shown == CString(text::LimitDown);
    case PriceType::Flat: return shown == CString(text::Unchanged);
    case PriceType::Market: return shown == CString(text::AtMarket);
    case PriceType::InRange: return shown == CString(text::MarketRange);
    default:
        return order.session == Session::FixedPrice ? shown == CString(text::FixedPrice)
                                                    : std::llround(ToDouble(shown) * kDollar) == order.price.shown;
    }
}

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
    return duration == Duration::AtOnce ? text::Ioc : duration == Duration::AllOrNothing ? text::Fok : text::Rod;
}

bool IsKept(const Promise& promise, const Order& order)
{
    const auto has = [](const CString& words, const CString& word) { return Find(words, word) >= 0; };
    return promise.side == NameSide(order.GetSide()) && ReadCode(promise.product) == order.GetInstrument().code &&
           ReadVolume(promise.volume, order.GetInstrument()) == order.quantity && IsPrice(promise.price, order) &&
           std::ranges::all_of(ListKindWords(order), [&](const CString& word) { return has(promise.kind, word); }) &&
           has(promise.condition, NameDuration(order.duration)) && has(promise.account, order.account);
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

bool IsHisChange(const Event& event)
{
    return event.kind == Event::Repriced ||
           ((event.kind == Event::Reduced || event.kind == Event::Cancelled) && !event.isByExchange);
}
} // namespace

CBook life::CLedger::ReadBook()
{
    CString journal;
    ReadFile(kJournal, journal);
    ReplaceFile(kCopy, journal);
    return CBook(kCopy);
}

std::vector<const Order*> life::CLedger::ListOrders(CBook& book)
{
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
    for (const Order* const order : ListOrders(book))
        known_[order->number] = order->events.size();
}

void life::CLedger::Agree(Wish wish, std::vector<Promise> rows)
{
    std::ranges::move(rows, std::back_inserter(wish == Wish::Order ? orders_ : changes_));
}

void life::CLedger::CheckOrder(const Order& order, std::vector<CString>& faults)
{
    const auto [known, isNew] = known_.emplace(order.number, 0);
    if (isNew) {
        const auto kept = std::ranges::find_if(orders_, [&](const Promise& each) { return IsKept(each, order); });
        if (kept == orders_.end()) faults.push_back("At the brokerage without his word: " + Describe(order));
        else orders_.erase(kept);
    }
    for (; known->second < order.events.size(); ++known->second) {
        if (!IsHisChange(order.events[known->second])) continue;
        const auto kept = std::ranges::find(changes_, order.GetOrderNo(), &Promise::orderNo);
        if (kept == changes_.end()) faults.push_back("Changed without his word: " + Describe(order));
        else changes_.erase(kept);
    }
}

std::vector<CString> life::CLedger::FindFaults()
{
    std::vector<CString> faults;
    CBook book = ReadBook();
    for (const Order* const order : ListOrders(book))
        CheckOrder(*order, faults);
    for (const std::vector<Promise>& open : {std::exchange(orders_, {}), std::exchange(changes_, {})}) {
        for (const Promise& promise : open)
            if (told_.empty()) faults.push_back("Agreed, but neither done nor told why not: " + promise.ToText());
    }
    told_.clear();
    return faults;
}
