/*
 * Holds an order against the limits that a user has set and returns the breach in words, or an
 * empty text. FindKindBreach judges by the order alone. NeedsMarketPrice tells whether a distance
 * limit applies, and FindDistanceBreach then measures the order's price against a market price
 * that the caller brings. The functions change neither the order nor the limits.
 */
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
using Safe = CTradeSafeSetting;

unsigned GetKindFlag(Lm_TT type)
{
    switch (type) {
    case Lm_TT::OddLot:
    case Lm_TT::OddLotAfterHours: return Safe::OddLots;
    case Lm_TT::Emerging: return Safe::Emerging;
    case Lm_TT::FixedPrice: return Safe::FixedPrice;
    // No bit is set, so the mask in FindKindBreach cannot match and these kinds are not barred
    // there.
    default: return 0;
    }
}

// One of the same kind covers it until the earlier one ends.
bool Covers(const OrderLeg& bought, const OrderLeg& sold)
{
    // A contract missing from the option list, on either side, covers nothing. Nor does the empty
    // second leg of a single order, as it has no side.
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
    // Each leg that is sold needs the other as its cover. A call sold to January beside one bought
    // to February is covered; the other way round it is not.
    const bool isUncovered =
        (first.side == Lm_BS::Sell && !Covers(second, first)) || (second.side == Lm_BS::Sell && !Covers(first, second));
    return isOption && order.Offset != Lm_OFFSET::Close && isUncovered;
}
} // namespace

// The first breach found is the one told. For Hong Kong the choice is between two limits: one bars
// purchases, the other bars orders at the market.
CString FindKindBreach(const CTradeSafeSetting& limits, const COrder& order)
{
    if (limits.stockLimits & Safe::BarredKinds && limits.stockDetails & GetKindFlag(order.TT))
        return text::SafeBarredKind;
    if (limits.futuresLimits & Safe::WritesNoOptions && MayWriteOptions(order)) return text::SafeWritesOptions;
    if (order.TT != Lm_TT::Overseas || !(limits.hongKongLimits & Safe::LimitsHongKong)) return {};
    if (limits.hongKongChoice == Safe::SellsOnly) return order.BS == Lm_BS::Buy ? text::SafeSellsOnly : CString();
    return IsAtMarket(order.PT) ? text::SafeAtMarket : CString();
}

bool NeedsMarketPrice(const CTradeSafeSetting& limits, const COrder& order)
{
    // Buying and selling have limits of their own, and one may be on without the other. An order
    // that is not a purchase is measured as a sale.
    const unsigned limit = order.BS == Lm_BS::Buy ? Safe::NotFarAbove : Safe::NotFarBelow;
    const bool hasDistance = !IsAtMarket(order.PT) && order.TT != Lm_TT::FixedPrice;
    return hasDistance && GetAccountKind(order.TT) == AccountKind::Securities && (limits.stockLimits & limit) != 0;
}

// Before a price of an hour ago a slip of the finger may pass, and a good price may not.
CString FindDistanceBreach(const CTradeSafeSetting& limits, Lm_BS side, double price, double market)
{
    constexpr double kHair = 1e-6;
    const bool buys = side == Lm_BS::Buy;
    // Comes before the price is looked at, as one that is known may be old while the line is down.
    if (!CMarket::Get().IsAlive()) return text::SafeLineDown;
    if (market <= 0) return text::SafeNoQuote;
    const double most = buys ? limits.mostPercentAbove : limits.mostPercentBelow;
    // Counts only the bad direction: a purchase below the market or a sale above it gives a
    // negative percentage and passes.
    const double percent = (buys ? price - market : market - price) / market * 100;
    // Exactly at the limit is allowed. At a market of 100, a price of 107 comes out as
    // 7.000000000000001 percent and would break a limit of 7 without the hair.
    return percent > most + kHair ? Format(buys ? text::SafeFarAbove : text::SafeFarBelow, most) : CString();
}

CString AddAdvice(const CString& breach) { return breach.empty() ? breach : breach + CString(text::SafeAdvice); }
} // namespace safety
