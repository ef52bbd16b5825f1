/*
 * Asks for an account's orders, fills and holdings in three markets, and turns the items of the
 * answers into the program's own records. A Market holds the command of each list and the places
 * of the members in its items, so one reader serves all markets for orders and one for fills,
 * while holdings have a reader for each market. A request takes its command from the Market and
 * carries a Make function. That function finds the Market again by the result's command, reads the
 * items into result.list and lets them go.
 */
#include "LmProxy2/Queries.h"

#include "LmProxy2/ContractTime.h"
#include "LmProxy2/Inside.h"
#include "LmProxy2/border/FuturesRecords.h"

#include <limits>

namespace
{
constexpr int kPatience = 10'000;

// Where an item of the plug-in has what; 0 where it has no such thing.
struct ProductMembers {
    int type, id, side, id2 = 0, side2 = 0, credit = 0, offset = 0, currency = 0, settleCurrency = 0;
    int name = 0, name2 = 0;
};
struct FillMembers {
    ProductMembers product;
    int day, orderNo, oid, omid, volume, price, price2 = 0, fee, tax = 0, time, milliseconds = 0, source;
};
struct OrderMembers {
    ProductMembers product;
    int day, orderNo, oid, priceType, condition = 0, price, ordered, matched, current, average, actions, isPreOrder;
    // The time of the change has no place of its own: ReadOrder takes the member after changeDate.
    // A record without such a pair must leave changeDate at 0.
    int isFinal, state, stateText, code, codeText, source, changeDate = 0, broker = 0, typeText = 0, trigger = 0,
                                                           lastDate = 0;
};

struct Market {
    AccountKind kind;
    // These must differ between the markets, since FindMarket tells them apart by the command
    // alone.
    TSCommandID orders, fills, holdings;
    OrderMembers order;
    FillMembers fill;
    // Its product stays empty, because such a fill takes over the product of its order.
    FillMembers event; // among an order's children
};

// clang-format off
constexpr Market kStocks = [] {
    // Each block opens the member names of one record. The same names come back in the next
    // record, so the scopes must stay apart: an OrderNo from the wrong block would still compile
    // and might read another column.
    Market market{.kind = AccountKind::Securities, .orders = {2, 3}, .fills = {2, 4}, .holdings = {2, 6}};
    {
        using enum COrderRecord::Member;
        market.order = {.product = {.type = TradeType, .id = StockId, .side = Side, .credit = OrderCondition,
                                    .currency = Currency},
                        .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .priceType = PriceType,
                        .condition = Duration, .price = Price, .ordered = Ordered, .matched = Matched,
                        .current = Current, .average = AveragePrice, .actions = Actions, .isPreOrder = OrderKind,
                        .isFinal = IsFinal, .state = State, .stateText = StateText, .code = ResultCode,
                        .codeText = ResultText, .source = Source, .changeDate = UpdateDate, .broker = Broker};
    }
    {
        using enum CMatchRecord::Member;
        market.fill = {.product = {.type = TradeType, .id = StockId, .side = Side, .credit = OrderCondition},
                       .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .omid = MatchId, .volume = Matched,
                       .price = Price, .fee = Fee, .tax = Tax, .time = MatchTime, .milliseconds = MatchMilliseconds,
                       .source = Source};
    }
    {
        using enum CFillRecord::Member;
        market.event = {.product = {},
                        .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .omid = MatchId, .volume = Matched,
                        .price = Price, .fee = Fee, .tax = Tax, .time = MatchTime, .milliseconds = MatchMilliseconds,
                        .source = Source};
    }
    return market;
}();
constexpr Market kFutures = [] {
    // Contracts may have two legs, hence id2 and side2, and price2 for the fills. No places are
    // given for credit or milliseconds.
    Market market{.kind = AccountKind::Futures, .orders = {4, 3}, .fills = {4, 4}, .holdings = {4, 7}};
    {
        using enum DUDFutOrderItem::Member;
        market.order = {.product = {.type = ProductType, .id = ContractId, .side = Side, .id2 = ContractId2,
                                    .side2 = Side2, .offset = Offset, .name = ContractName,
                                    .name2 = ContractName2},
                        .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .priceType = PriceType,
                        .condition = Condition, .price = Price, .ordered = Ordered, .matched = Matched,
                        .current = Current, .average = AveragePrice, .actions = Actions, .isPreOrder = OrderKind,
                        .isFinal = IsFinal, .state = State, .stateText = StateText, .code = ResultCode,
                        .codeText = ResultText, .source = Source, .changeDate = UpdateDate};
    }
    {
        using enum DUDFutMatchItem::Member;
        market.fill = {.product = {.type = ProductType, .id = ContractId, .side = Side, .id2 = ContractId2,
                                   .side2 = Side2, .offset = Offset, .currency = Currency, .name = ContractName,
                                   .name2 = ContractName2},
                       .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .omid = MatchId, .volume = Matched,
                       .price = Price, .price2 = Price2, .fee = Fee, .tax = Tax, .time = MatchTime, .source = Source};
    }
    {
        using enum DUDFutFillItem::Member;
        market.event = {.product = {},
                        .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .omid = MatchId, .volume = Matched,
                        .price = Price, .price2 = Price2, .fee = Fee, .tax = Tax, .time = MatchTime,
                        .source = Source};
    }
    return market;
}();
constexpr Market kHongKong = [] {
    // No places are given for fills among an order's children, nor for a condition, a tax or a
    // second leg; those stay 0.
    Market market{.kind = AccountKind::HongKong, .orders = {5, 24}, .fills = {5, 5}, .holdings = {5, 7}};
    {
        using enum CTSHKOrderItem::Member;
        market.order = {.product = {.type = TradeType, .id = StockId, .side = Side, .currency = Currency,
                                    .settleCurrency = SettleCurrency},
                        .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .priceType = PriceType, .price = Price,
                        .ordered = Ordered, .matched = Matched, .current = Current, .average = AveragePrice,
                        .actions = Actions, .isPreOrder = OrderKind, .isFinal = IsFinal, .state = State,
                        .stateText = StateText, .code = ResultCode, .codeText = ResultText, .source = Source,
                        .typeText = TypeText, .trigger = TriggerPrice, .lastDate = LastDate};
    }
    {
        using enum CTSHKMatchItem::Member;
        market.fill = {.product = {.type = TradeType, .id = StockId, .side = Side, .currency = Currency,
                                   .settleCurrency = SettleCurrency},
                       .day = TradeDate, .orderNo = OrderNo, .oid = OrderId, .omid = MatchId, .volume = Matched,
                       .price = Price, .fee = Fee, .time = MatchTime, .source = Source};
    }
    return market;
}();
// clang-format on
constexpr const Market* kMarkets[] = {&kStocks, &kFutures, &kHongKong};

const Market& GetMarket(AccountKind kind)
{
    const auto found = std::ranges::find(kMarkets, kind, &Market::kind);
    // Any other kind is asked for as stocks.
    return found != std::end(kMarkets) ? **found : kStocks;
}

const Market& FindMarket(const ITSResult& result, TSCommandID Market::*command)
{
    // There must be a match, as the end of the list is dereferenced otherwise. So MakeOrders goes
    // with a command from orders, MakeFills with one from fills and MakeHoldings with one from
    // holdings, as in the requests below.
    return **std::ranges::find_if(kMarkets, [&](const Market* each) { return each->*command == result.command; });
}

// A number that is too large for one does not become another one.
int GetNumber(const CTradeRecord& item, int member) { return ToInt(item.Get(member)); }
double GetReal(const CTradeRecord& item, int member) { return ToDouble(item.Get(member)); }

LmProduct ReadProduct(const CTradeRecord& item, AccountKind market, const ProductMembers& members)
{
    // What the type means depends on the market; for Hong Kong it isn't looked at, and the product
    // is Overseas. Credit and offset are plain casts, so their codes have to be the numbers of
    // Lm_OT and Lm_OFFSET.
    const int type = GetNumber(item, members.type);
    return {.TT = market == AccountKind::Securities ? ReadStockType(type)
                  : market == AccountKind::Futures  ? ReadProductType(type)
                                                    : Lm_TT::Overseas,
            .StockID = ToSymbol(market, item.Get(members.id)),
            .BS = ReadSide(item.Get(members.side)),
            .StockID2 = ToSymbol(market, item.Get(members.id2)),
            .BS2 = ReadSide(item.Get(members.side2)),
            .OT = static_cast<Lm_OT>(GetNumber(item, members.credit)),
            .Offset = static_cast<Lm_OFFSET>(GetNumber(item, members.offset)),
            .Currency = item.Get(members.currency),
            .SettleCurrency = item.Get(members.settleCurrency),
            .Name = item.Get(members.name),
            .Name2 = item.Get(members.name2)};
}

Lm_COND ReadCondition(AccountKind market, int code)
{
    // Stocks have 4 for FOK and 3 for IOC, the others 1 and 2, so a 3 is IOC for a stock but ROD
    // for a contract. A code that isn't known counts as ROD.
    const bool isStock = market == AccountKind::Securities;
    if (code == (isStock ? 4 : 1)) return Lm_COND::FOK;
    return code == (isStock ? 3 : 2) ? Lm_COND::IOC : Lm_COND::ROD;
}

LMP_QUERYMATCH_RECORD ReadFill(const CTradeRecord& item, LmProduct product, const FillMembers& members)
{
    // The product goes in first, since its TT decides below on the amount and on how the time is
    // read.
    LMP_QUERYMATCH_RECORD fill{std::move(product)};
    fill.OrderNo = item.Get(members.orderNo);
    fill.OID = item.Get(members.oid);
    fill.OMID = item.Get(members.omid);
    fill.Vol = GetNumber(item, members.volume);
    fill.Price = GetReal(item, members.price);
    fill.Price2 = GetReal(item, members.price2);
    const bool isContract = GetAccountKind(fill.TT) == AccountKind::Futures;
    // 2000 shares at 50.5 make 101000. For a contract, price times count isn't its amount in
    // money, so the field is left alone.
    if (!isContract) fill.Amount = fill.Price * fill.Vol;
    fill.Fee = GetReal(item, members.fee);
    fill.Tax = GetReal(item, members.tax);
    fill.TDate = CTime::FromDate(GetNumber(item, members.day));
    // The time is cut to its first six digits before it becomes a number: "091530123" gives 91530.
    const int day = GetNumber(item, members.day), time = ToInt(Left(item.Get(members.time), 6));
    fill.Time = isContract ? ReadContractTime(day, time) : ReadMoment(day, time);
    fill.TimeMs = GetNumber(item, members.milliseconds);
    fill.Source = item.Get(members.source);
    return fill;
}

// The server has one leave for both kinds of change.
unsigned ReadActions(const LMP_QUERYORDER_RECORD& order, unsigned mask)
{
    // An order at market or at the fixed price has no price of its own to change. TT and PT must
    // be filled in before this runs, as ReadOrder does.
    const bool mayChange = mask & orderaction::ChangeVolume;
    return mayChange && order.TT != Lm_TT::FixedPrice && !IsAtMarket(order.PT) ? mask | orderaction::ChangePrice : mask;
}

LMP_QUERYORDER_RECORD ReadOrder(const CTradeRecord& item, const Market& market)
{
    const OrderMembers& members = market.order;
    LMP_QUERYORDER_RECORD order{ReadProduct(item, market.kind, members.product)};
    order.OrderNo = item.Get(members.orderNo);
    order.OID = item.Get(members.oid);
    order.PT = static_cast<Lm_PT>(GetNumber(item, members.priceType));
    order.Cond = ReadCondition(market.kind, GetNumber(item, members.condition));
    order.Price = GetReal(item, members.price);
    order.Vol = GetNumber(item, members.ordered);
    order.MatchVol = GetNumber(item, members.matched);
    order.IsFailed = GetNumber(item, members.isFinal) == 1;
    // Of 5 ordered and 2 matched, an order that is over has 3 cancelled. One that isn't has
    // cancelled what current lacks: 5 ordered with a current of 4 give 1. An empty current must
    // not be read as 0, which would show the whole order as cancelled.
    if (order.IsFailed) order.CancelVol = order.Vol - order.MatchVol;
    else if (!item.Get(members.current).empty()) order.CancelVol = order.Vol - GetNumber(item, members.current);
    // Ordered 100 and current 150 give -50 cancelled; the volume becomes 150 and the cancelled
    // count 0.
    if (IsOddLot(order.TT) && order.CancelVol < 0) order.Vol -= std::exchange(order.CancelVol, 0); // it has grown since
    order.AvgPrice = GetReal(item, members.average);
    order.ActionFlag = ReadActions(order, GetNumber(item, members.actions));
    // Needs the three counts in their final form: of 5, with 2 matched and 1 cancelled it still
    // works, with 2 and 3 it doesn't.
    order.IsWorking = order.MatchVol + order.CancelVol < order.Vol;
    order.IsPreOrder = GetNumber(item, members.isPreOrder) == 1;
    order.State = GetNumber(item, members.state);
    order.StateText = item.Get(members.stateText);
    order.Code = item.Get(members.code);
    order.CodeText = item.Get(members.codeText);
    order.Source = item.Get(members.source);
    order.Broker = item.Get(members.broker);
    order.OrdTypeText = item.Get(members.typeText);
    order.TriggerPrice = GetReal(item, members.trigger);
    order.TDate = CTime::FromDate(GetNumber(item, members.day));
    order.LastDate = GetNumber(item, members.lastDate);
    order.Time = ReadMoment(item.GetDate(), item.GetTime());
    order.TimeMs = item.GetMilliseconds();
    order.ChangeTime = order.Time;
    // Where changeDate is 0, the member after it would be number 1, which is no time of a change.
    // An order without a change keeps its own time here.
    if (members.changeDate != 0 && GetNumber(item, members.changeDate) > 0)
        order.ChangeTime = ReadMoment(GetNumber(item, members.changeDate), GetNumber(item, members.changeDate + 1));
    // Children without a volume are not taken as fills. The order is passed where a product is
    // wanted, so just that part of it is copied into the fill.
    for (const auto& event : item.children)
        if (GetNumber(*event, market.event.volume) > 0) order.Fills.push_back(ReadFill(*event, order, market.event));
    return order;
}

// Seven members in a row. The sixth does not know of the orders that are open; what these leave stands apart.
LmHeld ReadHeld(const CTradeRecord& item, int first, int unit, int closableMember, int priceMember)
{
    // Multiplied in 64 bits and then held within the range of int: 3 lots of 1000 are 3000, while
    // 3,000,000 lots would be 3,000,000,000 shares and become 2,147,483,647.
    const auto shares = [&](int member) {
        constexpr std::int64_t kMost = std::numeric_limits<int>::max();
        return static_cast<int>(std::clamp(std::int64_t{GetNumber(item, member)} * unit, -kMost, kMost));
    };
    // The step from first + 4 to first + 6 passes over the sixth member, and closableMember takes
    // its place.
    return {.yesterday = shares(first),
            .buyOrdered = shares(first + 1),
            .bought = shares(first + 2),
            .sellOrdered = shares(first + 3),
            .sold = shares(first + 4),
            .closable = shares(closableMember),
            .today = shares(first + 6),
            .averagePrice = GetReal(item, priceMember)};
}

LMP_HOLDING_RECORD ReadStockHolding(const CTradeRecord& item)
{
    using enum CStockPositionRecord::Member;
    LMP_HOLDING_RECORD holding{
        ReadProduct(item,
                    AccountKind::Securities,
                    {.type = TradeType, .id = StockId, .side = 0, .currency = Currency, .name = StockName})};
    // At least 1, since a lot of 0 would turn each count in lots into nothing.
    holding.LotShares = std::max(GetNumber(item, LotSize), 1);
    holding.Cash = ReadHeld(item, LotsHeld, holding.LotShares, LotsLeft, CashPrice);
    // Odd lots are counted in shares already, hence the unit of 1. They share the price of the
    // cash holding.
    holding.OddLot = ReadHeld(item, OddLotHeld, 1, OddLotLeft, CashPrice);
    if (holding.Cash.today < 0) holding.OddLot.averagePrice = 0; // the price is that of what he has sold first
    holding.Margin = ReadHeld(item, MarginHeld, holding.LotShares, MarginLeft, MarginPrice);
    holding.Short = ReadHeld(item, ShortHeld, holding.LotShares, ShortLeft, ShortPrice);
    holding.LastPrice = GetReal(item, LastPrice);
    holding.Value = GetReal(item, Value);
    holding.Gain = GetReal(item, Gain);
    holding.CanSellToday = item.Get(CanSellToday) == "Y";
    return holding;
}

LMP_HOLDING_RECORD ReadHongKongHolding(const CTradeRecord& item)
{
    using enum CPositionRecord::Member;
    LMP_HOLDING_RECORD holding{ReadProduct(item,
                                           AccountKind::HongKong,
                                           {.type = TradeType,
                                            .id = StockId,
                                            .side = 0,
                                            .currency = Currency,
                                            .settleCurrency = SettleCurrency,
                                            .name = StockName})};
    LmHeld& held = holding.Cash;
    held = {.yesterday = GetNumber(item, Held),
            .buyOrdered = GetNumber(item, BuyOrdered),
            .bought = GetNumber(item, Bought),
            .sellOrdered = GetNumber(item, SellOrdered),
            .sold = GetNumber(item, Sold),
            .today = GetNumber(item, HeldNow)};
    // With 1000 from yesterday, 500 bought, 300 ordered to sell, 200 of these sold, and 100
    // blocked, 1500 - 300 - 100 leaves 1100. Taking the larger of ordered and sold counts those
    // 200 once. The result never falls below 0.
    held.closable =
        std::max(held.yesterday + held.bought - std::max(held.sellOrdered, held.sold) - GetNumber(item, Blocked), 0);
    holding.Value = GetReal(item, Value);
    holding.Gain = GetReal(item, Gain);
    holding.CanSellToday = true;
    // Both prices are derived from totals: a cost of 30000 for 1500 shares is 20 each. With
    // nothing held there is nothing to divide by, and the prices are left as they are.
    if (held.today != 0) {
        held.averagePrice = GetReal(item, Cost) / held.today;
        holding.LastPrice = holding.Value / held.today;
    }
    return holding;
}

LMP_TFX_QUERYOI_REC ReadOpenInterest(const CTradeRecord& item)
{
    using enum DUDFutPositionItem::Member;
    constexpr int kFirstThatNeverMerges = 4;
    LMP_TFX_QUERYOI_REC position{ReadProduct(item,
                                             AccountKind::Futures,
                                             {.type = ProductType,
                                              .id = ContractId,
                                              .side = Side,
                                              .id2 = ContractId2,
                                              .side2 = Side2,
                                              .currency = Currency,
                                              .name = ContractName,
                                              .name2 = ContractName2})};
    position.Qty = GetNumber(item, Held);
    position.Qty2 = GetNumber(item, Held2);
    position.Price = GetReal(item, AveragePrice);
    position.Price2 = GetReal(item, AveragePrice2);
    position.RefPrice = GetReal(item, ReferencePrice);
    position.RefPrice2 = GetReal(item, ReferencePrice2);
    position.CurPrice = GetReal(item, LastPrice);
    // Both legs count: a gain of 1200 and a loss of 500 make 700. Their prices and quantities stay
    // separate.
    position.Gain = GetReal(item, Gain) + GetReal(item, Gain2);
    position.Deposit = GetReal(item, Deposit) + GetReal(item, Deposit2);
    // Compares the raw code of the item, not the TT that ReadProduct has made of it.
    position.NeverMerges = GetNumber(item, ProductType) >= kFirstThatNeverMerges;
    return position;
}

// What it is made of goes, on this thread.
template <class Read>
auto ReadAll(ITSResult& result, Read read)
{
    std::deque<std::invoke_result_t<Read, const CTradeRecord&>> records;
    // The exchange leaves the result without records, and the old ones live until the loop ends. A
    // second call on the same result would therefore give an empty list.
    for (const auto& item : std::exchange(result.items.records, {}))
        records.push_back(read(*item));
    return records;
}

void MakeOrders(ITSResult& result)
{
    const Market& market = FindMarket(result, &Market::orders);
    result.list = ReadAll(result, [&](const CTradeRecord& item) {
        LMP_QUERYORDER_RECORD order = ReadOrder(item, market);
        order.AskedAt = result.askedAt;
        return order;
    });
}

void MakeFills(ITSResult& result)
{
    const Market& market = FindMarket(result, &Market::fills);
    ITSResultQueryMatch fills = ReadAll(result, [&market](const CTradeRecord& item) {
        return ReadFill(item, ReadProduct(item, market.kind, market.fill.product), market.fill);
    });
    // Contracts are put newest first, and those of one moment keep the sequence in which they
    // came, because the sort is stable. The other markets aren't sorted here.
    if (market.kind == AccountKind::Futures)
        std::ranges::stable_sort(fills, std::greater(), &LMP_QUERYMATCH_RECORD::Time);
    result.list = std::move(fills);
}

void MakeHoldings(ITSResult& result)
{
    // The list for futures has another record type than that of the other two, so whoever reads it
    // must know which market was asked for.
    switch (FindMarket(result, &Market::holdings).kind) {
    case AccountKind::Futures: result.list = ReadAll(result, ReadOpenInterest); return;
    case AccountKind::HongKong: result.list = ReadAll(result, ReadHongKongHolding); return;
    default: result.list = ReadAll(result, ReadStockHolding);
    }
}

CString WriteDate(int date) { return date > 0 ? std::to_string(date) : CString(); }
} // namespace

