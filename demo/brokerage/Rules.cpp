#include "brokerage/Rules.h"

#include <algorithm>

namespace
{
constexpr Refusal kOutsideLimits{"E101", "委託價格超過漲跌停範圍"};
constexpr Refusal kBetweenSteps{"E102", "委託價格不符合升降單位"};
constexpr Refusal kNoMoney{"E104", "可用餘額不足"};
constexpr Refusal kNoStock{"E105", "庫存股數不足"};
constexpr Refusal kTwice{"E106", "重複委託"};

// What the open part of an order holds back: money with the fee for a purchase, shares for a sale.
std::int64_t GetNeed(const BookOrder& order)
{
    if (order.side == BookOrder::Sell) return order.GetOpen();
    const std::int64_t amount = std::int64_t{order.price} * order.GetOpen();
    return amount > 0 ? amount + GetFee(amount) : 0;
}

// What other open orders of the same kind already hold back.
std::int64_t GetReserved(CBook& book, const BookOrder& order)
{
    std::int64_t reserved = 0;
    for (const BookOrder& other : book.GetOrders()) {
        if (other.id == order.id || other.account != order.account || other.side != order.side) continue;
        if (order.side == BookOrder::Buy || other.stockId == order.stockId) reserved += GetNeed(other);
    }
    return reserved;
}

Refusal CheckPrice(int price, const StockPrices& prices)
{
    if (price < prices.lowest || price > prices.highest) return kOutsideLimits;
    return prices.ladder->IsValid(price) ? Refusal() : kBetweenSteps;
}
} // namespace

std::int64_t GetFee(std::int64_t amount)
{
    constexpr std::int64_t kLeast = 20'00;
    return std::max(amount * 1425 / 1'000'000, kLeast);
}

std::int64_t GetTax(BookOrder::Side side, std::int64_t amount)
{
    return side == BookOrder::Sell ? amount * 3 / 1000 : 0;
}

Refusal CheckOrder(CBook& book, const BookOrder& order, const StockPrices& prices)
{
    if (order.quantity <= 0) return kNoQuantity;
    if (const Refusal refusal = CheckPrice(order.price, prices)) return refusal;
    const auto isSame = [&](const BookOrder& other) {
        return other.id != order.id && other.customerId == order.customerId && other.account == order.account;
    };
    if (!order.customerId.empty() && std::ranges::any_of(book.GetOrders(), isSame)) return kTwice;

    const BookAccount* const account = book.FindAccount(order.account);
    const std::int64_t needed = GetReserved(book, order) + GetNeed(order);
    if (order.side == BookOrder::Buy) return account->money < needed ? kNoMoney : Refusal();
    const auto holding = account->holdings.find(order.stockId);
    const int held = holding == account->holdings.end() ? 0 : holding->second.quantity;
    return held < needed ? kNoStock : Refusal();
}
