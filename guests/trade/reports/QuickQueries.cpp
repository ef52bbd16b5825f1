/*
 * Turns an order or fill into table cells for three markets, each with one list of orders and one
 * of fills. GetQuickQuery picks the list, and its columns pair a title with a reader that takes
 * the row and the number of the leg. A reader gives back the text to show and, where text alone
 * would sort badly, a number or a second text to sort by. CompleteOrder should run on an order
 * beforehand, since the readers for source, exchange, market and currency show the names it looks
 * up. The readers leave the row unchanged, so columns can be read in whatever order suits.
 */
#include "trade/reports/QuickQueries.h"

#include "RvProxy/DataSets.h"
#include "core/Missing.h"
#include "kyReport/StockTradeRec.h"
#include "kyStock/StockKey.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"
#include "resources/texts/Reports.h"
#include "resources/texts/TradeReports.h"
#include "services/KywMgr.h"
#include "services/TradeSvcConfig.h"
#include "symbols/StockMgr.h"
#include "trade/notices/ReportDialogs.h"
#include "ui/DC.h"

namespace
{
using Words = CTradeFormatUtil;
using Row = const COrder&;

// Seconds since 1970 with the milliseconds as a fraction, so two moments within one second still
// sort apart: 250 ms adds 0.25.
double ToNumber(CTime time, int milliseconds = 0) { return static_cast<double>(time.GetTime()) + milliseconds / 1e3; }

// Orders of less than a lot come before all others.
QuickCell Quantity(Row row, int volume)
{
    // Shifts odd lots to zero or below: 300 shares sort as 300 - 999 = -699, while 2,000 shares in
    // lots of 1,000 sort as 2. An odd lot must therefore stay under 1,000 shares.
    constexpr int kMostShares = 999;
    const ToldVolume told = Words::TellVol(row, volume);
    const int lot = COrderUtil::GetVolUnit(row.DealType, row.TT, row.ProdID);
    // The size of the whole order decides, not the volume shown. An order for 5 lots with nothing
    // matched yet is thus still measured in lots in its matched column.
    const bool isOddLot = IsOddLot(row.TT) || row.Vol < lot;
    return {std::to_string(told.count) + (told.isInShares ? told.unit : CString()),
            isOddLot ? volume - kMostShares : static_cast<double>(volume) / lot};
}

// Sorts by the unrounded amount, so two amounts that read alike can still differ in order.
QuickCell Money(double amount, int decimals) { return {COrderUtil::ConvertNumber(amount, decimals), amount}; }

QuickCell Moment(CTime time)
{
    // A default CTime means that nothing has happened yet. It shows as blank and counts as 0,
    // ahead of every real time.
    return {time == CTime() ? CString() : time.Format(GetMomentPattern(time)), ToNumber(time)};
}

QuickCell FineMoment(CTime time, int milliseconds)
{
    // Without this early return an unset time would still get its milliseconds appended and show
    // up as a bare fraction.
    if (time == CTime()) return {{}, 0};
    return {time.Format(GetMomentPattern(time)) + Format(".%03d", milliseconds), ToNumber(time, milliseconds)};
}

// The average of an order's fills may lie between two prices.
QuickCell PriceOf(Row row, double price)
{
    const CString average = Words::FormatAverage(price);
    // Compares the price with its rounded self as text, which hides tiny floating-point
    // differences. With PriceDP 2, 10.5 matches and is shown in the row's own price format. 10.125
    // does not match if FormatAverage keeps three decimals, and is then shown as an average rather
    // than rounded to a price that never was.
    const bool isPrice = Words::FormatAverage(CTradeUtility::Rounding(price, row.PriceDP)) == average;
    return {isPrice ? Format(CStockTradeRec::GetFormat(row.PriceDP), price) : average, price};
}

// Falls back on OID while the order has no OrderNo.
QuickCell ReadNumber(Row row, int) { return {row.OrderNo.empty() ? row.OID : row.OrderNo}; }
QuickCell ReadSession(Row row, int) { return {CStockTradeRec::GetTTString(row.TT), static_cast<int>(row.TT)}; }
// Shows the formatted name but sorts by ProdID; the number between them stays empty.
QuickCell ReadProduct(Row row, int) { return {row.FormatSymbolString(), {}, row.ProdID}; }

QuickCell ReadState(Row row, int)
{
    // A change that the trade center can describe takes precedence over the order's own status
    // text.
    const CString change = DealMgr()->GetTradeCenter().DescribeChange(row);
    return {change.empty() ? row.StatusDesc : change};
}

QuickCell ReadMoment(Row row, int) { return Moment(row.DealTime); }
QuickCell ReadFineMoment(Row row, int) { return FineMoment(row.DealTime, row.DealTimeMs); }
QuickCell ReadFillMoment(Row row, int) { return Moment(row.MatchTime); }
QuickCell ReadFineFillMoment(Row row, int) { return FineMoment(row.MatchTime, row.MatchTimeMs); }
QuickCell ReadChange(Row row, int) { return Moment(row.ConfirmTime); }
QuickCell ReadDay(Row row, int)
{
    return {row.TDate == CTime() ? CString() : row.TDate.Format("%Y/%m/%d"), ToNumber(row.TDate)};
}
// CompleteOrder fills SourceText. Where it found no name, the raw source code is shown instead.
QuickCell ReadSource(Row row, int) { return {row.SourceText.empty() ? row.OrderSource : row.SourceText}; }
QuickCell ReadCurrency(Row row, int) { return {row.CurrencyName}; }
QuickCell ReadMarket(Row row, int) { return {row.MarketName}; }

QuickCell ReadOrdered(Row row, int) { return Quantity(row, row.Vol); }
QuickCell ReadOpen(Row row, int) { return Quantity(row, row.GetOpenVol()); }
QuickCell ReadMatched(Row row, int) { return Quantity(row, row.MatchVol); }
QuickCell ReadCancelled(Row row, int) { return Quantity(row, row.CancelVol); }

// The server tells at which price an order at the day's limit stands. A stock order at market stands at none.
QuickCell ReadPrice(Row row, int)
{
    if (LacksPrice(row)) return {kNoText, 0};
    // A price of 0 is no told price, and one on a market order counts only for futures. A futures
    // market order with 17500 shows that number, with 0 it shows words. The words still sort by
    // row.Price.
    const bool isTold = row.Price != 0 && (row.PT != Lm_PT::Market || GetAccountKind(row.TT) == AccountKind::Futures);
    return HasLimit(row) || isTold ? PriceOf(row, row.Price) : QuickCell{Words::FormatPriceString(row), row.Price};
}

QuickCell ReadAverage(Row row, int)
{
    // Tests the matched volume rather than the average, so an unmatched order shows the
    // placeholder whatever its average field holds.
    return {row.MatchVol == 0 ? CString(kNoText) : Words::FormatAverage(row.MatchAvgPrice), row.MatchAvgPrice};
}

// All purchases come before all sales, whatever they are paid with. Odd lots stay together.
QuickCell ReadStockKind(Row row, int)
{
    // Packs three values into one number, side first, then OT, then TT: 1, 3 and 2 give (1 * 100 +
    // 3) * 1000 + 2 = 103002. OT has to stay below 100 and TT below 1,000, or one would spill into
    // the next and mix up the groups.
    constexpr int kMostKinds = 100, kMostSessions = 1'000;
    return {(IsInLots(row.TT) ? Words::GetCreditString(row.OT) : CString()) + Words::GetSideString(row.BS),
            (static_cast<int>(row.BS) * kMostKinds + static_cast<int>(row.OT)) * kMostSessions +
                static_cast<int>(row.TT)};
}

QuickCell ReadBroker(Row row, int)
{
    if (row.EmergeBroker.empty()) return {};
    // Kept in a local for as long as the row found in it is used.
    const CStockKey::Table brokers = CStockKey::GetInfoData(infoset::EmergingBrokers);
    const auto* const found = brokers ? CStockKey::FindInfoRow(*brokers, row.EmergeBroker) : nullptr;
    // The name is the second text of the broker's row. If the table, the row or that text is
    // absent, the code stands alone and Trim removes the space left behind it.
    return {Trim(row.EmergeBroker + " " + (found && found->texts.size() > 1 ? found->texts[1] : CString()))};
}

// --- Contracts, of which some have two legs

OrderLeg GetLeg(Row row, int leg)
{
    // Leg 0 is the first; any other number gives the second.
    const auto [first, second] = COrderUtil::GetLegs(row);
    return leg == 0 ? first : second;
}

QuickCell ReadContract(Row row, int leg)
{
    return {COrderUtil::FormatSymbolString(GetLeg(row, leg).symbol, leg == 0 ? row.ProdName : row.ProdName2)};
}

// Purchases come before sales. What has two legs is bought or sold as its second one is.
CString GetKindKey(Row row)
{
    const Lm_BS side = GetLeg(row, HasTwoLegs(row.TT) ? 1 : 0).side;
    // Sorted as text, so the numbers are padded with zeros: "002" comes before "010", where "10"
    // would come before "2". Offset has no padding and keeps its order as long as it is a single
    // digit.
    return Format("%03d %03d %d %03d",
                  static_cast<int>(side),
                  static_cast<int>(row.Cond),
                  static_cast<int>(row.Offset),
                  static_cast<int>(row.TT));
}

QuickCell ReadContractKind(Row row, int leg)
{
    CString kind = Words::GetSideString(GetLeg(row, leg).side);
    // Offset and condition belong to the order as a whole, so they are written once, beside the
    // first leg.
    if (leg == 0) kind += " " + Words::GetOffserString(row.Offset) + " " + Words::GetCondString(row.Cond);
    // The key is made from the row and not from the leg, so both legs of an order get the same
    // one.
    return {kind, {}, GetKindKey(row)};
}

QuickCell ReadFilledContractKind(Row row, int leg)
{
    // Gives the side alone, since the list of contract fills has a separate column for the offset.
    // The sort key matches that of the orders.
    return {Words::GetSideString(GetLeg(row, leg).side), {}, GetKindKey(row)};
}

QuickCell ReadOffset(Row row, int) { return {Words::GetOffserString(row.Offset), static_cast<int>(row.Offset)}; }
// The second leg's fill price is kept in a field of its own, MatchPrice2.
QuickCell ReadLegPrice(Row row, int leg) { return PriceOf(row, leg == 0 ? row.Price : row.MatchPrice2); }

// --- Hong Kong

// The long-lasting ones come last, and within both kinds purchases before sales.
QuickCell ReadForeignKind(Row row, int)
{
    // Long-lasting orders get 100 added, so a side of 1 sorts as 101, after all ordinary ones.
    // This holds while the values of the sides stay below 100.
    constexpr int kMostSides = 100;
    const bool isLong = row.PT == Lm_PT::LongLasting;
    return {Words::GetSideString(row.BS) + (isLong ? "(" + CString(text::ReportLongMark) + ")" : CString()),
            (isLong ? kMostSides : 0) + static_cast<int>(row.BS)};
}

QuickCell ReadTrigger(Row row, int)
{
    // Zero or less means no trigger and sorts as 0, ahead of every real trigger price.
    return row.TriggerPrice > 0 ? PriceOf(row, row.TriggerPrice) : QuickCell{kNoText, 0};
}

QuickCell ReadShares(Row row, int) { return Money(row.FillVol, 0); }
QuickCell ReadLongLasting(Row row, int) { return {row.PT == Lm_PT::LongLasting ? text::ReportLongMark : CString()}; }
QuickCell ReadOrderType(Row row, int) { return {row.OrdTypeText}; }
QuickCell ReadExchange(Row row, int) { return {row.ExchangeText}; }
QuickCell ReadSettlement(Row row, int) { return {Words::GetCurrencyString(row.SettleCurrency)}; }
QuickCell ReadFee(Row row, int) { return Money(row.Fee, 2); }
QuickCell ReadTax(Row row, int) { return Money(row.Tax, 0); }
QuickCell ReadForeignAmount(Row row, int) { return Money(row.Amount, 2); }

// Leaves the format to FormatMoney, which sees the whole row, whereas ReadForeignAmount fixes it
// at two decimals.
QuickCell ReadAmount(Row row, int) { return {Words::FormatMoney(row, row.Amount), row.Amount}; }

// --- The lists. Layouts and settings name a column by its place here.

using enum QuickColumn::Role;
constexpr unsigned kLeft = DT_LEFT, kMiddle = DT_CENTER, kRight = DT_RIGHT;
// Marks a column that is read for each leg of a contract with two; the others describe the order
// as a whole.
constexpr bool kEachLeg = true;

// Columns for ticks, buttons and details name a role but no reader, so whoever fills the cells
// must go by the role there. Inserting or moving a column shifts the places of those after it,
// which saved layouts would then misread.
constexpr QuickColumn kStockOrders[] = {
    {text::ReportOrderNo, ReadNumber, kMiddle},
    {text::ReportSession, ReadSession, kMiddle},
    {.title = text::ReportTick, .role = Tick},
    {.title = text::ReportButtons, .role = Buttons},
    {text::ReportProduct, ReadProduct, kLeft},
    {text::ReportKind, ReadStockKind, kMiddle, Side},
    {text::ReportPrice, ReadPrice, kRight, Price},
    {text::ReportFirstOrdered, ReadOrdered, kRight},
    {text::ReportOpen, ReadOpen, kRight},
    {text::ReportMatched, ReadMatched, kRight},
    {text::ReportAverage, ReadAverage, kRight},
    {text::ReportState, ReadState, kMiddle, State},
    {text::ReportMoment, ReadFineMoment, kMiddle},
    {text::ReportCancelled, ReadCancelled, kRight},
    {text::ReportChanged, ReadChange, kMiddle},
    {text::ReportDay, ReadDay, kMiddle},
    {text::ReportSource, ReadSource, kMiddle},
    {text::ReportBroker, ReadBroker, kMiddle},
    {.title = text::ReportDetails, .role = Details},
};

// Product and kind are read for each leg, but the price once, because an order with two legs
// carries a single price.
constexpr QuickColumn kContractOrders[] = {
    {text::ReportOrderNo, ReadNumber, kMiddle},
    {.title = text::ReportTick, .role = Tick},
    {.title = text::ReportButtons, .role = Buttons},
    {text::ReportProduct, ReadContract, kLeft, Value, kEachLeg},
    {text::ReportKind, ReadContractKind, kMiddle, Side, kEachLeg},
    {text::ReportPrice, ReadPrice, kRight, Price},
    {text::ReportFirstOrdered, ReadOrdered, kRight},
    {text::ReportOpen, ReadOpen, kRight},
    {text::ReportMatched, ReadMatched, kRight},
    {text::ReportAverage, ReadAverage, kRight},
    {text::ReportState, ReadState, kMiddle, State},
    {text::ReportMoment, ReadMoment, kMiddle},
    {text::ReportCancelled, ReadCancelled, kRight},
    {text::ReportChanged, ReadChange, kMiddle},
    {text::ReportDay, ReadDay, kMiddle},
    {text::ReportSource, ReadSource, kMiddle},
    {.title = text::ReportDetails, .role = Details},
};

constexpr QuickColumn kForeignOrders[] = {
    {.title = text::ReportTick, .role = Tick},
    {.title = text::ReportButtons, .role = Buttons},
    {text::ReportMoment, ReadMoment, kMiddle},
    {text::ReportOrderNo, ReadNumber, kMiddle},
    {text::ReportKind, ReadForeignKind, kMiddle, Side},
    {text::ReportMarket, ReadMarket, kMiddle},
    {text::ReportProduct, ReadProduct, kLeft},
    {text::ReportOrdered, ReadOrdered, kRight},
    {text::ReportPrice, ReadPrice, kRight, Price},
    {text::ReportOrderType, ReadOrderType, kMiddle},
    {text::ReportExchange, ReadExchange, kMiddle},
    {text::ReportTrigger, ReadTrigger, kRight},
    {text::ReportCurrency, ReadCurrency, kMiddle},
    {text::ReportSettlement, ReadSettlement, kMiddle},
    {text::ReportMatched, ReadMatched, kRight},
    {text::ReportCancelled, ReadCancelled, kRight},
    {text::ReportAverage, ReadAverage, kRight},
    {text::ReportSource, ReadSource, kMiddle},
    {text::ReportState, ReadState, kMiddle, State},
    {text::ReportLongLasting, ReadLongLasting, kMiddle},
    {text::ReportOpen, ReadOpen, kRight},
};

constexpr QuickColumn kStockFills[] = {
    {text::ReportOrderNo, ReadNumber, kMiddle},
    {text::ReportSession, ReadSession, kMiddle},
    {text::ReportProduct, ReadProduct, kLeft},
    {text::ReportKind, ReadStockKind, kMiddle, Side},
    {text::ReportPrice, ReadPrice, kRight, Price},
    {text::ReportQuantity, ReadMatched, kRight},
    {text::ReportMoment, ReadFineFillMoment, kMiddle},
    {text::ReportAmount, ReadAmount, kRight},
};

// Here each leg has a price of its own. ReadMatched and ReadCurrency ignore the leg, so both legs
// repeat the same volume and currency.
constexpr QuickColumn kContractFills[] = {
    {text::ReportOrderNo, ReadNumber, kMiddle},
    {text::ReportProduct, ReadContract, kLeft, Value, kEachLeg},
    {text::ReportOffset, ReadOffset, kMiddle},
    {text::ReportKind, ReadFilledContractKind, kMiddle, Side, kEachLeg},
    {text::ReportPrice, ReadLegPrice, kRight, Price, kEachLeg},
    {text::ReportContracts, ReadMatched, kRight, Value, kEachLeg},
    {text::ReportMoment, ReadFillMoment, kMiddle},
    {text::ReportCurrency, ReadCurrency, kMiddle, Value, kEachLeg},
};

constexpr QuickColumn kForeignFills[] = {
    {text::ReportOrderNo, ReadNumber, kMiddle},
    {text::ReportAmount, ReadForeignAmount, kRight},
    {text::ReportProduct, ReadProduct, kLeft},
    {text::ReportKind, ReadForeignKind, kMiddle, Side},
    {text::ReportPrice, ReadPrice, kRight, Price},
    {text::ReportShares, ReadShares, kRight},
    {text::ReportMoment, ReadFillMoment, kMiddle},
    {text::ReportFee, ReadFee, kRight},
    {text::ReportTax, ReadTax, kRight},
    {text::ReportMarket, ReadMarket, kMiddle},
    {text::ReportCurrency, ReadCurrency, kMiddle},
    {text::ReportSettlement, ReadSettlement, kMiddle},
    {text::ReportSource, ReadSource, kMiddle},
};

// The two lists for securities must stay first and in the order of the QuickRows values, since
// GetQuickQuery indexes them directly when it finds no match.
constexpr QuickQuery kQueries[] = {
    {AccountKind::Securities, QuickRows::Orders, kStockOrders},
    {AccountKind::Securities, QuickRows::Fills, kStockFills},
    {AccountKind::Futures, QuickRows::Orders, kContractOrders},
    {AccountKind::Futures, QuickRows::Fills, kContractFills},
    {AccountKind::HongKong, QuickRows::Orders, kForeignOrders},
    {AccountKind::HongKong, QuickRows::Fills, kForeignFills},
};
} // namespace

