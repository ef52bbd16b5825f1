// The prices of a ladder, from the highest down, one for each row. Prices are those of the market data; kAtMarket
// stands for orders without a price, and 0 for a row without one. The last row has none: it shows the sums.
#pragma once

#include "core/Text.h"

#include <set>

class CStockKey;
enum class Lm_BS : char;

class CLadderRows
{
public:
    void Clear() { prices_.clear(); }
    // As the symbol trades now, and also where it has no limits with a row for each of his own prices. True: the rows
    // are others than before.
    bool Build(const CStockKey& key, std::set<int> own = {});

    int GetCount() const { return static_cast<int>(prices_.size()); }
    int GetPrice(int row) const { return row >= 0 && row < GetCount() ? prices_[row] : 0; }
    int GetCentre() const { return centre_; } // the row of the last price
    int FindRow(int price) const;             // -1: none has it; the upper one of the two at the market
    int GetHighest() const { return 1; }
    int GetLowest() const { return GetCount() - 3; }
    int GetSums() const { return GetCount() - 1; }
    bool IsPrice(int row) const; // an order can have it
    int Clamp(int row) const { return std::clamp(row, GetHighest(), std::max(GetHighest(), GetLowest())); }

    // The price, and others behind it, away from the market: lower ones for a buyer. Fewer where the ladder ends.
    std::vector<int> GetSpread(int price, Lm_BS side, int count, int step) const;

    static int GetLastPrice(const CStockKey& key); // else the reference price; 0: there is none

private:
    bool HasRoomAround(const CStockKey& key, int price) const;

    std::vector<int> prices_;
    int centre_ = 0;
};
