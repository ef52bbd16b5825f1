/*
 * Defines the query views as data. Small functions turn an order into a cell, arrays of columns
 * put these together, and further functions ask the server and turn its answer into rows. kViews
 * joins the parts under class names, and MakeQueryView looks a name up there and among the views
 * of its neighbours. Orders and fills share the type COrder, and IsFill decides which of its
 * fields a cell shows, so one column can serve both kinds of list.
 */
#include "trade/views/QueryViews.h"

#include "LmProxy2/History.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/TradeCenter.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/Reports.h"
#include "trade/accounts/AccountViews.h"
#include "trade/accounts/AuthReportView.h"
#include "trade/accounts/PositionViews.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/views/QueryColumns.h"

#include <ranges>

namespace
{
using Words = CTradeFormatUtil;
using Row = const COrder&;

// --- Cells

bool IsFill(Row row) { return row.FillVol > 0; }

// A volume of 0 leaves the cell empty but keeps its number, so the row still sorts as 0.
QueryCell Volume(Row row, int volume) { return {volume > 0 ? Words::FormatVolString(row, volume) : CString(), volume}; }

QueryCell Money(Row row, double amount) { return {Words::FormatMoney(row, amount), amount}; }

QueryCell Moment(CTime time, const char* pattern, int milliseconds = 0)
{
    // The milliseconds count only for sorting: second 100 with 250 ms becomes 100.25. Two fills
    // within one second thus keep their order although their texts are the same. An unset time has
    // an empty text.
    const double order = static_cast<double>(time.GetTime()) + milliseconds / 1e3;
    return {time == CTime() ? CString() : time.Format(pattern), order};
}

QueryCell ReadFillPrice(Row row)
{
    // An order without any fill shows nothing and sorts as 0.
    if (!IsFill(row) && row.MatchVol == 0) return {{}, 0};
    // Only a single fill with two legs shows the price of the second one after a slash; an order
    // shows its average alone.
    const CString second = IsFill(row) && HasTwoLegs(row.TT) ? "/" + Words::FormatPrice(row.MatchPrice2) : "";
    return {Words::FormatAverage(row.MatchAvgPrice) + second, row.MatchAvgPrice};
}

// An order may have come on an earlier day than the one for which it is listed.
QueryCell ReadTime(Row row, int day)
{
    const CTime time = IsFill(row) ? row.MatchTime : row.DealTime;
    return Moment(time, GetMomentPattern(time, day), IsFill(row) ? row.MatchTimeMs : row.DealTimeMs);
}

constexpr unsigned kStocks = support::Securities | support::Overseas;
using namespace querycolumn;

// clang-format off
constexpr QueryColumn kDay{text::QueryDay, [](Row row) { return Moment(row.TDate, "%Y/%m/%d"); }};
constexpr QueryColumn kState{text::DetailState, [](Row row) { return QueryCell{DescribeState(row)}; }};
constexpr QueryColumn kNumber{text::ConfirmOrderNo, [](Row row) { return QueryCell{row.OrderNo}; }};
constexpr QueryColumn kCondition{text::ConfirmCondition, [](Row row) { return QueryCell{IsFill(row) ? "" : Words::FormatConditionString(row)}; }};
constexpr QueryColumn kPrice{text::QueryPrice, [](Row row) { return QueryCell{IsFill(row) || LacksPrice(row) ? "" : Words::FormatPriceString(row), row.Price}; }, ~0U, true};
constexpr QueryColumn kOrdered{text::QueryOrdered, [](Row row) { return Volume(row, IsFill(row) ? 0 : row.Vol); }, ~0U, true};
// A fill has its own volume in FillVol, while an order tells in MatchVol how much of it is filled
// so far.
constexpr QueryColumn kFilled{text::QueryFilled, [](Row row) { return Volume(row, IsFill(row) ? row.FillVol : row.MatchVol); }, ~0U, true};
constexpr QueryColumn kCancelled{text::QueryCancelled, [](Row row) { return Volume(row, row.CancelVol); }, ~0U, true};
constexpr QueryColumn kAverage{text::DetailAverage, ReadFillPrice, ~0U, true};
constexpr QueryColumn kFillPrice{text::QueryFillPrice, ReadFillPrice, ~0U, true};
// An amount of 0 gives a cell without text or number, unlike the fee and the tax, which show their
// zero. Lists of futures do not have this column.
constexpr QueryColumn kAmount{text::QueryAmount, [](Row row) { return row.Amount != 0 ? Money(row, row.Amount) : QueryCell(); }, kStocks, true};
constexpr QueryColumn kFee{text::DetailFee, [](Row row) { return Money(row, row.Fee); }, ~0U, true};
// All markets but Overseas, so the lists for HongKong go without it.
constexpr QueryColumn kTax{text::DetailTax, [](Row row) { return Money(row, row.Tax); }, ~support::Overseas, true};
// The day given here decides the pattern: today for the lists of the day, and the row's own TDate
// in kPastTime.
constexpr QueryColumn kTime{text::QueryMoment, [](Row row) { return ReadTime(row, GetWallClock().GetDate()); }};
constexpr QueryColumn kPastTime{text::QueryMoment, [](Row row) { return ReadTime(row, row.TDate.GetDate()); }};

constexpr QueryColumn kOrderColumns[] = {kState, kProduct, kSide, kKind, kPrice, kOrdered, kFilled, kCancelled, kAverage, kCondition, kTime, kNumber, kAccount};
constexpr QueryColumn kFillColumns[] = {kTime, kProduct, kSide, kKind, kFillPrice, kFilled, kAmount, kFee, kTax, kNumber, kAccount};
// A row here may stand for several fills, so it has neither a time nor an order number.
constexpr QueryColumn kSumColumns[] = {kProduct, kSide, kKind, kAverage, kFilled, kAmount, kFee, kTax, kAccount};
constexpr QueryColumn kPastOrderColumns[] = {kDay, kPastTime, kState, kProduct, kSide, kKind, kPrice, kOrdered, kFilled, kCancelled, kAverage, kNumber, kAccount};
constexpr QueryColumn kPastFillColumns[] = {kDay, kPastTime, kProduct, kSide, kKind, kFillPrice, kFilled, kAmount, kNumber, kAccount};
// clang-format on

// --- Requests and rows

RequestPtr AskOrders(ITSObject& object, AccountKind market, int, int) { return LmpRequest_QueryAll(object, market); }
RequestPtr AskFills(ITSObject& object, AccountKind market, int, int) { return LmpRequest_QueryMatch(object, market); }

RequestPtr AskPastOrders(ITSObject& object, AccountKind, int first, int last)
{
    return LmpRequest_QueryHisOrder(object, first, last);
}

RequestPtr AskPastFills(ITSObject& object, AccountKind, int first, int last)
{
    return LmpRequest_QueryHisMatch(object, first, last);
}

std::vector<COrder> ToRows(const ITSResultQueryOrder& orders, Row blank)
{
    std::vector<COrder> rows;
    rows.reserve(orders.size());
    for (const LMP_QUERYORDER_RECORD& order : orders)
        rows.emplace_back(blank).ImportQueryResData(order);
    return rows;
}

// A template, because it takes both a list of records and the values of the map in ReadFillSums;
// it needs their size and a loop over them.
template <class Fills>
std::vector<COrder> ToFillRows(const Fills& fills, Row blank)
{
    std::vector<COrder> rows;
    rows.reserve(fills.size());
    for (const LMP_QUERYMATCH_RECORD& fill : fills)
        rows.emplace_back(blank).ImportMatchResData(fill);
    return rows;
}

bool PickAll(const LMP_QUERYORDER_RECORD&) { return true; }
bool PickLongLasting(const LMP_QUERYORDER_RECORD& order) { return order.PT == Lm_PT::LongLasting; }

std::vector<COrder> ReadFills(const ResultPtr& result, Row blank)
{
    return ToFillRows(*LmpResult_QueryMatch(result), blank);
}

// One row for each product, side and kind.
std::vector<COrder> ReadFillSums(const ResultPtr& result, Row blank)
{
    std::map<std::tuple<CString, Lm_BS, Lm_TT, Lm_OT>, LMP_QUERYMATCH_RECORD> sums;
    for (const LMP_QUERYMATCH_RECORD& fill : LmpResult_QueryMatch(result)) {
        // The first fill of a key creates an empty sum and later ones find it again: three fills,
        // two of them with the same key, give two rows. The map is ordered, so the rows come
        // sorted by StockID first.
        LMP_QUERYMATCH_RECORD& sum = sums[{fill.StockID, fill.BS, fill.TT, fill.OT}];
        // Assigning through the base copies only the LmProduct part. Assigning the whole record
        // would overwrite what has been added up so far.
        static_cast<LmProduct&>(sum) = fill;
        COrderUtil::AddFill(sum, fill);
    }
    return ToFillRows(std::views::values(sums), blank);
}

std::vector<COrder> ReadPastOrders(const ResultPtr& result, Row blank)
{
    // An answer without a list counts as an empty one and gives no rows.
    return ToRows(LmpResult_QueryHisOrder(result).value_or(ITSResultQueryOrder()), blank);
}

std::vector<COrder> ReadPastFills(const ResultPtr& result, Row blank)
{
    return ToFillRows(LmpResult_QueryHisMatch(result).value_or(ITSResultQueryMatch()), blank);
}

// --- The views. Of rows with one name the first that fits counts.

using enum AccountKind;
constexpr int kAny = -1, kOfContracts = 7;
constexpr bool kToday = false, kPast = true;

// The entry with kOfContracts must stand before its namesake with kAny, which would otherwise take
// every viewData. An entry has either a `read` or a `picks` function, and HandleResult goes by
// `picks` where there is one.
constexpr QueryViewInfo kViews[] = {
    {"CViewBruxQueryOrder", kOfContracts, Futures, kToday, AskOrders, nullptr, kOrderColumns, PickAll},
    {"CViewBruxQueryOrder", kAny, Securities, kToday, AskOrders, nullptr, kOrderColumns, PickAll},
    {"CViewBruxHKQueryOrder", kAny, HongKong, kToday, AskOrders, nullptr, kOrderColumns, PickAll},
    {"CViewBruxHKQueryGTD", kAny, HongKong, kToday, AskOrders, nullptr, kOrderColumns, PickLongLasting},
    {"CViewBruxQueryMatch", kAny, Securities, kToday, AskFills, ReadFills, kFillColumns},
    {"CViewBruxTFXMatchOrder", kAny, Futures, kToday, AskFills, ReadFills, kFillColumns},
    {"CViewBruxHKQueryMatch", kAny, HongKong, kToday, AskFills, ReadFills, kFillColumns},
    {"CViewBruxStockMatchSum", kAny, Securities, kToday, AskFills, ReadFillSums, kSumColumns},
    {"CViewBruxStockHisOrder", kAny, Securities, kPast, AskPastOrders, ReadPastOrders, kPastOrderColumns},
    {"CViewBruxStockHisMatch", kAny, Securities, kPast, AskPastFills, ReadPastFills, kPastFillColumns},
    {"CViewStockHisMatch", kAny, Securities, kPast, AskPastFills, ReadPastFills, kPastFillColumns},
};
} // namespace

