/*
 * Sums trades by price and joins them with the order book into one list. AddTrades may be called
 * again and again, as trades_ remembers how far it has read; ListRows changes nothing and puts the
 * traded prices in first, then bids and asks over them. GetOrderField reads such a row to choose
 * the price field for an order.
 */
#include "tick/prices/TradedPrices.h"

#include "draw/FieldColors.h"
#include "draw/OddShares.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"

#include <limits>

void CTradedPrices::Clear() { *this = {}; }

void CTradedPrices::AddTrades(const CStockKey& key)
{
    const int count = key.GetTickCurrentIndex(tick::Trades);
    // Fewer trades than were read means a new list, which is summed from its start.
    if (count < trades_) Clear();
    for (; trades_ < count; ++trades_) {
        const auto read = [&](int field) { return key.GetTickField(tick::Trades, trades_, field); };
        const int price = read(field::Price);
        const double volume = AddOddShares(key, field::Volume, read);
        // A trade left out still counts as read, but in no sum.
        if (!IsValidPrice(price, key.GetSymbolType(), key.GetSubType()) || volume < 0) continue;
        TradedPrice& traded = prices_[price];
        const int side = read(field::Side);
        (side == '1' ? traded.atBid : side == '2' ? traded.atAsk : traded.atNeither) += volume;
        traded.volume += volume;
        ++traded.trades;
        dayVolume_ += volume;
    }
}

// Orders at the market stand before all bids and behind all asks.
std::vector<PriceRow> CTradedPrices::ListRows(const CStockKey& key) const
{
    constexpr int kLevels = 5;
    std::map<int, PriceRow, std::greater<>> rows;
    for (const auto& [price, traded] : prices_)
        rows[price] = {.price = price, .traded = traded};
    const auto addLevels = [&](IntField price, IntField volume, bool isBid) {
        for (int level = 0; level < kLevels; ++level) {
            const int at = key.GetField(Level(price, level));
            if (at == 0 || at == kNoInt) continue;
            // Rows are sorted by this key from the highest: bids at the market go to kAtMarket,
            // asks to its negative, so the two do not share a row.
            PriceRow& row = rows[at == kAtMarket && !isBid ? -kAtMarket : at];
            row.price = at;
            row.level = level;
            row.isBid = isBid;
            const int waiting = Level(volume, level);
            row.ordered = AddOddShares(key, waiting, std::max(key.GetField(waiting), 0));
        }
    };
    addLevels(field::BidPrice, field::BidVolume, true);
    addLevels(field::AskPrice, field::AskVolume, false);

    std::vector<PriceRow> list;
    for (const auto& [place, row] : rows)
        list.push_back(row);
    return list;
}

int GetOrderField(const CStockKey& key, const PriceRow& row)
{
    // A waiting order decides before the limit does: an ask at the limit gives AskPrice.
    if (row.level >= 0) return row.isBid ? field::BidPrice : field::AskPrice;
    if (GetPriceLimit(key, row.price) != PriceLimit::None) return field::LimitUp;
    const bool hasFallen = row.price < key.GetField(field::ReferencePrice) && row.price != key.GetField(field::Price);
    return hasFallen ? field::AskPrice : field::BidPrice;
}