// The lists of Taiwan have their kind before the date.
RequestPtr LmpRequest_QueryAll(ITSObject& object, AccountKind market, int date)
{
    // The kind is left empty for both. For futures orders the date isn't passed on, whatever the
    // caller gives.
    const DUDParamRow row = market == AccountKind::HongKong  ? DUDParamRow{WriteDate(date)}
                            : market == AccountKind::Futures ? DUDParamRow{"", ""}
                                                             : DUDParamRow{"", WriteDate(date)};
    return LmpRequest(object, {.id = GetMarket(market).orders, .rows = {row}, .makeList = MakeOrders});
}

RequestPtr LmpRequest_QueryMatch(ITSObject& object, AccountKind market, int date)
{
    // Here the date is the one column for each market, unlike in LmpRequest_QueryAll.
    return LmpRequest(object, {.id = GetMarket(market).fills, .rows = {{WriteDate(date)}}, .makeList = MakeFills});
}

RequestPtr LmpRequest_QueryHolding(ITSObject& object, AccountKind market, int date)
{
    return LmpRequest(object,
                      {.id = GetMarket(market).holdings, .rows = {{WriteDate(date)}}, .makeList = MakeHoldings});
}

RequestPtr LmpRequest_TFXQueryOI(ITSObject& object, int date)
{
    // The list holds LMP_TFX_QUERYOI_REC, as MakeHoldings chooses its reader by the command.
    return LmpRequest_QueryHolding(object, AccountKind::Futures, date);
}

RequestPtr LmpRequest_TFXQueryPrivilege(ITSObject& object, int date, const CString& product)
{
    return LmpRequest_MIXQueryData(object, "efQueryPrivilege", {WriteDate(date), product});
}

std::optional<CString> LmpResult_TFXQueryPrivilege(const ResultPtr& result)
{
    // No result, a failed one and one without data give nullopt. Data with an empty text gives an
    // empty string, which is an answer, so callers must tell the two apart.
    const CXmlNode data = result && result->IsGood() ? result->GetData() : CXmlNode();
    return data ? std::optional(data.GetText()) : std::nullopt;
}
