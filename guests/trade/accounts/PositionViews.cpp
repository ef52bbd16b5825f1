#include "trade/accounts/PositionViews.h"

#include "LmProxy2/Queries.h"
#include "resources/texts/Accounts.h"
#include "trade/accounts/Position.h"
#include "trade/views/QueryColumns.h"

namespace
{
using Row = const COrder&;
using enum QueryColumn::Price;
using namespace querycolumn;

// --- Cells

QueryCell Volume(Row row, int volume)
{
    return {volume != 0 ? CTradeFormatUtil::FormatVolString(row, volume) : CString(), volume};
}

QueryCell Price(double price) { return {price > 0 ? CTradeFormatUtil::FormatPrice(price) : CString(), price}; }

// Where nothing is held there is nothing to reckon.
QueryCell Money(Row row, double amount)
{
    return row.Vol > 0 ? QueryCell{CTradeFormatUtil::FormatMoney(row, amount), amount} : QueryCell{{}, 0};
}

// What nobody has a price for is not worth 0.
QueryCell Worth(Row row) { return GetLastPrice(row) > 0 ? Money(row, GetWorth(row)) : QueryCell(); }

QueryCell GainPercent(Row row)
{
    if (GetCost(row) <= 0 || !HasGain(row)) return {};
    const double percent = GetGain(row) / GetCost(row) * 100;
    return {Format("%.2f%%", percent), percent};
}

template <bool close(COrder&) = ClosePosition>
int GetClosable(Row row)
{
    COrder order = row;
    return close(order) ? order.Vol : 0;
}

// clang-format off
constexpr QueryColumn kYesterday{text::HoldingYesterday, [](Row row) { return Volume(row, GetHeld(row).yesterday); }, ~0U, true};
constexpr QueryColumn kBought{text::HoldingBought, [](Row row) { return Volume(row, GetHeld(row).bought); }, ~0U, true};
constexpr QueryColumn kSold{text::HoldingSold, [](Row row) { return Volume(row, GetHeld(row).sold); }, ~0U, true};
constexpr QueryColumn kToday{text::HoldingToday, [](Row row) { return Volume(row, GetHeld(row).today); }, ~0U, true};
constexpr QueryColumn kClosable{.title = text::HoldingClosable, .read = [](Row row) { return Volume(row, GetClosable(row)); }, .isNumber = true, .close = ClosePosition};
constexpr QueryColumn kClosableToday{.title = text::HoldingClosable, .read = [](Row row) { return Volume(row, GetClosable<CloseTodaysPosition>(row)); }, .isNumber = true, .close = CloseTodaysPosition};
constexpr QueryColumn kAverage{text::PositionAverage, ReadAverage, ~0U, true};
constexpr QueryColumn kLast{.title = text::PositionPrice, .read = [](Row row) { return Price(GetLastPrice(row)); }, .isNumber = true, .price = Follows};
constexpr QueryColumn kWorth{.title = text::AccountWorth, .read = Worth, .isNumber = true, .price = Follows};
constexpr QueryColumn kGain{.title = text::PositionGain, .read = [](Row row) { return HasGain(row) ? Money(row, GetGain(row)) : QueryCell(); }, .isNumber = true, .price = Gain};
constexpr QueryColumn kGainPercent{.title = text::HoldingGainPercent, .read = GainPercent, .isNumber = true, .price = Gain};
constexpr QueryColumn kOpen{.title = text::PositionOpen, .read = [](Row row) { return Volume(row, row.Vol); }, .isNumber = true, .close = ClosePosition};
constexpr QueryColumn kDeposit{text::PositionDeposit, [](Row row) { return Money(row, row.Position.Deposit); }, ~0U, true};
constexpr QueryColumn kCurrency{text::PositionCurrency, [](Row row) { return QueryCell{row.CurrencyID}; }};

constexpr QueryColumn kHoldings[] = {kProduct, kKind, kYesterday, kBought, kSold, kToday, kClosable, kAverage, kLast, kWorth, kGain, kGainPercent, kAccount};
constexpr QueryColumn kOfToday[] = {kProduct, kKind, kYesterday, kBought, kSold, kToday, kClosableToday, kAverage, kLast, kWorth, kGain, kGainPercent, kAccount};
constexpr QueryColumn kPositions[] = {kProduct, kSide, kOpen, kAverage, kLast, kGain, kDeposit, kCurrency, kAccount};
// clang-format on

// --- Rows

RequestPtr AskHoldings(ITSObject& object, AccountKind market, int, int)
{
    return LmpRequest_QueryHolding(object, market);
}
RequestPtr AskOpenInterest(ITSObject& object, AccountKind, int, int) { return LmpRequest_TFXQueryOI(object); }

template <bool isWanted(Row)>
std::vector<COrder> ReadHoldings(const ResultPtr& result, Row blank)
{
    std::vector<COrder> rows;
    for (const LMP_HOLDING_RECORD& holding : LmpResult_QueryHolding(result))
        std::ranges::copy_if(SplitHolding(holding, blank), std::back_inserter(rows), isWanted);
    return rows;
}

std::vector<COrder> ReadOpenInterest(const ResultPtr& result, Row blank)
{
    std::vector<COrder> rows;
    for (const LMP_TFX_QUERYOI_REC& position : LmpResult_TFXQueryOI(result))
        rows.emplace_back(blank).ImportFutOptQueryOIData(position);
    return MergePositions(rows);
}

bool IsAny(Row) { return true; }
bool IsOfWarrant(Row row) { return IsWarrant(row.ProdID); }
bool IsHeld(Row row) { return row.BS == Lm_BS::Buy && GetClosable(row) > 0; }
bool IsOwed(Row row) { return row.BS == Lm_BS::Sell && GetClosable(row) > 0; }

// Also while the order rests that is to close it.
bool IsOfToday(Row row)
{
    const LmHeld& held = GetHeld(row);
    return row.Vol > 0 && (row.BS == Lm_BS::Buy ? held.bought > held.sold : held.sold > held.bought);
}

bool IsOnCredit(Row row) { return row.OT != Lm_OT::Cash && IsOfToday(row); }
bool IsCashDayTrade(Row row) { return row.OT == Lm_OT::Cash && row.Holding.CanSellToday && IsOfToday(row); }

using enum AccountKind;
constexpr int kAnyData = -1;

constexpr QueryViewInfo kViews[] = {
    {"CViewBruxStockHolding", kAnyData, Securities, false, AskHoldings, ReadHoldings<IsAny>, kHoldings},
    {"CBruxViewStockHoldingSell", kAnyData, Securities, false, AskHoldings, ReadHoldings<IsHeld>, kHoldings},
    {"CViewBruxStockHoldingBuy", kAnyData, Securities, false, AskHoldings, ReadHoldings<IsOwed>, kHoldings},
    {"CViewBruxStockHoldingEqual", kAnyData, Securities, false, AskHoldings, ReadHoldings<IsOfToday>, kOfToday},
    {"CViewBruxStockTradeCenter", kAnyData, Securities, false, AskHoldings, ReadHoldings<IsOnCredit>, kOfToday},
    {"CViewBruxStockDayTrading", kAnyData, Securities, false, AskHoldings, ReadHoldings<IsCashDayTrade>, kOfToday},
    {"CViewBruxWarrGains", kAnyData, Securities, false, AskHoldings, ReadHoldings<IsOfWarrant>, kHoldings},
    {"CViewBruxTFXQueryOI", kAnyData, Futures, false, AskOpenInterest, ReadOpenInterest, kPositions},
    {"CViewBruxHKHolding", kAnyData, HongKong, false, AskHoldings, ReadHoldings<IsAny>, kHoldings},
};
} // namespace

std::span<const QueryViewInfo> GetPositionViews() { return kViews; }
