/*
 * Reduces what the symbol's tick series and quote fields tell to six numbers, and derives from
 * them the rows and columns that a table shows. The two read functions fill the six from a series
 * entry or from the quote, and GetValue and GetText compute and format a single cell. A missing
 * number is kNoInt and stays so through sums and differences, until GetText turns it into kNoText.
 * The series of a market are subscribed to by UpdateMarketSeries, apart from the reading.
 */
#include "tick/orders/OrderStatistics.h"

#include "kyStock/StockKey.h"

namespace
{
// The whole market comes from OrdersAll once that has an entry, and from Orders until then. Both
// boards share the default, and Warrants has no series of its own, so its caller splits it before
// asking here.
int GetKind(const CStockKey& key, MarketClass of)
{
    switch (of) {
    case MarketClass::Whole: return key.GetTickCurrentIndex(tick::OrdersAll) > 0 ? tick::OrdersAll : tick::Orders;
    case MarketClass::Stocks: return tick::OrdersStocks;
    case MarketClass::Funds: return tick::OrdersFunds;
    case MarketClass::Calls: return tick::OrdersCalls;
    case MarketClass::Puts: return tick::OrdersPuts;
    default: return tick::OrdersBoard;
    }
}

// One missing part makes the sum missing, so that a partial total never passes for a whole one.
int Add(int first, int second) { return first == kNoInt || second == kNoInt ? kNoInt : first + second; }
int Subtract(int from, int what) { return from == kNoInt || what == kNoInt ? kNoInt : from - what; }
} // namespace

OrderStatistics operator+(const OrderStatistics& first, const OrderStatistics& second)
{
    return {Add(first.bidVolume, second.bidVolume),
            Add(first.bids, second.bids),
            Add(first.askVolume, second.askVolume),
            Add(first.asks, second.asks),
            Add(first.volume, second.volume),
            Add(first.trades, second.trades)};
}

// The difference takes the same column of both sides, so in the Average column it is one average
// less the other: 300 and 250 hundredths give 50, shown as +0.50.
int OrderStatistics::GetValue(Row row, Column column) const
{
    if (row == Difference) return Subtract(GetValue(Bids, column), GetValue(Asks, column));
    const int sum = row == Bids ? bidVolume : row == Asks ? askVolume : volume;
    const int count = row == Bids ? bids : row == Asks ? asks : trades;
    if (column != Average) return column == Volume ? sum : count;
    return sum == kNoInt || count == kNoInt ? kNoInt : CStockAttr::CalcVolumeAverage(sum, count);
}

CString OrderStatistics::GetText(Row row, Column column) const
{
    const int value = GetValue(row, column);
    if (value == kNoInt) return kNoText;
    const CString text = column == Average ? FormatDecimal(value, 2) : std::to_string(value);
    // A negative number already brings its own sign, and zero gets none.
    return row == Difference && value > 0 ? "+" + text : text;
}

void UpdateMarketSeries(CStockKey& key)
{
    // All classes are updated at once, so a reader can change the class later without another
    // call.
    for (const int kind : {tick::Orders,
                           tick::OrdersAll,
                           tick::OrdersFunds,
                           tick::OrdersStocks,
                           tick::OrdersCalls,
                           tick::OrdersPuts,
                           tick::OrdersBoard})
        key.UpdateTick(kind);
}

OrderStatistics ReadMarketStatistics(const CStockKey& key, MarketClass of, Moment moment, LimitOrders atLimits)
{
    // Both halves must be known, since the sum is missing where either one is.
    if (of == MarketClass::Warrants)
        return ReadMarketStatistics(key, MarketClass::Calls, moment, atLimits) +
               ReadMarketStatistics(key, MarketClass::Puts, moment, atLimits);
    const int kind = GetKind(key, of), entry = moment == Moment::Opening ? 0 : key.GetTickCurrentIndex(kind) - 1;
    const auto get = [&](int field) { return key.GetTickField(kind, entry, field); };
    // Orders at the limit prices are taken off when they are left out: 500 ordered with 120 at the
    // limit leave 380. What was traded is never reduced.
    const auto getOrders = [&](int field, int atLimit) {
        return atLimits == LimitOrders::Counted ? get(field) : Subtract(get(field), get(atLimit));
    };
    return {getOrders(field::BidOrderVolume, field::LimitBidVolume),
            getOrders(field::BidOrders, field::LimitBids),
            getOrders(field::AskOrderVolume, field::LimitAskVolume),
            getOrders(field::AskOrders, field::LimitAsks),
            get(field::TradedVolume),
            get(field::TradeCount)};
}

OrderStatistics ReadContractStatistics(const CStockKey& key, Moment moment)
{
    const auto get = [&](int field) {
        return moment == Moment::Now ? key.GetField(field) : key.GetTickField(tick::Orders, 0, field);
    };
    // Indexes keep their traded volume and count beside the orders. For other contracts the volume
    // is the running total of the quote or of the first trade, and the count stays missing, which
    // makes the average of trades missing too.
    const bool isIndex = key.GetSymbolType() == kTypeEmergingIndex || key.GetSymbolType() == kTypeBondIndex;
    const int volume = isIndex                 ? get(field::TradedVolume)
                       : moment == Moment::Now ? key.GetField(field::TotalVolume)
                                               : key.GetTickField(tick::Trades, 0, field::TotalVolume);
    return {get(field::BidOrderVolume),
            get(field::BidOrders),
            get(field::AskOrderVolume),
            get(field::AskOrders),
            volume,
            isIndex ? get(field::TradeCount) : kNoInt};
}
