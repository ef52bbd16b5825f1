// The trades of a day by price, with those who traded at the bid and at the ask, and the orders that wait there.
#pragma once

#include "core/Text.h"

#include <map>
#include <vector>

class CStockKey;

struct TradedPrice {
    double volume = 0;
    double atBid = 0;
    double atAsk = 0;
    double atNeither = 0;
    int trades = 0;
};

struct PriceRow {
    int price = 0; // kAtMarket for orders without one
    TradedPrice traded;
    int level = -1; // of the order book; -1: nobody waits there
    bool isBid = false;
    double ordered = 0;
};

// What an order at this price is like, which tells its side. Where nobody waits, a price that has fallen sells, any
// other one buys, and a limit leaves the choice to the customer.
int GetOrderField(const CStockKey& key, const PriceRow& row);

class CTradedPrices
{
public:
    void Clear();
    void AddTrades(const CStockKey& key); // those that have come
    double GetDayVolume() const { return dayVolume_; }

    // The highest price first, with the prices at which somebody waits.
    std::vector<PriceRow> ListRows(const CStockKey& key) const;

private:
    std::map<int, TradedPrice, std::greater<>> prices_;
    double dayVolume_ = 0;
    int trades_ = 0;
};
