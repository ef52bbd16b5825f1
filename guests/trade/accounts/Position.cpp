#include "trade/accounts/Position.h"

#include "RvProxy/Fields.h"
#include "kyStock/StockKey.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"

namespace
{
bool IsOfContracts(const COrder& row) { return GetAccountKind(row.TT) == AccountKind::Futures; }
int SignOf(Lm_BS side) { return side == Lm_BS::Buy ? 1 : side == Lm_BS::Sell ? -1 : 0; }

// What is only ordered is no holding.
bool IsEmpty(const LmHeld& held)
{
    return held.yesterday == 0 && held.today == 0 && held.bought == 0 && held.sold == 0;
}

struct Leg {
    double average = 0;
    double price = 0;
    double size = 0; // less than 0: sold
};

// Once its trading has ended, a contract is worth its settlement price.
double GetLegPrice(const CString& symbol, double live, double reference)
{
    constexpr int kEnded = '1';
    if (live <= 0) return reference;
    CStockKey key;
    key.SetupCopy(symbol);
    const double settled = key.GetField(field::State) == kEnded ? COrderUtil::GetPrice(key, field::SettlementPrice) : 0;
    return settled > 0 ? settled : live;
}

std::pair<Leg, Leg> GetContractLegs(const COrder& row)
{
    const LMP_TFX_QUERYOI_REC& record = row.Position;
    const bool hasTwo = HasTwoLegs(row.TT);
    const auto get = [](double average, double live, double reference, const CString& symbol, int lots, Lm_BS side) {
        const double size = CStockMgr2::GetMoneyPerPoint(symbol) * lots * SignOf(side);
        return Leg{average, GetLegPrice(symbol, live, reference), size};
    };
    const double reference = record.CurPrice > 0 ? record.CurPrice : record.RefPrice;
    return {get(row.MatchAvgPrice, row.LivePrice, reference, row.ProdID, row.Vol, hasTwo ? row.BS1 : row.BS),
            hasTwo ? get(record.Price2, row.LivePrice2, record.RefPrice2, row.ProdID2, record.Qty2, row.BS2) : Leg()};
}

bool IsSamePosition(const COrder& one, const COrder& other)
{
    const auto describe = [](const COrder& row) {
        return std::tie(row.TT, row.BS, row.ProdID, row.BS2, row.ProdID2, row.CurrencyID, row.Offset);
    };
    return !one.Position.NeverMerges && !other.Position.NeverMerges && describe(one) == describe(other);
}

// No lots have no price: the old average stays.
void Join(double& average, int& lots, double otherAverage, int otherLots)
{
    if (lots + otherLots != 0) average = (average * lots + otherAverage * otherLots) / (lots + otherLots);
    lots += otherLots;
}

// Its lots and its gain are those of the whole.
COrder GetSecondLeg(const COrder& row)
{
    COrder leg = row;
    leg.TT = row.TT == Lm_TT::FuturesSpread ? Lm_TT::Futures : Lm_TT::Options;
    leg.ProdID = row.ProdID2;
    leg.ProdName = row.ProdName2;
    leg.ProdID2 = leg.ProdName2 = {};
    leg.BS = row.BS2;
    leg.Vol = 0;
    leg.MatchAvgPrice = row.Position.Price2;
    leg.Position = {.RefPrice = row.Position.RefPrice2};
    return leg;
}
} // namespace

const LmHeld& GetHeld(const COrder& row)
{
    if (IsMargin(row.OT)) return row.Holding.Margin;
    if (IsShort(row.OT)) return row.Holding.Short;
    return row.ETT || IsOddLot(row.TT) ? row.Holding.OddLot : row.Holding.Cash;
}

std::vector<COrder> SplitHolding(const LMP_HOLDING_RECORD& holding, const COrder& blank)
{
    const Lm_TT oddLots = holding.TT == Lm_TT::Regular ? Lm_TT::OddLot : holding.TT;
    const std::tuple<const LmHeld&, Lm_TT, Lm_OT> ways[] = {{holding.Cash, holding.TT, Lm_OT::Cash},
                                                            {holding.OddLot, oddLots, Lm_OT::Cash},
                                                            {holding.Margin, holding.TT, Lm_OT::Margin},
                                                            {holding.Short, holding.TT, Lm_OT::Short}};
    std::vector<COrder> rows;
    for (const auto& [held, type, credit] : ways) {
        if (IsEmpty(held)) continue;
        COrder& row = rows.emplace_back(blank);
        row.ImportStockHoldingRec(holding);
        row.TT = type;
        row.OT = credit;
        row.ETT = type == Lm_TT::Emerging && &held == &holding.OddLot;
        row.BS = IsShort(credit) || held.today < 0 ? Lm_BS::Sell : Lm_BS::Buy;
        row.Vol = std::abs(held.today);
        row.MatchAvgPrice = held.averagePrice;
    }
    return rows;
}

