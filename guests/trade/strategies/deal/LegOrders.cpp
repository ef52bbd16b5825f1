/*
 * Makes, copies and changes the orders that stand for the legs of a strategy. Legs come from
 * chosen packs, from an account's open positions, from stored XML or from other orders, and each
 * way ends in MakeLegOrder or CopyLegOrder, so they start with the same defaults. The bits Held
 * and Closing in StateWord tie a leg to a position of the account; SetLegSide and ChangeContract
 * keep these bits and the offset in step.
 */
#include "trade/strategies/deal/LegOrders.h"

#include "LmProxy2/Queries.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeKeys.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/strategies/rules/RuleBase.h"

namespace
{
// Null: it is a future, or the last strike of its month.
ContractPtr FindNextStrike(const COrder& order, bool up)
{
    const CFutOptSymbolArray& options = StockMgr()->arrOption;
    const ContractPtr contract = options.GetFutOptSymbolInfo(order.ProdID);
    const CFutOptSymbolArray::Product product = options.GetStrikeMonth(order.ProdID);
    const COptSymbolList* const month =
        product ? product->GetStrikeListOnMonth(contract->year, contract->month, contract->week) : nullptr;
    ContractPtr found;
    for (const ContractPtr& each : month ? month->contracts : std::vector<ContractPtr>()) {
        if (each->isCall != contract->isCall) continue;
        // Takes the first higher strike or the last lower one, so it relies on the contracts of a
        // month coming in ascending order. From 17,050 among 17,000, 17,050 and 17,100 it finds
        // 17,100 up and 17,000 down.
        if (up && each->strike > contract->strike) return each;
        if (!up && each->strike < contract->strike) found = each;
    }
    return found;
}
} // namespace

// What a service leaves open goes out as a new position, and the leg says so.
Lm_OFFSET GetUsualOffset(Lm_DEAL deal)
{
    const bool isNew = deal == Lm_DEAL::Futures && DealMgr()->GetTradeDefaultSetting().leavesOffsetOpen;
    return isNew ? Lm_OFFSET::New : Lm_OFFSET::Automatic;
}

std::shared_ptr<COrder> MakeLegOrder(const CString& symbol, Lm_BS side, int volume)
{
    const auto order = std::make_shared<COrder>();
    order->SetSymbol(symbol);
    order->BS = side;
    order->Vol = volume;
    order->Offset = GetUsualOffset(order->DealType);
    order->CheckFlag = true;
    order->FromQuote = true; // its price has still to come
    return order;
}

// Neither the old price nor what came of the order says anything about another contract, which is no position of his.
void ChangeContract(COrder& leg, const CString& symbol)
{
    leg.SetSymbol(symbol);
    preparedorder::NameProduct(leg);
    leg.ResetNewOrderResData();
    // Tested before the next line clears the Closing bit; the new contract has no position for the
    // leg to close.
    if (leg.StateWord & orderstate::Closing) leg.Offset = GetUsualOffset(leg.DealType);
    leg.StateWord &= orderstate::Strategy;
    leg.Price = 0;
    leg.FromQuote = true;
}

void SetLegSide(COrder& leg, Lm_BS side)
{
    const unsigned former = leg.StateWord & (orderstate::Held | orderstate::Closing);
    if (std::exchange(leg.BS, side) == side || former == 0) return;
    const bool wasHeld = former == orderstate::Held;
    const bool isHeld = !wasHeld && leg.Offset == Lm_OFFSET::Close && !preparedorder::MayStand(leg); // not closed yet
    // XOR clears the former bit and sets the new one. A held buy turned to a sell gets Closing and
    // the offset Close. Turned back, it is Held again if its offset is still Close and MayStand
    // returns false; otherwise neither bit is set and the offset is the usual one.
    leg.StateWord ^= former | (wasHeld ? orderstate::Closing : isHeld ? orderstate::Held : 0);
    leg.Offset = wasHeld ? Lm_OFFSET::Close : GetUsualOffset(leg.DealType);
}