// Gives the place of the first column with that role, or -1 if the list has none: Side is 5 in the
// stock orders, while Tick is -1 in the stock fills.
int QuickQuery::Find(QuickColumn::Role role) const
{
    const auto found = std::ranges::find(columns, role, &QuickColumn::role);
    return found == columns.end() ? -1 : static_cast<int>(found - columns.begin());
}

// An account kind without lists of its own gets those for securities, so a caller always receives
// a usable list. The reference points into a constant table and stays valid.
const QuickQuery& GetQuickQuery(AccountKind market, QuickRows rows)
{
    const auto found = std::ranges::find_if(
        kQueries, [=](const QuickQuery& query) { return query.market == market && query.rows == rows; });
    return found == std::end(kQueries) ? kQueries[static_cast<int>(rows)] : *found;
}

void CompleteOrder(COrder& order)
{
    const CTradeSvcConfig* const config = GetServices()->GetMgrLm().GetTradeSvcConfig(order.TSID);
    // Without settings for this TSID the order stays exactly as it came.
    if (!config) return;
    order.ExchangeText.clear(); // completed before, it is a name and no code
    config->FindMarketInfo(order, CTradeSvcConfig::WithCode::No);
    config->FillCurrencyName(order);
    // Set after the market lookup, which has to run while the field is still empty. Because of
    // this order, completing the same order twice does no harm.
    order.ExchangeText = config->GetExchangeName(order.ProdID, {});
    using Trade = CStockMgr::TradeKind;
    // Whatever is not futures, Hong Kong included, looks up its source among the stock ones.
    const bool isContract = GetAccountKind(order.TT) == AccountKind::Futures;
    std::optional<CString> source = config->GetSourceText(isContract ? 2 : 1, order.OrderSource);
    // Asked only if the settings have no entry at all; an entry with empty text counts as found.
    if (!source) source = GetStockMgr()->GetTradeName(isContract ? Trade::Future : Trade::Stock, order.OrderSource);
    // With no name from either place the text is empty, and ReadSource then shows OrderSource,
    // which is left untouched here.
    order.SourceText = source.value_or(CString());
}
