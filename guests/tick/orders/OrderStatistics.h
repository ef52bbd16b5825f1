// How much was ordered and traded, as tables show it: of a market by classes of its issues, or of one contract.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

class CStockKey;

// Of a moment. What the market does not tell is missing.
struct OrderStatistics {
    enum Row { Bids, Asks, Trades, Difference, kRows };
    enum Column { Volume, Count, Average, kColumns }; // an average is in hundredths

    int bidVolume = kNoInt;
    int bids = kNoInt;
    int askVolume = kNoInt;
    int asks = kNoInt;
    int volume = kNoInt;
    int trades = kNoInt;

    int GetValue(Row row, Column column) const;
    CString GetText(Row row, Column column) const; // a difference with its sign
};
OrderStatistics operator+(const OrderStatistics& first, const OrderStatistics& second);

// Pages store these numbers.
enum class MarketClass { Whole = 1, Stocks, Funds, Warrants, CounterBoard, ListedBoard, Calls, Puts };
enum class Moment { Now, Opening };
enum class LimitOrders { Counted, LeftOut };

void UpdateMarketSeries(CStockKey& key);
OrderStatistics ReadMarketStatistics(const CStockKey& key, MarketClass of, Moment moment = Moment::Now,
                                     LimitOrders atLimits = LimitOrders::Counted);
OrderStatistics ReadContractStatistics(const CStockKey& key, Moment moment);
