// The kinds of holdings of stocks. A click on a number is the order that closes so much of it.
#include "LmProxy2/Queries.h"
#include "kyTrade/DealMgr.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/TradeReports.h"
#include "trade/accounts/AccountQueryView.h"
#include "trade/accounts/Position.h"
#include "trade/reports/QuickQueries.h"
#include "trade/views/QueryColumns.h"

namespace
{
using Row = const COrder&;
using enum QueryColumn::Price;

// --- Cells. Nothing is a blank.

QueryCell Number(double number) { return {number != 0 ? COrderUtil::ConvertNumber(number) : CString(), number}; }
// Whole lots, by integer division: 2,500 shares in lots of 1,000 show 2.
QueryCell Lots(Row row, int shares) { return Number(shares / row.Holding.LotShares); }
// A missing price leaves the text blank, but the cell still carries its number.
QueryCell Price(double price) { return {price > 0 ? CTradeFormatUtil::FormatPrice(price) : CString(), price}; }
QueryCell Average(double price) { return {price > 0 ? CTradeFormatUtil::FormatAverage(price) : CString(), price}; }

// The two member pointers pick the kind of holding and the count in it. As template arguments they
// make a plain function of each pair, which a column can store as a pointer.
template <LmHeld LMP_HOLDING_RECORD::*way, int LmHeld::*what>
QueryCell ReadLots(Row row)
{
    return Lots(row, row.Holding.*way.*what);
}

// Cash and odd lots together, in shares; margin and short holdings are not in it.
template <int LmHeld::*what>
QueryCell ReadShares(Row row)
{
    return Number(row.Holding.Cash.*what + row.Holding.OddLot.*what);
}

int CountShares(Row row) { return row.Holding.Cash.today + row.Holding.OddLot.today; }

QueryCell ReadGain(Row row)
{
    // A gain that cannot be worked out gives an empty cell, without the number that a gain of 0
    // would have.
    const std::optional<double> gain = GetGain(row.Holding, GetLastPrice(row));
    return gain ? Number(*gain) : QueryCell();
}

// --- Orders

bool Make(COrder& order, Lm_BS side, Lm_OT credit, int shares)
{
    order.BS = side;
    order.OT = credit;
    order.ETT = false; // whole lots
    // Rounds down to what can be ordered: of 2,500 shares with a unit of 1,000 it takes 2,000, and
    // of 700 none. Zero and negative counts end as false, which the callers rely on, but the
    // order's other fields have been changed by then.
    order.Vol = shares - shares % order.GetVolUnit();
    return order.Vol > 0;
}

// What has been sold today is not his any more.
bool SellYesterdays(COrder& order)
{
    const LmHeld& held = order.Holding.Cash;
    // The smaller of both: with 5,000 from yesterday and 3,000 left today 3,000 are sold, and with
    // 6,000 today, some of them new, still 5,000.
    return Make(order, Lm_BS::Sell, Lm_OT::Cash, std::min(held.yesterday, held.today));
}
bool SellYesterdaysMargin(COrder& order)
{
    // Takes off what has been sold today: of 5,000 from yesterday with 2,000 sold, 3,000 remain to
    // sell.
    return Make(order, Lm_BS::Sell, Lm_OT::Margin, order.Holding.Margin.yesterday - order.Holding.Margin.sold);
}
bool BuyYesterdaysShort(COrder& order)
{
    // The mirror of margin: a short position is closed by buying, so what was bought today is
    // taken off.
    return Make(order, Lm_BS::Buy, Lm_OT::Short, order.Holding.Short.yesterday - order.Holding.Short.bought);
}

// What was sold first is bought.
bool CloseCash(COrder& order)
{
    // The sign tells the direction: 2,000 is sold, and -2,000, sold before it was bought, is
    // bought back as 2,000.
    const int closable = order.Holding.Cash.closable;
    return Make(order, closable < 0 ? Lm_BS::Buy : Lm_BS::Sell, Lm_OT::Cash, std::abs(closable));
}
// Unlike cash, margin and short have one closing side each, so a closable count below 0 gives no
// order here.
bool CloseMargin(COrder& order) { return Make(order, Lm_BS::Sell, Lm_OT::Margin, order.Holding.Margin.closable); }
bool CloseShort(COrder& order) { return Make(order, Lm_BS::Buy, Lm_OT::Short, order.Holding.Short.closable); }

// What was bought today too, while the product can be traded.
bool SellTodays(COrder& order)
{
    constexpr const char* kNotTradable = "2";
    // The order matters: Make fills in side, credit and volume before the deal manager is asked
    // about this order. A holding that may not be sold today, or has no whole lot, ends before
    // that question.
    return order.Holding.CanSellToday && Make(order, Lm_BS::Sell, Lm_OT::Cash, order.Holding.Cash.today) &&
           DealMgr()->IsNowTrade(order) != kNotTradable;
}

// Of what was bought on margin and sold short on one day, the rest that does not cover itself.
int GetUncovered(Row row) { return row.Holding.Margin.bought - row.Holding.Short.sold; }
// With 5,000 bought on margin and 3,000 sold short, 2,000 are uncovered, and selling 2,000 short
// evens them out. If more was sold than bought the count is negative and Make returns false.
bool CoverMargin(COrder& order)
{
    return order.DealType == Lm_DEAL::Stock && Make(order, Lm_BS::Sell, Lm_OT::Short, GetUncovered(order));
}
// The other direction: 3,000 bought and 5,000 sold leave -2,000, so 2,000 are bought on margin. As
// the sign is turned, at most one of both covers gives an order for a row.
bool CoverShort(COrder& order)
{
    return order.DealType == Lm_DEAL::Stock && Make(order, Lm_BS::Buy, Lm_OT::Margin, -GetUncovered(order));
}

// As odd lots, which stay below a lot. Of an emerging stock whole lots go first, as its rest is an order of its own.
bool SellShares(COrder& order, int shares)
{
    // Decides the rest of the function: an emerging stock keeps its type and is flagged, any other
    // becomes an odd lot order.
    order.ETT = order.TT == Lm_TT::Emerging;
    if (!order.ETT) order.TT = Lm_TT::OddLot;
    order.BS = Lm_BS::Sell;
    order.OT = Lm_OT::Cash;
    // At least 1, since the remainder below is taken by it.
    const int lot = std::max(order.Holding.LotShares, 1);
    // One order takes at most a share less than a lot: of 2,300 with lots of 1,000 it sells 999,
    // of 300 all 300. An emerging stock sells 2,000 of 2,300 first, and then the 300. Where a lot
    // is a single share the limit is 1.
    if (!order.ETT) order.Vol = std::min(shares, std::max(lot - 1, 1));
    else order.Vol = shares < lot ? shares : shares - shares % lot;
    return order.Vol > 0;
}
bool SellYesterdaysShares(COrder& order)
{
    // Limited by what is there today, as in SellYesterdays, but with cash and odd lots counted
    // together on both sides.
    return SellShares(order,
                      std::min(order.Holding.Cash.yesterday + order.Holding.OddLot.yesterday, CountShares(order)));
}
bool SellClosableShares(COrder& order)
{
    // A sum of 0 or less passes through as it is and gives no order.
    return SellShares(order, order.Holding.Cash.closable + order.Holding.OddLot.closable);
}

// The count to sell is a template argument, because one list sells what is held today and the
// other what is still closable.
template <int LmHeld::*what>
bool SellOverseas(COrder& order)
{
    return Make(order, Lm_BS::Sell, Lm_OT::Cash, order.Holding.Cash.*what);
}

// --- Columns

constexpr bool kMinor = true, kLeavesPrice = true;

// A column of lots under its group's title. Without a close function a click on it makes no order,
// which suits counts of orders and of trades already done.
template <LmHeld LMP_HOLDING_RECORD::*way, int LmHeld::*what>
constexpr QueryColumn Held(TextId title, TextId group, bool isMinor, bool (*close)(COrder&) = nullptr,
                           bool leavesPrice = false)
{
    return {.title = title,
            .read = ReadLots<way, what>,
            .isNumber = true,
            .close = close,
            .leavesPrice = leavesPrice,
            .group = group,
            .isMinor = isMinor};
}

// Short names for the template arguments of Held, so that the table below stays readable.
constexpr auto kCash = &LMP_HOLDING_RECORD::Cash, kMargin = &LMP_HOLDING_RECORD::Margin,
               kShort = &LMP_HOLDING_RECORD::Short;
// Reads the product like the shared column but has a title of its own.
constexpr QueryColumn kProduct{.title = text::PositionProduct, .read = querycolumn::kProduct.read};

// For values that hang on a price. By default they follow it; the average is marked Still, as it
// does not move with the market, and the gain has a mark of its own.
constexpr QueryColumn Worth(TextId title, QueryCell (*read)(Row), QueryColumn::Price price = Follows)
{
    return {.title = title, .read = read, .isNumber = true, .price = price, .hidesEmpty = true};
}

// clang-format off
constexpr QueryColumn kLots[] = {
    kProduct,
    Held<kCash, &LmHeld::yesterday>(text::HoldingYesterday, text::HoldingDeposit, !kMinor, SellYesterdays),
    Held<kCash, &LmHeld::closable>(text::HoldingClosable, text::HoldingDeposit, !kMinor, CloseCash),
    Held<kCash, &LmHeld::buyOrdered>(text::HoldingBuyOrdered, text::HoldingDeposit, kMinor),
    Held<kCash, &LmHeld::bought>(text::HoldingBought, text::HoldingDeposit, kMinor),
    Held<kCash, &LmHeld::sellOrdered>(text::HoldingSellOrdered, text::HoldingDeposit, kMinor),
    Held<kCash, &LmHeld::sold>(text::HoldingSold, text::HoldingDeposit, kMinor),
    Held<kCash, &LmHeld::today>(text::HoldingToday, text::HoldingDeposit, !kMinor, SellTodays),
    Worth(text::PositionAverage, [](Row row) { return Average(row.Holding.Cash.averagePrice); }, Still),
    Worth(text::PositionPrice, [](Row row) { return Price(GetLastPrice(row)); }),
    Worth(text::AccountWorth, [](Row row) { return Number(GetWorth(row.Holding, GetLastPrice(row))); }),
    Worth(text::PositionGain, ReadGain, Gain),
    Held<kMargin, &LmHeld::yesterday>(text::HoldingYesterday, text::MarginOrder, !kMinor, SellYesterdaysMargin),
    Held<kMargin, &LmHeld::closable>(text::HoldingClosable, text::MarginOrder, !kMinor, CloseMargin),
    Held<kMargin, &LmHeld::buyOrdered>(text::HoldingBuyOrdered, text::MarginOrder, kMinor),
    Held<kMargin, &LmHeld::bought>(text::HoldingBought, text::MarginOrder, kMinor, CoverMargin, kLeavesPrice),
    Held<kMargin, &LmHeld::sellOrdered>(text::HoldingSellOrdered, text::MarginOrder, kMinor),
    Held<kMargin, &LmHeld::sold>(text::HoldingSold, text::MarginOrder, kMinor),
    Held<kMargin, &LmHeld::today>(text::HoldingToday, text::MarginOrder, !kMinor),
    Held<kShort, &LmHeld::yesterday>(text::HoldingYesterday, text::ShortOrder, !kMinor, BuyYesterdaysShort),
    Held<kShort, &LmHeld::closable>(text::HoldingClosable, text::ShortOrder, !kMinor, CloseShort),
    Held<kShort, &LmHeld::buyOrdered>(text::HoldingBuyOrdered, text::ShortOrder, kMinor),
    Held<kShort, &LmHeld::bought>(text::HoldingBought, text::ShortOrder, kMinor),
    Held<kShort, &LmHeld::sellOrdered>(text::HoldingSellOrdered, text::ShortOrder, kMinor),
    Held<kShort, &LmHeld::sold>(text::HoldingSold, text::ShortOrder, kMinor, CoverShort, kLeavesPrice),
    Held<kShort, &LmHeld::today>(text::HoldingToday, text::ShortOrder, !kMinor),
    {.title = text::HoldingOddLot, .read = [](Row row) { return Number(row.Holding.OddLot.today); }, .isNumber = true},
};

// Yesterday's and closable shares can be sold by a click; today's are shown without an order.
constexpr QueryColumn kShares[] = {
    kProduct,
    {.title = text::HoldingYesterday, .read = ReadShares<&LmHeld::yesterday>, .isNumber = true, .close = SellYesterdaysShares},
    {.title = text::HoldingClosable, .read = ReadShares<&LmHeld::closable>, .isNumber = true, .close = SellClosableShares},
    {.title = text::HoldingToday, .read = ReadShares<&LmHeld::today>, .isNumber = true},
};

// In shares. One of both lists of Hong Kong has no short style, shows what may still be sold in place of the orders to
// buy, and sells that.
template <int LmHeld::*buys, int LmHeld::*sells, bool isMinor>
constexpr std::array<QueryColumn, 10> MakeOverseas()
{
    // Saves repeating the fields that the number columns share. Its last argument tells whether
    // the column is a minor one.
    const auto number = [](TextId title, QueryCell (*read)(Row), bool leavesOut) { return QueryColumn{.title = title, .read = read, .isNumber = true, .isMinor = leavesOut}; };
    // The order is that on the screen, and the count has to agree with the array's size of ten.
    // The title of the fourth column is chosen by comparing the member pointer, so title and
    // number cannot drift apart. Just the column of today's shares takes an order, for the count
    // that sells names.
    return {{
        {.title = text::HoldingMarket, .read = [](Row row) { return QueryCell{row.MarketName}; }, .isMinor = isMinor},
        kProduct,
        number(text::HoldingYesterday, ReadShares<&LmHeld::yesterday>, !kMinor),
        number(buys == &LmHeld::closable ? text::HoldingClosable : text::HoldingBuyOrdered, ReadShares<buys>, isMinor),
        number(text::HoldingBought, ReadShares<&LmHeld::bought>, isMinor),
        number(text::HoldingSellOrdered, ReadShares<&LmHeld::sellOrdered>, isMinor),
        number(text::HoldingSold, ReadShares<&LmHeld::sold>, isMinor),
        {.title = text::HoldingToday, .read = ReadShares<&LmHeld::today>, .isNumber = true, .close = SellOverseas<sells>},
        {.title = text::HoldingCurrency, .read = [](Row row) { return QueryCell{row.CurrencyName}; }},
        {.title = text::ReportSettlement, .read = [](Row row) { return QueryCell{CTradeFormatUtil::GetCurrencyString(row.SettleCurrency)}; }},
    }};
}
// clang-format on

constexpr auto kOverseas = MakeOverseas<&LmHeld::buyOrdered, &LmHeld::today, kMinor>();
// The list without a short style: closable shares are shown and sold, and as no column is minor,
// none is left out.
constexpr auto kOverseasBalance = MakeOverseas<&LmHeld::closable, &LmHeld::closable, !kMinor>();

// --- Rows

RequestPtr Ask(ITSObject& object, AccountKind market, int, int) { return LmpRequest_QueryHolding(object, market); }

bool HasLots(Row row)
{
    const LMP_HOLDING_RECORD& all = row.Holding;
    // Closable is compared with 0 and not tested for more, as it is negative for cash that was
    // sold first; such a row must stay in view to be bought back.
    return std::ranges::any_of(std::array{all.Cash, all.Margin, all.Short}, [](const LmHeld& held) {
        return held.yesterday > 0 || held.today > 0 || held.closable != 0;
    });
}
// Odd lots count here, so a holding of 300 shares, which HasLots may leave out, appears in this
// list.
bool HasAnyShares(Row row)
{
    return row.Holding.Cash.yesterday + row.Holding.OddLot.yesterday > 0 || CountShares(row) > 0;
}
// A stock bought today stays in the list even when nothing is left of it, so that the day's trades
// can still be seen.
bool HasAny(Row row) { return row.Holding.Cash.yesterday > 0 || row.Holding.Cash.bought > 0 || CountShares(row) > 0; }

// The filter is a template argument, so each list gets a plain function that fits the read pointer
// of QueryViewInfo.
template <bool isShown(Row)>
std::vector<COrder> Read(const ResultPtr& result, Row blank)
{
    std::vector<COrder> rows;
    for (const LMP_HOLDING_RECORD& holding : LmpResult_QueryHolding(result)) {
        // Starts from a fresh copy of the blank order for each holding, so nothing of one row is
        // carried into the next.
        COrder row = blank;
        row.ImportStockHoldingRec(holding);
        // The row is completed before the filter looks at it, and rows that are not shown are
        // dropped here.
        CompleteOrder(row);
        if (isShown(row)) rows.push_back(std::move(row));
    }
    return rows;
}

using enum AccountKind;

// The same request serves each kind; the market, the filter and the columns make the difference.
constexpr QueryViewInfo MakeInfo(AccountKind market, std::vector<COrder> (*read)(const ResultPtr&, Row),
                                 std::span<const QueryColumn> columns)
{
    return {.className = "", .market = market, .ask = Ask, .read = read, .columns = columns};
}

constexpr AccountQueryKind kByLots{text::BoardLotOrder, MakeInfo(Securities, Read<HasLots>, kLots)};
// Asks for the same securities as kByLots, but filters and shows them in shares.
constexpr AccountQueryKind kByShares{text::HoldingsInShares, MakeInfo(Securities, Read<HasAnyShares>, kShares)};
constexpr AccountQueryKind kOfHongKong{text::OverseasOrder, MakeInfo(HongKong, Read<HasAny>, kOverseas)};

// The first is the one to begin with.
constexpr AccountQueryKind kLotsFirst[] = {kByLots, kByShares, kOfHongKong};
// The same three kinds in another order, since the place in the list decides which is shown first.
constexpr AccountQueryKind kSharesFirst[] = {kByShares, kByLots, kOfHongKong};
constexpr AccountQueryKind kHongKongFirst[] = {kOfHongKong, kByLots, kByShares};
// A single kind, with the columns of the balance list in place of those in kOfHongKong.
constexpr AccountQueryKind kOnlyHongKong[] = {
    {text::OverseasOrder, MakeInfo(HongKong, Read<HasAny>, kOverseasBalance)}};

// The spans point to arrays that last as long as the program, so a view may keep them. A kind that
// is neither Hong Kong nor shares begins with lots.
std::span<const AccountQueryKind> GetKinds(CStockHoldingQueryView::Kind first)
{
    using Kind = CStockHoldingQueryView::Kind;
    if (first == Kind::HongKong) return kHongKongFirst;
    return first == Kind::Shares ? kSharesFirst : kLotsFirst;
}
} // namespace

// The kind decides just where the view begins; the three lists stay within reach.
CStockHoldingQueryView::CStockHoldingQueryView(Kind kind) : CAccountQueryView(GetKinds(kind)) {}
// Has no choice of lists, as it is given one kind.
CHKHoldingQueryView::CHKHoldingQueryView() : CAccountQueryView(kOnlyHongKong) {}