// How it ended is the server's to say: whether he has cancelled it, its day was over, or it was a settlement.
CString DescribeState(const COrder& row)
{
    if (IsFill(row)) return text::QueryFill;
    if (row.IsFailed) return Trim(CString(text::Failed) + " " + row.ErrMsg);
    // The server's words count only once the order has ended; while it works, the tests below
    // describe it.
    if (!row.IsWorking && !row.StatusDesc.empty()) return row.StatusDesc;
    // A change under way is told before the volumes, so it hides "partly filled" until it is
    // settled.
    if (const CString change = DealMgr()->GetTradeCenter().DescribeChange(row); !change.empty()) return change;
    // Of 10 ordered, 6 filled and 4 cancelled make 6 == 10 - 4, so the rest was cancelled; 10
    // filled and none cancelled is plainly filled. Without the first test an order cancelled whole
    // would pass as well, with 0 == 10 - 10.
    if (row.MatchVol > 0 && row.MatchVol == row.Vol - row.CancelVol)
        return row.CancelVol > 0 ? text::QueryRestCancelled : text::Filled;
    // It has ended without words from the server and without its volume being used up, so it is
    // told as cancelled.
    if (!row.IsWorking) return text::DetailCancelled;
    return row.IsPreOrder ? text::Reserved : row.MatchVol > 0 ? text::PartlyFilled : text::QueryWorking;
}

std::unique_ptr<CViewBase> MakeQueryView(const CString& className, int viewData)
{
    if (std::unique_ptr<CViewBase> view = MakeAuthReportView(className, viewData)) return view;
    // kViews is searched before the position views, so it wins where both have a fitting name. The
    // view keeps the address of the entry that it gets, so these tables must outlive it.
    for (const auto views : {std::span<const QueryViewInfo>(kViews), GetPositionViews()})
        for (const QueryViewInfo& view : views)
            if (view.className == className && (view.viewData == kAny || view.viewData == viewData))
                return std::make_unique<CQueryView>(view);
    // Names that no table knows are left to the account views.
    return MakeAccountView(className);
}
