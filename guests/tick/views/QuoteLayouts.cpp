/*
 * Chooses which fields a symbol's quote shows, in which rows, and which parts stand beside them.
 * GetQuoteLayout takes the layout of the symbol's type, built from shared groups of rows, and then
 * drops the bar if an attribute says that the sides are missing. The number of book levels comes
 * from an attribute as well, for the types that do not fix it. The result is plain data, and
 * CountRows tells how many rows it takes.
 */
#include "tick/views/QuoteLayouts.h"

#include "RvProxy/Attributes.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Frame.h"
#include "tick/views/DetailFields.h"
#include "tick/views/TickChildWnd.h"

#include <algorithm>

namespace
{
using namespace field;
using Rows = std::vector<FieldRow>;

// As they stand in the two columns.
Rows Pair(const std::vector<int>& left, const std::vector<int>& right)
{
    Rows rows;
    // The left list sets the number of rows, so the right one must be at least as long. Fields at
    // the same position share a row.
    for (std::size_t row = 0; row < left.size(); ++row)
        rows.push_back({left[row], right[row]});
    return rows;
}

// Takes the first rows by value, so the groups being joined are left unchanged.
Rows operator+(Rows rows, const Rows& more)
{
    rows.insert(rows.end(), more.begin(), more.end());
    return rows;
}

Rows GetDayRows()
{
    return Pair({Price, Change, ChangeRatio, High, Low, AveragePrice},
                {Time, Volume, TotalVolume, YesterdayVolume, ReferencePrice, Open});
}

Rows GetStockRows()
{
    return GetDayRows() + Rows{{Amplitude, Turnover}, {InnerVolume, OuterVolume}, {EstimatedVolume, PriceEarnings}};
}

// The field passed in stands in the fourth row, beside yesterday's volume: the spread for futures,
// the intrinsic value for options.
Rows GetContractRows(int own)
{
    return Pair({Price, Change, ChangeRatio, own, High, Low, AveragePrice},
                {Time, Volume, TotalVolume, YesterdayVolume, OpenInterest, ReferencePrice, Open});
}

Rows GetForeignContractRows()
{
    return Pair({Price, BestBid, Change, ChangeRatio, Spread, High, Low, AveragePrice},
                {Time, BestAsk, Volume, TotalVolume, YesterdayVolume, OpenInterest, ReferencePrice, Open});
}

// The first five rows are shared by the indexes with breadth; the caller supplies the last one.
Rows GetBreadthRows(FieldRow last)
{
    return Pair({InnerIssues, OuterIssues, UnchangedIssues, RisingIssues, FallingIssues, last.left},
                {InnerVolume, OuterVolume, UnchangedVolume, RisingVolume, FallingVolume, last.right});
}

Rows GetMarketRows()
{
    return Pair({RisingIssues, FallingIssues, UnchangedIssues, BidOrderVolume, AskOrderVolume, OrderDifference},
                {TradedVolume, InnerVolume, OuterVolume, AverageBid, AverageAsk, OrderRatio});
}

QuoteLayout GetOtherStockLayout(const CStockKey& key)
{
    // The depth decides the form: no levels leave the day's rows, one level becomes ordinary rows
    // of prices and volumes, and more levels bring the stock rows with a book.
    const int levels = GetBookLevels(key);
    if (levels == 0) return {.upper = GetDayRows(), .hasBar = true};
    if (levels == 1) {
        QuoteLayout layout{.upper = GetDayRows() + Rows{{BidPrice, AskPrice}}, .hasBar = true};
        // For this one symbol the best prices are shown without their volumes.
        if (key.GetID() != CString(text::FuturesIndex)) layout.upper.push_back({BidVolume, AskVolume});
        return layout;
    }
    QuoteLayout layout{.upper = GetStockRows(), .hasBar = true, .levels = levels};
    const int subType = key.GetSubType();
    // The test for the subtypes from bond to warrant is a numeric range, so a new constant between
    // the two would get this row too.
    if (subType == kSubHongKongStock || (subType >= kSubHongKongBond && subType <= kSubHongKongWarrant))
        layout.upper.push_back({EarningsPerShare, LotSize});
    return layout;
}

QuoteLayout GetLayoutOfType(const CStockKey& key)
{
    constexpr int kTypeIndexWithoutBreadth = 8;
    switch (key.GetSymbolType()) {
    case kTypeStock: return {.upper = GetStockRows(), .hasBar = true, .levels = kBookLevels};
    case kTypeFuture: return {.upper = GetContractRows(Spread), .hasBar = true, .levels = GetBookLevels(key)};
    case kTypeOption: return {.upper = GetContractRows(IntrinsicValue), .hasBar = true, .levels = kBookLevels};
    case kTypeEmergingStock: return {.upper = GetDayRows(), .hasBar = true, .levels = kBookLevels};
    case kTypeOtherStock: return GetOtherStockLayout(key);
    case kTypeMarketIndex:
        return {.upper = GetDayRows() + Rows{{EstimatedVolume, Spread}},
                .hasBar = true,
                .hasModeButtons = true,
                .lower = GetMarketRows()};
    case kTypeSectorIndex:
    case kTypeSubIndex:
        return {.upper = GetDayRows(), .hasBar = true, .lower = GetBreadthRows({LimitUpIssues, LimitDownIssues})};
    case kTypeEmergingIndex:
        return {.upper = GetDayRows(), .hasBar = true, .lower = GetBreadthRows({BidOrderVolume, AskOrderVolume})};
    case kTypeIndex: return {.upper = GetDayRows(), .hasBar = key.GetSubType() == 1 || key.GetSubType() == 2};
    case kTypeFutureSpot:
    case kTypeOptionSpot:
    case kTypeForeignFutureSpot: return {Pair({Price, Change, ChangeRatio, High}, {Time, ReferencePrice, Open, Low})};
    case kTypeGeneralFutureSpot: return {Pair({Price, Change, ChangeRatio, High}, {Low, Time, ReferencePrice, Open})};
    case kTypeIndexWithoutBreadth: return {GetContractRows(Spread)};
    case kTypeForeignFuture: return {GetForeignContractRows()};
    case kTypeGeneralFuture: return {GetForeignContractRows() + Rows{{BidVolume, AskVolume}}};
    case kTypeForex:
        return {Pair({Price, BestBid, Change, ChangeRatio, RateBefore, High, Low, AveragePrice},
                     {Time, BestAsk, Bank, Volume, TotalVolume, YesterdayVolume, ReferencePrice, Open})};
    case kTypeBondIndex: return {GetDayRows()};
    case kTypeBond: return {.upper = GetDayRows(), .hasBrokers = true};
    default: return {};
    }
}
} // namespace

int QuoteLayout::CountRows() const
{
    // The book takes one row more than it has levels, and the brokers take the place of the book.
    // A stock has 9 upper rows, a bar and 5 + 1 for the book, 16 in all. The two flags add as 0 or
    // 1.
    const int book = hasBrokers ? kBookLevels + 1 : levels > 0 ? levels + 1 : 0;
    return static_cast<int>(upper.size() + lower.size()) + hasBar + hasModeButtons + book;
}

int GetBookLevels(const CStockKey& key)
{
    // Without the attribute a symbol has the full five levels. Other numbers are held between 0
    // and 5, so 10 becomes 5 and -1 becomes 0.
    return std::clamp(GetExtAttrInt(key, attribute::BookLevels).value_or(kBookLevels), 0, kBookLevels);
}

QuoteLayout GetQuoteLayout(const CStockKey& key)
{
    QuoteLayout layout = GetLayoutOfType(key);
    // Applied after the type's layout, so it overrides the bar for whichever type has it. A
    // missing attribute changes nothing.
    if (GetExtAttrInt(key, attribute::LacksSides) == 1) layout.hasBar = false;
    return layout;
}