double GetWorth(const LMP_HOLDING_RECORD& holding, double price)
{
    double shares = 0;
    for (const LmHeld* const held : {&holding.Cash, &holding.OddLot, &holding.Margin, &holding.Short})
        shares += std::abs(held->today);
    return shares * price;
}

// What he has sold first is less than nothing. A short sale earns when the price falls.
std::optional<double> GetGain(const LMP_HOLDING_RECORD& holding, double price)
{
    double gain = 0;
    bool holds = false;
    for (const auto& [held, way] :
         {std::pair(&holding.Cash, 1), {&holding.OddLot, 1}, {&holding.Margin, 1}, {&holding.Short, -1}}) {
        if (held->today == 0) continue;
        if (price <= 0 || held->averagePrice <= 0) return std::nullopt;
        gain += way * held->today * (price - held->averagePrice);
        holds = true;
    }
    return holds ? std::optional(gain) : std::nullopt;
}

std::vector<COrder> MergePositions(const std::vector<COrder>& positions)
{
    std::vector<COrder> merged;
    for (const COrder& position : positions) {
        const auto known =
            std::ranges::find_if(merged, [&](const COrder& row) { return IsSamePosition(row, position); });
        if (known == merged.end()) {
            merged.push_back(position);
            continue;
        }
        Join(known->MatchAvgPrice, known->Vol, position.MatchAvgPrice, position.Vol);
        Join(known->Position.Price2, known->Position.Qty2, position.Position.Price2, position.Position.Qty2);
        known->Position.Gain += position.Position.Gain;
        known->Position.Deposit += position.Position.Deposit;
    }
    for (COrder& row : merged)
        if (HasTwoLegs(row.TT)) row.SubOrders = {GetSecondLeg(row)};
    return merged;
}

double GetLastPrice(const COrder& row)
{
    if (row.LivePrice > 0) return row.LivePrice;
    if (!IsOfContracts(row)) return row.Holding.LastPrice;
    return row.Position.CurPrice > 0 ? row.Position.CurPrice : row.Position.RefPrice;
}

double GetCost(const COrder& row) { return row.MatchAvgPrice * row.Vol; }
double GetWorth(const COrder& row) { return GetLastPrice(row) * row.Vol; }

double GetGain(const COrder& row)
{
    if (!IsOfContracts(row)) return (GetWorth(row) - GetCost(row)) * SignOf(row.BS);
    // Until the market has told what a point is worth, and what each leg costs, the server has reckoned it.
    if (CStockMgr2::GetMoneyPerPoint(row.ProdID) == 0) return row.Position.Gain;
    double gain = 0;
    const auto [first, second] = GetContractLegs(row);
    for (const Leg& leg : {first, second}) {
        if (leg.size != 0 && (leg.price <= 0 || leg.average <= 0)) return row.Position.Gain;
        gain += (leg.price - leg.average) * leg.size;
    }
    return gain;
}

bool HasGain(const COrder& row) { return GetLastPrice(row) > 0 && (row.MatchAvgPrice > 0 || row.Position.Gain != 0); }

bool ClosePosition(COrder& order)
{
    if (IsOfContracts(order)) {
        order.BS = GetOpposite(order.BS);
        order.BS1 = GetOpposite(order.BS1);
        order.BS2 = GetOpposite(order.BS2);
        order.Offset = Lm_OFFSET::Close;
    } else {
        order.Vol = std::abs(GetHeld(order).closable);
        order.BS = GetOpposite(order.BS);
    }
    return order.Vol > 0;
}

// What he has ordered against it today, in whatever list, closes that first.
bool CloseTodaysPosition(COrder& order)
{
    const LmHeld& held = GetHeld(order);
    const int opened = order.BS == Lm_BS::Buy ? held.bought - std::max(held.sellOrdered, held.sold)
                                              : held.sold - std::max(held.buyOrdered, held.bought);
    if (!ClosePosition(order)) return false;
    order.Vol = std::min(order.Vol, opened);
    return order.Vol > 0;
}

bool IsWarrant(const CString& symbol)
{
    const CStaticKey key(symbol);
    return CWarrantCalcEngine::IsWarrantSymbol(key.GetSymbolType(), key.GetSubType());
}