std::shared_ptr<COrder> CopyLegOrder(const COrder& order)
{
    const auto leg = std::make_shared<COrder>();
    leg->DealType = order.DealType; // where the symbol is not known yet
    leg->ProdID = order.ProdID;
    leg->SetSymbol(order.ProdID);
    leg->BS = order.BS;
    leg->Vol = order.Vol;
    leg->PT = IsAtMarket(order.PT) ? order.PT : Lm_PT::Limit;
    leg->Price = IsAtMarket(order.PT) ? 0 : order.Price;
    // A price of 0 counts as not entered, so that a quote may fill it in later.
    leg->FromQuote = order.FromQuote || leg->Price == 0;
    leg->Cond = order.Cond;
    leg->Offset = order.Offset == Lm_OFFSET::None ? GetUsualOffset(leg->DealType) : order.Offset;
    leg->CheckFlag = order.CheckFlag;
    leg->StrategyKey = order.StrategyKey;
    leg->StateWord = order.StateWord & (orderstate::Held | orderstate::Closing);
    return leg;
}

OrderArray MakeLegOrders(const CStrategyPackVector& packs)
{
    OrderArray orders;
    for (const CStrategyPack& pack : packs)
        for (const auto& [contract, side] : pack.legs)
            orders.emplace_back(MakeLegOrder(contract->symbol, side, 1))->StrategyKey = pack.memo;
    return orders;
}

std::optional<OrderArray> ReadOpenLegs(const ResultPtr& result)
{
    const LmList<ITSResultTFXQueryOI> records = LmpResult_TFXQueryOI(result);
    if (!records) return std::nullopt;
    OrderArray legs;
    // Adds up by symbol and side. A combination of 2, buy A and sell B, and a single buy of 3 A
    // give 5 of A and 2 of B.
    const auto add = [&legs](const OrderLeg& leg, int volume) {
        if (leg.symbol.empty()) return;
        auto same = std::ranges::find_if(
            legs, [&leg](const auto& each) { return each->ProdID == leg.symbol && each->BS == leg.side; });
        if (same == legs.end()) same = legs.insert(same, MakeLegOrder(leg.symbol, leg.side, 0));
        (*same)->StateWord = orderstate::Held;
        (*same)->Vol += volume;
        (*same)->Position.Qty = (*same)->Vol;
    };
    for (const LMP_TFX_QUERYOI_REC& record : records) {
        COrder position;
        position.ImportFutOptQueryOIData(record);
        const auto [first, second] = COrderUtil::GetLegs(position);
        add(first, position.Vol);
        add(second, position.Vol);
    }
    return legs;
}

bool ShiftStrikes(const OrderArray& orders, bool up)
{
    // All strikes are looked up before a leg is changed, so a missing one leaves the whole list
    // untouched. A future gets a null here, which keeps both lists in step and leaves that leg as
    // it is.
    std::vector<ContractPtr> next;
    for (const auto& order : orders) {
        next.push_back(order->DealType == Lm_DEAL::Option ? FindNextStrike(*order, up) : nullptr);
        if (order->DealType == Lm_DEAL::Option && !next.back()) return false;
    }
    for (std::size_t place = 0; place < orders.size(); ++place)
        if (next[place]) ChangeContract(*orders[place], next[place]->symbol);
    return true;
}

OrderArray LoadLegs(const CXmlNode& parent)
{
    OrderArray orders;
    for (const CXmlNode& element : parent.SelectSingleNode(tradekey::Orders).GetChildren(tradekey::Order)) {
        COrder stored;
        stored.Load(element);
        const bool isLeg = stored.DealType == Lm_DEAL::Futures || stored.DealType == Lm_DEAL::Option;
        // Other kinds of deal and orders without volume are passed over. The rest are copied field
        // by field, so what came of a stored order stays behind.
        if (isLeg && stored.Vol > 0) orders.push_back(CopyLegOrder(stored));
    }
    return orders;
}
