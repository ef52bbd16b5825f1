/*
 * Defines the kinds of account reports as tables: each column joins a title, a function that adds
 * its cell, and the rule for its colors. The functions come first, then the tables for orders,
 * holdings and loans that use them, and at the end the kinds that give each table its two row
 * grounds. A record calls a column's function when it makes that cell. Cells of order data are
 * fixed from then on, while quote cells keep a function that reads the product's key again
 * whenever the record follows the market.
 */
#include "trade/accounts/records/AuthReportKinds.h"

#include "RvProxy/RvProxy.h"
#include "kyStock/StockKey.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/Reports.h"
#include "trade/accounts/records/ReportValues.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/views/QueryViews.h"

namespace
{
using Words = CTradeFormatUtil;
using Number = CAuthMatchReportRecordItemNumber;
using enum AuthColors::Rule;
using enum AuthLook::Limit;

// --- Cells

void AddText(CXTPReportRecord& record, const CString& text) { record.AddItem<CAuthMatchReportRecordItemText>(text); }

void AddMoment(CXTPReportRecord& record, CTime time, const char* pattern)
{
    // A default CTime stands for no time: the cell says "--" and has no tooltip. Otherwise the
    // tooltip gives the full date and time, however short the pattern is.
    const bool has = time != CTime();
    record.AddItem<CXTPReportRecordItemDateTime>(time.GetTime(), has ? time.Format(pattern) : CString("--")).toolTip =
        has ? time.Format("%Y/%m/%d %H:%M:%S") : CString();
}

void AddProduct(CXTPReportRecord& record, const CAuthDataRow& row, const CStockKey*)
{
    record.AddItem<CAuthMatchReportRecordItemProdID>(row.FormatSymbolString(), row.ProdID);
}

// Told in lots or shares, and sorted by lots.
void AddVolume(CXTPReportRecord& record, const COrder& row, int volume, Number::Zero zero = Number::Zero::Hidden)
{
    const ToldVolume told = Words::TellVol(row, volume);
    // Regular is passed whatever the row says, so that odd lots are measured by the full lot as
    // well. If that is 1000, an order of 500 shares sorts as 0.5, below one of 2000 as 2. The cast
    // to double keeps the fraction.
    const int lot = COrderUtil::GetVolUnit(row.DealType, Lm_TT::Regular, row.ProdID);
    Number& item = record.AddItem<Number>(static_cast<double>(volume) / lot, zero);
    // A hidden zero gets no caption here, since a set caption would show in spite of Zero::Hidden.
    if (volume != 0 || zero == Number::Zero::Shown)
        item.SetCaption((told.isInShares ? "@" : "") + COrderUtil::ConvertNumber(told.count));
}

void AddPrice(CXTPReportRecord& record, double price, const CStockKey* key)
{
    const CString caption = price != 0 ? FormatReportPrice(price, key, "%.2f") : CString();
    // The blank is needed: with an empty caption GetCaption would go on to format the value, and a
    // missing price would read as 0.
    record.AddItem<Number>(price).SetCaption(caption.empty() ? " " : caption);
}

// The reader is a template argument and not a parameter, so that every instance has the plain
// signature that AuthColumn::add asks for.
template <CValueText (*read)(const CStockKey*)>
void AddQuote(CXTPReportRecord& record, const CAuthDataRow&, const CStockKey* key)
{
    // Keeps the key but not the row. An invalid value counts as 0, which the quote cell leaves
    // blank if the text is empty too.
    record.AddItem<CAuthMatchReportRecordItemQuote>([key] {
        const CValueText value = read(key);
        return std::pair(value.IsValid() ? value.value : 0.0, value.text);
    });
}
constexpr auto AddTick = AddQuote<GetTickPriceValue>;

// Turns a field number into a function of the form that AddQuote takes.
template <int field>
CValueText ReadField(const CStockKey* key)
{
    return GetQuoteFieldValue(key, field);
}

// The row stays as long as its record.
void AddRatio(CXTPReportRecord& record, const CAuthDataRow& row, const CStockKey* key)
{
    // Holds a reference to the row, which is sound for the record's own row but not for the
    // temporary made from a fill. A column with this function must therefore not be marked as one
    // of fills.
    record.AddItem<CAuthMatchReportRecordItemQuote>([&row, key] {
        const double ratio = GetMaintenanceRatio(row, key);
        return std::pair(ratio, ratio != 0 ? COrderUtil::ConvertNumber(ratio, 2) + "%" : CString());
    });
}

CString DescribeAction(const COrder& row)
{
    // Any cancelled volume counts as an action. If the order still works, part of it was taken
    // back, as with 3 of 10, and the text is that of a changed quantity; if it no longer works, it
    // reads as deleted.
    if (row.CancelVol == 0) return {};
    return row.IsWorking ? text::ChangeQuantity : text::DeleteOrder;
}

// clang-format off
using Order = const CAuthDataRow&;
using Key = const CStockKey*;
using Record = CXTPReportRecord&;
using Column = AuthColumn;

// None of these lambdas captures anything, which is what lets them convert to the function pointer
// in AuthColumn. A capture would not compile there.
constexpr auto kTime = [](Record record, Order row, Key) { AddMoment(record, row.DealTime, GetMomentPattern(row.DealTime)); };
constexpr auto kFillTime = [](Record record, Order row, Key) { AddMoment(record, row.MatchTime, GetMomentPattern(row.MatchTime)); };
constexpr auto kReference = [](Record record, Order row, Key) { AddText(record, row.OrderNo); };
constexpr auto kKindAndSide = [](Record record, Order row, Key) { AddText(record, Words::GetCreditString(row.OT) + Words::FormatSideString(row)); };
constexpr auto kSide = [](Record record, Order row, Key) { AddText(record, Words::FormatSideString(row)); };
constexpr auto kOffset = [](Record record, Order row, Key) { AddText(record, Words::GetOffserString(row.Offset)); };
constexpr auto kAction = [](Record record, Order row, Key) { AddText(record, DescribeAction(row)); };
constexpr auto kState = [](Record record, Order row, Key) { AddText(record, DescribeState(row)); };
// An order type without a price of its own shows the name of the type and sorts as 0.
constexpr auto kPrice = [](Record record, Order row, Key key) {
    if (HasOwnPrice(row.PT)) AddPrice(record, row.Price, key);
    else record.AddItem<Number>(0).SetCaption(Words::GetPriceTypeString(row.PT));
};
constexpr auto kFillPrice = [](Record record, Order row, Key key) { AddPrice(record, row.MatchAvgPrice, key); };
constexpr auto kOrdered = [](Record record, Order row, Key) { AddVolume(record, row, row.Vol); };
constexpr auto kFilled = [](Record record, Order row, Key) { AddVolume(record, row, row.MatchVol); };
// Unlike the other volumes this one shows its zero, so an order with nothing left open reads 0 and
// not blank.
constexpr auto kLeft = [](Record record, Order row, Key) { AddVolume(record, row, row.GetOpenVol(), Number::Zero::Shown); };
constexpr auto kCancelled = [](Record record, Order row, Key) { AddVolume(record, row, row.CancelVol); };
constexpr auto kCount = [](Record record, Order row, Key) { record.AddItem<Number>(static_cast<double>(row.SubOrders.size()), Number::Zero::Hidden); };
constexpr auto kAmount = [](Record record, Order row, Key) { record.AddItem<Number>(row.Amount, Number::Zero::Hidden); };
constexpr auto kSource = [](Record record, Order row, Key) { AddText(record, row.SourceText.empty() ? "--" : row.SourceText); };

// The inner braces hold the color rule with its numbers and then the limit; the flags after them
// are isNumber and isOfFills. With Filled, 29, 30, 31, 32 a buy without fills takes 29 and a sell
// 30, and once something is filled they take 31 and 32. The numbers must exist in kColors, or the
// text turns plain.
constexpr Column kByTime[] = {
    {text::QueryMoment, kTime, {{Always, 21}}},
    {text::ConfirmOrderNo, kReference, {{Always, 22}}},
    {text::ConfirmProduct, AddProduct, {{Always, 23}}},
    {text::ConfirmSide, kKindAndSide, {{Filled, 29, 30, 31, 32}}},
    {text::QueryActions, kAction, {{Always, 28}}},
    {text::QueryPrice, kPrice, {{Filled, 29, 30, 31, 32}, Value}, true},
    {text::QueryOrdered, kOrdered, {{Always, 33}}, true},
    {text::DetailState, kState, {{Status, 34, 35}}},
    {text::QueryFillPrice, kFillPrice, {{Side, 36, 37}, Value}, true, true},
    {text::QueryFilled, kFilled, {{Always, 38}}, true, true},
    {text::AccountOpenVolume, kLeft, {{Always, 33}}, true},
    {text::PositionPrice, AddTick, {{Change, 39, 40, 41}, Tick}, true},
    {text::AccountSource, kSource, {{Always, 1}}}};
// Gives the time of the fill, not of the order, and colors its own data by side alone. No column
// is marked for fills, as this kind doesn't list them.
constexpr Column kWithQuotes[] = {
    {text::ConfirmOrderNo, kReference, {{Side, 58, 59}}},
    {text::ConfirmProduct, AddProduct, {{Side, 58, 59}}},
    {text::ConfirmSide, kKindAndSide, {{Side, 58, 59}}},
    {text::QueryFilled, kFilled, {{Side, 58, 59}}, true},
    {text::QueryFillPrice, kFillPrice, {{Side, 58, 59}, Value}, true},
    {text::QueryAmount, kAmount, {{Side, 58, 59}}, true},
    {text::QueryMoment, kFillTime, {{Side, 58, 59}}},
    {text::PositionPrice, AddTick, {{Change, 60, 61, 62}, Tick}, true},
    {text::AccountChange, AddQuote<ReadField<field::Change>>, {{Change, 60, 61, 62}}, true},
    {text::AccountDayVolume, AddQuote<GetVolumeValue>, {{Change, 60, 61, 62}}, true},
    {text::AccountSource, kSource, {{Always, 1}}}};
// Has no quote column, and CMatchTradeMergerRec says so with followsMarket = false. Whoever adds a
// quote here must change that too.
constexpr Column kWithFills[] = {
    {text::ConfirmOrderNo, kReference, {{Always, 79}}},
    {text::ConfirmProduct, AddProduct, {{Always, 80}}},
    {text::ConfirmSide, kKindAndSide, {{Filled, 86, 87, 88, 89}}},
    {text::QueryOrdered, kOrdered, {{Always, 85}}, true},
    {text::QueryPrice, kPrice, {{Filled, 86, 87, 88, 89}, Value}, true},
    {text::QueryMoment, kTime, {{Always, 90}}},
    {text::QueryFilled, kFilled, {{Always, 91}}, true, true},
    {text::AccountOpenVolume, kLeft, {{Always, 85}}, true},
    {text::QueryCancelled, kCancelled, {{Side, 94, 95}}, true},
    {text::QueryFillPrice, kFillPrice, {{Side, 94, 95}, Value}, true, true},
    {text::AccountFillCount, kCount, {{Side, 94, 95}}, true},
    {text::DetailFillTime, kFillTime, {{Always, 98}}, false, true},
    {text::AccountSource, kSource, {{Always, 1}}}};
// Side and offset have a column each, where the stock tables put credit kind and side into one.
constexpr Column kContracts[] = {
    {text::QueryMoment, kTime, {{Always, 178}}},
    {text::ConfirmOrderNo, kReference, {{Always, 179}}},
    {text::ConfirmProduct, AddProduct, {{Always, 180}}},
    {text::ConfirmSide, kSide, {{Filled, 181, 182, 183, 184}}},
    {text::ConfirmKind, kOffset, {{Filled, 181, 182, 183, 184}}},
    {text::QueryActions, kAction, {{Always, 189}}},
    {text::QueryPrice, kPrice, {{Filled, 181, 182, 183, 184}, Value}, true},
    {text::QueryOrdered, kOrdered, {{Always, 194}}, true},
    {text::DetailState, kState, {{Status, 34, 35}}},
    {text::QueryFillPrice, kFillPrice, {{Side, 36, 37}, Value}, true, true},
    {text::QueryFilled, kFilled, {{Always, 199}}, true, true},
    {text::AccountOpenVolume, kLeft, {{Always, 194}}, true},
    {text::PositionPrice, AddTick, {{Change, 39, 40, 41}, Tick}, true},
    {text::AccountSource, kSource, {{Always, 1}}}};

// --- Holdings: of each way to hold a stock the same five numbers.

template <LmHeld LMP_HOLDING_RECORD::*way, int LmHeld::*what>
constexpr Column Held(TextId title, TextId group) // in lots
{
    // Way and number are template arguments because the lambda could not capture them and still
    // become a function pointer. The count is divided by LotShares, which must not be 0.
    return {title, [](Record record, Order row, Key) { record.AddItem<Number>(row.Holding.*way.*what / row.Holding.LotShares, Number::Zero::Hidden); }, {{Always, 144}}, true, false, group};
}
template <LmHeld LMP_HOLDING_RECORD::*way>
constexpr std::array<Column, 5> HeldWays(TextId group)
{
    return {Held<way, &LmHeld::yesterday>(text::HoldingYesterday, group), Held<way, &LmHeld::bought>(text::HoldingBought, group),
            Held<way, &LmHeld::sold>(text::HoldingSold, group), Held<way, &LmHeld::today>(text::HoldingToday, group),
            Held<way, &LmHeld::closable>(text::HoldingClosable, group)};
}
template <int field>
constexpr std::array<Column, 19> MakeHoldings(TextId change)
{
    // The 19 places are 3 here, 3 ways of 5 numbers each, and the odd lot. The change column has
    // Tick as its limit, so its ground follows the last price and not the change it shows.
    std::array<Column, 19> columns{{
        {text::ConfirmProduct, AddProduct, {{Always, 144}}},
        {text::PositionPrice, AddTick, {{Change, 145, 146, 147}, Tick}, true},
        {change, AddQuote<ReadField<field>>, {{Change, 145, 146, 147}, Tick}, true}}};
    std::size_t place = 3;
    // Fills the places 3 to 17 and leaves 18 for the odd lot. As the result is constexpr, writing
    // past the array fails to compile, but a size too large would leave empty columns whose add is
    // null.
    for (const auto& way : {HeldWays<&LMP_HOLDING_RECORD::Cash>(text::HoldingDeposit), HeldWays<&LMP_HOLDING_RECORD::Margin>(text::MarginOrder), HeldWays<&LMP_HOLDING_RECORD::Short>(text::ShortOrder)})
        for (const Column& column : way)
            columns[place++] = column;
    // Not divided by LotShares, unlike the columns before it.
    columns[place] = {text::HoldingOddLot, [](Record record, Order row, Key) { record.AddItem<Number>(row.Holding.OddLot.today, Number::Zero::Hidden); }, {{Always, 144}}, true};
    return columns;
}
constexpr auto kHoldings = MakeHoldings<field::Change>(text::AccountChange);
// Differs from kHoldings only in the third column. Its color still comes from the change itself,
// since the Change rule reads that field.
constexpr auto kHoldingsInPercent = MakeHoldings<field::ChangeRatio>(text::AccountChangeRatio);

// --- Loans

constexpr AuthLook kOfLoan{{Side, 165, 166}}; // a margin purchase is a buy

constexpr Column kLoanProduct{text::ConfirmProduct, AddProduct, kOfLoan};
constexpr Column kLoanKind{text::ConfirmKind, [](Record record, Order row, Key) { AddText(record, Words::GetCreditString(row.OT)); }, kOfLoan};
constexpr Column kLoanVolume{text::AccountQuantity, [](Record record, Order row, Key) { AddVolume(record, row, row.Vol); }, kOfLoan, true};
constexpr Column kLoanPrice{text::AccountTradePrice, [](Record record, Order row, Key key) { AddPrice(record, row.Price, key); }, kOfLoan, true};
constexpr Column kLoanDay{text::QueryDay, [](Record record, Order row, Key) { AddMoment(record, row.TDate, "%Y/%m/%d"); }, kOfLoan};
// This and the deposit show a zero as 0, while the rate below leaves its cell blank.
constexpr Column kFinanced{text::AccountOwed, [](Record record, Order row, Key) { record.AddItem<Number>(row.Financed); }, kOfLoan, true};
constexpr Column kDeposit{text::AccountGuarantee, [](Record record, Order row, Key) { record.AddItem<Number>(row.Deposit); }, kOfLoan, true};
constexpr Column kRate{text::AccountRate, [](Record record, Order row, Key) { record.AddItem<Number>(row.Rate, Number::Zero::Hidden, "%", 2); }, kOfLoan, true};
// kRate is a number stored in the row; this one is worked out from the last price and moves with
// it.
constexpr Column kRatio{text::AccountCover, AddRatio, kOfLoan, true};
// Colored by side like the rest of the loan, with neither the Change rule nor a ground at the
// limits.
constexpr Column kLoanTick{text::PositionPrice, AddTick, kOfLoan, true};

constexpr Column kLoans[] = {kLoanProduct, kLoanKind, kLoanVolume, kLoanDay, kFinanced, kDeposit, kRate, kRatio, kLoanTick};
// The same as kLoans with the trade price added after the volume.
constexpr Column kLoanDetails[] = {kLoanProduct, kLoanKind, kLoanVolume, kLoanPrice, kLoanDay, kFinanced, kDeposit, kRate, kRatio, kLoanTick};
// clang-format on
} // namespace

