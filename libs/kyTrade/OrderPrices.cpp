/*
 * Prices an order from the quotes that apply to it: one symbol for a single leg or a spread the
 * market lists itself, else both legs joined into one figure. GetFitPrice and GetLivePrice share
 * ReadPrice for this and differ in how they read one symbol. The limits come from a stock key
 * instead, and depend on whether its trading day has reached the order's. ArrangeLegs fixes the
 * leg order on which the sign of a pair's price rests.
 */
#include "kyTrade/OrderPrices.h"

#include "RvProxy/Market.h"
#include "kyStock/CurrentQuote.h"
#include "kyStock/StockKey.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"

#include <cmath>

namespace
{
using BarPrice = CTPSettingType::BarPrice;

// Some markets list a spread of futures, with a quote of its own.
CString GetSpreadID(const COrder& order)
{
    const auto [first, second] = COrderUtil::GetLegs(order);
    const CString spread =
        order.TT == Lm_TT::FuturesSpread ? COrderUtil::MakeFutureMProdID(first.symbol, second.symbol) : CString();
    return CStaticKey(spread).IsKnown() ? spread : CString();
}

// Legs at 50 and 80 make 30, or 130 for an option pair with both on one side. The difference may
// be negative.
double Combine(const COrder& order, double first, double second)
{
    const auto [leg1, leg2] = COrderUtil::GetLegs(order);
    const bool adds = order.TT == Lm_TT::OptionCombination && leg1.side == leg2.side && leg1.side != Lm_BS::None;
    return CTradeUtility::Rounding(adds ? second + first : second - first, 4);
}

double ToReal(const CStockKey& key, int price) { return price / std::pow(10, key.GetDecimalPt()); }

// What the market tells of its day is not yet of the one for which an order goes out now.
bool IsForLaterDay(const CStockKey& key) { return DealMgr() && key.GetTradingDate() < DealMgr()->GetOrderDay(key); }

template <class Read>
std::optional<double> ReadPrice(const COrder& order, Read read)
{
    const std::vector<CString> symbols = GetQuotedSymbols(order);
    // A listed spread has a single quote, so the side of the whole order counts here, not a leg's.
    if (symbols.size() == 1) return read(symbols[0], order.BS);
    const auto [leg1, leg2] = COrderUtil::GetLegs(order);
    const std::optional<double> first = read(symbols[0], leg1.side), second = read(symbols[1], leg2.side);
    return first && second ? std::optional(Combine(order, *first, *second)) : std::nullopt;
}
} // namespace

std::vector<CString> GetQuotedSymbols(const COrder& order)
{
    if (const CString spread = GetSpreadID(order); !spread.empty()) return {CStaticKey(spread).GetID()};
    const auto [first, second] = COrderUtil::GetLegs(order);
    if (!HasTwoLegs(order.TT)) return {CStaticKey(first.symbol).GetID()};
    return {CStaticKey(first.symbol).GetID(), CStaticKey(second.symbol).GetID()};
}

std::optional<double> GetFitPrice(const COrder& order, BarPrice which)
{
    return ReadPrice(order, [&](const CString& symbol, Lm_BS side) -> std::optional<double> {
        CStockKey key;
        if (!HasCurrentQuote(symbol) || !key.SetupCopy(symbol)) return std::nullopt;
        // OwnSide asks as the opposite party would, OtherSide keeps the order's side, and Last
        // names none.
        const Lm_BS taker = which == BarPrice::Last      ? Lm_BS::None
                            : which == BarPrice::OwnSide ? GetOpposite(side)
                                                         : side;
        const std::optional<int> price = COrderUtil::FindFitPrice(key, taker, order.TT);
        return price ? std::optional(ToReal(key, *price)) : std::nullopt;
    });
}

std::optional<double> GetLivePrice(const COrder& order)
{
    return ReadPrice(order, [&](const CString& symbol, Lm_BS) -> std::optional<double> {
        const CStockKey* const key = StockMgr()->GetPoolStockKey(symbol);
        if (!key || !CMarket::Get().IsAlive()) return std::nullopt;
        const int last = key->GetField(COrderUtil::GetPriceFields(*key, order.TT).last);
        // Both constants are markers, which ToReal would turn into a false price.
        return last != kNoInt && last != kAtMarket ? std::optional(ToReal(*key, last)) : std::nullopt;
    });
}

OrderLimits GetOrderLimits(const CStockKey& key)
{
    if (IsForLaterDay(key)) return {};
    // Anything below zero becomes 0, which means no limit.
    return {.highest = std::max(key.GetField(field::LimitUp), 0),
            .lowest = std::max(key.GetField(field::LimitDown), 0)};
}

ExpectedPrices ExpectPrices(const CStockKey& key)
{
    const auto read = [&key](int field) { return COrderUtil::GetPrice(key, field); };
    ExpectedPrices prices{read(field::LimitUp), read(field::ReferencePrice), read(field::LimitDown)};
    const double close = COrderUtil::GetFitPrice(key, Lm_BS::None);
    // Flat is the divisor below, and a close of 0 would wipe out both limits.
    if (!IsForLaterDay(key) || prices.flat <= 0 || close <= 0) return prices;
    const auto move = [&](double limit) {
        // With a reference of 100, a limit of 110 and a close of 105, this gives 115.5, or 11550
        // at two decimals.
        return COrderUtil::Double2Long(limit / prices.flat * close * std::pow(10, key.GetDecimalPt()));
    };
    if (prices.highest > 0) prices.highest = ToReal(key, key.CheckLowerPrice(move(prices.highest)));
    if (prices.lowest > 0) prices.lowest = ToReal(key, key.CheckUpperPrice(move(prices.lowest)));
    // Only now: move reads flat by reference, and with the close in it the limits would come back
    // unscaled.
    prices.flat = close;
    return prices;
}

void ArrangeLegs(COrder& order)
{
    const bool isSpread = order.BS1 == Lm_BS::None || order.BS1 != order.BS2; // also before he has chosen both sides
    if (order.TT != Lm_TT::OptionCombination || !isSpread) return;
    const ContractPtr first = StockMgr()->arrOption.GetFutOptSymbolInfo(order.ProdID);
    const ContractPtr second = StockMgr()->arrOption.GetFutOptSymbolInfo(order.ProdID2);
    if (!first || !second) return;
    const auto getRank = [](const CSymbolInfoFutOpt& option) {
        // Puts rank before calls. Negated strikes put a call at 110 before one at 100; the date
        // decides only between equal strikes.
        return std::tuple(option.isCall, option.isCall ? -option.strike : option.strike, option.lastTradingDate);
    };
    // Equal ranks stay, so a second call changes nothing.
    if (getRank(*first) <= getRank(*second)) return;
    std::swap(order.ProdID, order.ProdID2);
    std::swap(order.ProdName, order.ProdName2);
    std::swap(order.BS1, order.BS2);
    order.BS = order.BS2;
    // The difference now runs the other way: 30 becomes -30. Subtracting from 0 avoids a negative
    // zero.
    order.Price = 0 - order.Price;
}
