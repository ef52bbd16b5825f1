/*
 * Keeps orders from their sending until a list has them, and the names of those being cancelled or
 * changed. Send has Begin note them before they leave, and Follow drops new ones once a list holds
 * them. Unwant marks those still noted, and TakeUnwanted hands out copies when their server names
 * have changed, which is how an answer is recognised.
 */
#include "trade/ladder/SentOrders.h"

#include "core/Thread.h"
#include "trade/ladder/LadderOrders.h"

#include <limits>

std::shared_ptr<CSentOrders> CSentOrders::Get(const CString& account, const CString& symbol)
{
    static std::map<std::pair<CString, CString>, std::weak_ptr<CSentOrders>> all;
    std::erase_if(all, [](const auto& each) { return each.second.expired(); });
    // The map holds only weak pointers, so the last holder ends the object, and its entry goes at
    // the next call.
    std::weak_ptr<CSentOrders>& known = all[{account, symbol}];
    std::shared_ptr<CSentOrders> sent = known.lock();
    if (!sent) known = sent = std::make_shared<CSentOrders>();
    return sent;
}

// What the brokerage has accepted, the exchange may yet refuse.
SendResult CSentOrders::Send(const OrderArray& orders, AUTH_OPTION option, SendWay way)
{
    constexpr int kPatience = 5'000;
    std::vector<CString> names; // a replaced order gets another one
    // The names are read before sending, as an answer may change them. Where the confirmation
    // never lets the orders leave, names stays empty and the loop below gives nothing back.
    const auto begin = [&] {
        for (const auto& order : orders)
            names.push_back(GetServerName(*order));
        Begin(orders, option);
        return CString();
    };
    if (way.confirm == SendWay::Confirm::Always) way.onLeave = begin;
    else begin();
    SendResult result = DealMgr()->SendOrder(orders, option, way);
    for (std::size_t i = 0; i < names.size(); ++i) {
        const bool isAccepted = result.accepted > 0 && !(orders[i]->ReportFlags & orderreport::Failure) &&
                                !(orders[i]->StateWord & orderstate::Unknown);
        GiveBack(names[i], isAccepted ? kPatience : 0);
    }
    return result;
}

void CSentOrders::Follow(const SharedOrders& orders)
{
    std::erase_if(sent_, [&orders](const Sent& sent) {
        const CString& name = GetServerName(*sent.order);
        const auto isIt = [&name](const auto& order) { return GetServerName(*order) == name; };
        return !sent.isUnwanted && sent.IsAnswered() && std::ranges::any_of(orders, isIt);
    });
}

// What is filled at once or not at all leaves nothing to cancel.
void CSentOrders::Begin(const OrderArray& orders, AUTH_OPTION option)
{
    for (const auto& order : orders) {
        const CString& name = GetServerName(*order);
        const bool canRest = order->Cond != Lm_COND::IOC && order->Cond != Lm_COND::FOK;
        // The largest tick blocks the name until GiveBack sets a real one. Given back at tick
        // 10,000 with 5,000, it is free from 15,000 on.
        if (option != AUTH_OPTION::New) cancelling_[name] = std::numeric_limits<std::int64_t>::max();
        if (option != AUTH_OPTION::Cancel && canRest) sent_.push_back({order, name});
    }
}

void CSentOrders::Unwant(std::optional<Lm_BS> side, const std::vector<int>& prices)
{
    for (Sent& sent : sent_) {
        const COrder& order = *sent.order;
        const int price = GetLadderPrice(order.ProdID, order.PT, order.Price);
        // Without a side the order is compared with its own, so it matches. An earlier mark is
        // kept.
        sent.isUnwanted |= order.BS == side.value_or(order.BS) && (prices.empty() || std::ranges::count(prices, price));
    }
}

OrderArray CSentOrders::TakeUnwanted(const OrderArray& done)
{
    OrderArray taken;
    for (const Sent& sent : sent_)
        if (sent.isUnwanted && sent.IsAnswered() && !IsCancelling(GetServerName(*sent.order)))
            taken.push_back(std::make_shared<COrder>(*sent.order));
    // Answered unwanted ones go even if their cancellation is already under way. Unanswered ones
    // go only if done holds the same object; answered wanted ones wait for Follow.
    std::erase_if(sent_, [&done](const Sent& sent) {
        return sent.IsAnswered() ? sent.isUnwanted : std::ranges::count(done, sent.order) > 0;
    });
    return taken;
}

bool CSentOrders::IsCancelling(const CString& name) const
{
    const auto known = cancelling_.find(name);
    return known != cancelling_.end() && GetTickCount() < known->second;
}

void CSentOrders::GiveBack(const CString& name, int after)
{
    if (const auto known = cancelling_.find(name); known != cancelling_.end()) known->second = GetTickCount() + after;
}
