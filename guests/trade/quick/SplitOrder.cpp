/*
 * Cuts an order for whole lots into copies that differ only in volume, or returns a single copy
 * where it must stay whole.
 */
#include "trade/quick/SplitOrder.h"

#include "kyTrade/Allocation.h"

OrderArray SplitOrder(const COrder& order, int mostLots)
{
    const int unit = order.GetVolUnit();
    const bool splits = mostLots > 0 && IsInLots(order.TT) && order.Cond != Lm_COND::FOK &&
                        order.IsValid() == OrderCheck::Valid && !BreaksWholeLimit(order);
    if (!splits) return {std::make_shared<COrder>(order)};
    // The smaller count is taken before multiplying, so a huge limit cannot overflow. 5000 shares
    // by 2 lots of 1000 become 2000, 2000 and 1000.
    const int most = std::min(mostLots, order.Vol / unit) * unit;
    OrderArray pieces;
    for (int left = order.Vol; left > 0; left -= most)
        pieces.emplace_back(std::make_shared<COrder>(order))->Vol = std::min(left, most);
    return pieces;
}
