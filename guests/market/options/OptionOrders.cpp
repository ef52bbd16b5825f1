/*
 * Turns a row of option prices into orders that the caller may fill in or collect: one order with
 * two legs for a spread, or three IOC orders for a call, a put and a future. Each builder gives
 * all or nothing, so one leg without a price leaves the caller with an empty result.
 * GetSyntheticRatio supplies the lots of the options, and its 0 makes BuildSyntheticOrder return
 * no orders.
 */
#include "market/options/OptionOrders.h"

#include "RvProxy/DataSets.h"
#include "kyStock/StockKey.h"
#include "kyTrade/DealTypes.h"
#include "kyTrade/OrderPrices.h"

namespace
{
// What does not trade at once ends: a leg that waits alone is no arbitrage.
std::optional<COrder> MakeLeg(const CString& symbol, Lm_BS side, double price, int volume)
{
    COrder order;
    if (price == kNoReal || price <= 0 || !order.SetSymbol(symbol)) return std::nullopt;
    order.BS = side;
    order.Price = price;
    order.Vol = volume;
    order.Cond = Lm_COND::IOC;
    order.Offset = Lm_OFFSET::None; // his usual one
    order.FromQuote = true;
    return order;
}
} // namespace

std::optional<COrder> MakeSpreadOrder(COptionModeData::Strategy strategy, const SpreadRow& row, double income)
{
    COrder order;
    if (income == kNoReal || !order.SetSymbol(row.GetSold(strategy).symbol)) return std::nullopt;
    order.DealType = GetDealType(order.TT = Lm_TT::OptionCombination);
    order.ProdID2 = row.GetBought(strategy).symbol;
    order.ProdName2 = CStaticKey(order.ProdID2).GetName();
    order.BS1 = Lm_BS::Sell;
    order.BS = order.BS2 = Lm_BS::Buy;
    // The sign turns from income to cost: an income of 12 is stored as -12, and an income of -30,
    // which is a cost, as 30.
    order.Price = -income;
    order.FromQuote = true;
    order.Offset = Lm_OFFSET::None; // the form's usual one
    ArrangeLegs(order);
    return order;
}

OrderArray BuildSyntheticOrder(int column, const SyntheticLegs& legs)
{
    const auto& [strike, call, put, future] = legs.prices;
    // Long buys the call at its ask and sells put and future at their bids; any other column takes
    // the opposite sides.
    const bool isLong = column == owncolumn::LongSpread;
    const Lm_BS side = isLong ? Lm_BS::Buy : Lm_BS::Sell, opposite = isLong ? Lm_BS::Sell : Lm_BS::Buy;
    if (legs.ratio < 1) return {};
    OrderArray orders;
    for (const auto& leg : {MakeLeg(legs.call, side, isLong ? call.ask : call.bid, legs.ratio),
                            MakeLeg(legs.put, opposite, isLong ? put.bid : put.ask, legs.ratio),
                            MakeLeg(legs.future, opposite, isLong ? future.bid : future.ask, 1)}) {
        if (!leg) return {};
        orders.push_back(std::make_shared<COrder>(*leg));
    }
    return orders;
}

int GetSyntheticRatio(const CString& future, const CString& option)
{
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::Contracts);
    const auto getMoneyPerPoint = [&table](const CString& symbol) {
        CString product;
        CStaticKey(symbol).GetFieldString(field::ProductCode, product);
        const DataRow* const row = CStockKey::FindInfoRow(*table, product);
        return row && row->texts.size() > 2 ? ToInt(row->texts[2]) : 0;
    };
    const int ofFuture = getMoneyPerPoint(future), ofOption = getMoneyPerPoint(option);
    // With 200 a point for the future and 50 for the option this gives 4; 50 and 200 leave a
    // remainder, so 0. An unknown future also ends as 0, since 0 / 50 is 0.
    return ofOption > 0 && ofFuture % ofOption == 0 ? ofFuture / ofOption : 0;
}
