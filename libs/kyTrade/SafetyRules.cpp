#include "kyTrade/SafetyRules.h"

#include "RvProxy/Market.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Deal.h"
#include "resources/texts/SafetyLimits.h"

namespace safety
{
namespace
{
unsigned GetKindFlag(Lm_TT type)
{
    switch (type) {
    case Lm_TT::OddLot:
    case Lm_TT::OddLotAfterHours: return OddLots;
    case Lm_TT::Emerging: return Emerging;
    case Lm_TT::FixedPrice: return FixedPrice;
    default: return 0;
    }
}

// One of the same kind covers it until the earlier one ends.
bool Covers(const OrderLeg& bought, const OrderLeg& sold)
{
    const CFutOptSymbolArray& options = StockMgr()->arrOption;
    const ContractPtr cover = options.GetFutOptSymbolInfo(bought.symbol),
                      risk = options.GetFutOptSymbolInfo(sold.symbol);
    return bought.side == Lm_BS::Buy && cover && risk && cover->isCall == risk->isCall &&
           cover->lastTradingDate >= risk->lastTradingDate;
}

// A sale whose offset is left to the server may open a position.
bool MayWriteOptions(const COrder& order)
{
    const auto [first, second] = COrderUtil::GetLegs(order);
    const bool isOption = order.TT == Lm_TT::Options || order.TT == Lm_TT::OptionCombination;
    const bool isUncovered =
        (first.side == Lm_BS::Sell && !Covers(second, first)) || (second.side == Lm_BS::Sell && !Covers(first, second));
    return isOption && order.Offset != Lm_OFFSET::Close && isUncovered;
}
} // namespace

CString FindKindBreach(const CTradeSafeSetting& limits, const COrder& order)
{
    if (limits.m_dwStockFlags & BarredKinds && limits.m_dwStockSubFlags & GetKindFlag(order.TT))
        return text::SafeBarredKind;
    if (limits.m_dwTFXFlags & WritesNoOptions && MayWriteOptions(order)) return text::SafeWritesOptions;
    if (order.TT != Lm_TT::Overseas || !(limits.m_dwHKFlags & LimitsHongKong)) return {};
    if (limits.m_nHKChoice == kSellsOnly) return order.BS == Lm_BS::Buy ? text::SafeSellsOnly : CString();
    return IsAtMarket(order.PT) ? text::SafeAtMarket : CString();
}

bool NeedsMarketPrice(const CTradeSafeSetting& limits, const COrder& order)
{
    const unsigned limit = order.BS == Lm_BS::Buy ? NotFarAbove : NotFarBelow;
    const bool hasDistance = !IsAtMarket(order.PT) && order.TT != Lm_TT::FixedPrice;
    return hasDistance && GetAccountKind(order.TT) == AccountKind::Securities && (limits.m_dwStockFlags & limit) != 0;
}

// Before a price of an hour ago a slip of the finger may pass, and a good price may not.
CString FindDistanceBreach(const CTradeSafeSetting& limits, Lm_BS side, double price, double market)
{
    constexpr double kHair = 1e-6;
    const bool buys = side == Lm_BS::Buy;
    if (!CMarket::Get().IsAlive()) return text::SafeLineDown;
    if (market <= 0) return text::SafeNoQuote;
    const double most = buys ? limits.m_dStockLimit1 : limits.m_dStockLimit2;
    const double percent = (buys ? price - market : market - price) / market * 100;
    return percent > most + kHair ? Format(buys ? text::SafeFarAbove : text::SafeFarBelow, most) : CString();
}
} // namespace safety