constexpr bool kListsFills = true;
// A record keeps a reference to its kind, and the kind a span of its table, so both have to
// outlive the rows; at namespace scope they do.
const AuthReportKind CMatchSortRec{19, 20, kByTime, kListsFills};
const AuthReportKind CMatchQueryRec{56, 57, kWithQuotes};
const AuthReportKind CMatchTradeMergerRec{
    .evenGround = 77, .oddGround = 78, .columns = kWithFills, .listsFills = true, .followsMarket = false};
const AuthReportKind CMatchFutOptQueryRec{176, 177, kContracts, kListsFills};
const AuthReportKind CStoreQueryBruxRec{142, 143, kHoldings};
const AuthReportKind CStoreQueryOtherRec{142, 143, kHoldingsInPercent};
const AuthReportKind CFinanceQueryPreRec{163, 164, kLoans};
const AuthReportKind CFinanceDetailPreRec{163, 164, kLoanDetails};

// In percent. For a margin purchase it is the worth of the stock over the loan: 2000 shares at 50
// are worth 100,000, and against 60,000 lent that gives about 166.67. For a short sale it is
// proceeds plus deposit over the worth: 100,000 and 90,000 against 100,000 give 190. A result of 0
// means there is no ratio, and AddRatio then shows nothing.
double GetMaintenanceRatio(const CAuthDataRow& row, const CStockKey* key)
{
    const CValueText tick = GetTickPriceValue(key);
    // Without a valid price the worth is 0. The margin ratio then comes out as 0 by itself, while
    // the short one needs its test for worth > 0 so as not to divide by zero.
    const double worth = tick.IsValid() ? PriceFromUnits(key, tick.value) * row.Vol : 0;
    if (IsMargin(row.OT)) return row.Financed > 0 ? worth / row.Financed * 100 : 0;
    return IsShort(row.OT) && worth > 0 ? (row.Financed + row.Deposit) / worth * 100 : 0;
}
