#include "tick/intraday/DealMarks.h"

#include "kyStock/StockAttr.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/TradeCenter.h"

namespace
{
DealMark::Price GetPriceKind(Lm_PT type)
{
    switch (type) {
    case Lm_PT::LimitUp: return DealMark::Price::LimitUp;
    case Lm_PT::LimitDown: return DealMark::Price::LimitDown;
    case Lm_PT::Flat: return DealMark::Price::Reference;
    case Lm_PT::Market:
    case Lm_PT::MarketRange: return DealMark::Price::Market;
    default: return DealMark::Price::Own;
    }
}

// The price of two legs is not that of either.
bool IsMarked(const LmProduct& traded) { return traded.BS != Lm_BS::None && !HasTwoLegs(traded.TT); }
} // namespace

std::vector<DealMark> ListDealMarks(const CStockAttr& symbol)
{
    std::vector<DealMark> marks;
    if (!DealMgr()) return marks;
    const CTradeCenter& center = DealMgr()->GetTradeCenter();
    for (const CString& id : std::set{symbol.GetID(), symbol.GetReadID()}) {
        SharedOrders orders = center.GetOrders(id);
        std::erase_if(orders, [](const auto& order) { return !IsMarked(*order); });
        for (const auto& order : orders) {
            if (!order->IsWorking || order->GetOpenVol() <= 0) continue;
            marks.push_back({.kind = DealMark::Kind::Order,
                             .isBuy = order->BS == Lm_BS::Buy,
                             .time = order->Time.GetSecondOfDay(),
                             .price = order->Price,
                             .priceKind = GetPriceKind(order->PT)});
        }
        for (const auto& order : orders)
            for (const LMP_QUERYMATCH_RECORD& fill : ListFills(*order))
                marks.push_back({.kind = DealMark::Kind::Fill,
                                 .isBuy = fill.BS == Lm_BS::Buy,
                                 .time = fill.Time.GetSecondOfDay(),
                                 .price = fill.Price});
    }
    return marks;
}

void SubscribeDeals(HWND window, bool wanted)
{
    if (!DealMgr() || window == HWND()) return;
    if (wanted) DealMgr()->GetTradeCenter().AddNotifyWnd(window);
    else DealMgr()->GetTradeCenter().RemoveNotifyWnd(window);
}
