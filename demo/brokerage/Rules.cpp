#include "brokerage/Rules.h"

#include <algorithm>

namespace
{
constexpr Refusal kOutsideLimits{"E101", "委託價格超過漲跌停範圍"};
constexpr Refusal kBetweenSteps{"E102", "委託價格不符合升降單位"};
constexpr Refusal kNoQuantity{"E103", "委託數量錯誤"};
constexpr Refusal kNoMoney{"E104", "可用餘額不足"};
constexpr Refusal kNoStock{"E105", "庫存股數不足"};
constexpr Refusal kTwice{"E106", "重複委託"};

// What open orders of the same kind already hold back.
std::int64_t GetReserved(CBook& book, const BookOrder& order)
{
    std::int64_t reserved = 0;
    for (const BookOrder& other : book.GetOrders()) {
        if (other.account != order.account || other.side != order.side) continue;
        if (order.side == BookOrder::Buy) reserved += std::int64_t{other.price} * other.GetOpen();
        else if (other.stockId == order.stockId) reserved += other.GetOpen();
    }
    return reserved;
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

Refusal CheckPrice(int price, const StockPrices& prices)
{
    if (price < prices.lowest || price > prices.highest) return kOutsideLimits;
    return prices.ladder->IsValid(price) ? Refusal() : kBetweenSteps;
}

Refusal CheckOrder(CBook& book, const BookOrder& order, const StockPrices& prices)
{
    if (order.quantity <= 0) return kNoQuantity;
    if (const Refusal refusal = CheckPrice(order.price, prices)) return refusal;
    const auto isSame = [&](const BookOrder& other) {
        return !order.customerId.empty() && other.customerId == order.customerId && other.account == order.account;
    };
    if (std::ranges::any_of(book.GetOrders(), isSame)) return kTwice;

    const BookAccount* const account = book.FindAccount(order.account);
    const std::int64_t reserved = GetReserved(book, order);
    if (order.side == BookOrder::Buy) {
        const std::int64_t amount = std::int64_t{order.price} * order.quantity;
        return account->money - reserved < amount + GetFee(amount) ? kNoMoney : Refusal();
    }
    const auto holding = account->holdings.find(order.stockId);
    const int held = holding == account->holdings.end() ? 0 : holding->second.quantity;
    return held - reserved < order.quantity ? kNoStock : Refusal();
}
