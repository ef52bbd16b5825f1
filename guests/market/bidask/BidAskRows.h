// The bids, asks and trades of a market in rows, one for each period.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

class CStockKey;

inline constexpr std::int64_t kNoCount = -1;

// All of the day so far. The sides are bids, asks and trades.
struct BidAskRow {
    int time = 0; // seconds since midnight
    std::array<std::int64_t, 3> lots{kNoCount, kNoCount, kNoCount};
    std::array<std::int64_t, 3> orders{kNoCount, kNoCount, kNoCount};
    friend bool operator==(const BidAskRow&, const BidAskRow&) = default;
};

// What was added since the row before it; without one, the row itself.
std::int64_t GetPeriodValue(const BidAskRow* before, const BidAskRow& row,
                            std::array<std::int64_t, 3> BidAskRow::*values, int side);

class CBidAskRows
{
public:
    // A digit for each class of issues that counts, from the sixth on the right to the first: 100000 ordinary stocks,
    // 10000 call warrants, 1000 put warrants, 100 funds. 0: the whole market.
    static std::vector<int> GetCategories(int dataType);
    static int GetTickKind(int category);

    struct Choice {
        std::vector<int> categories{0};
        bool withLimits = true; // also the orders at limit prices
        int frequency = 0;      // of CBidAskModeData
        bool HasCategory(int category) const;
    };
    void Begin(Choice choice);
    const Choice& GetChoice() const { return choice_; }
    std::vector<int> GetSeries() const; // that it reads

    // Takes in what the key has told since. True: the rows have changed.
    bool Follow(const CStockKey& key);
    const std::vector<BidAskRow>& GetRows() const { return rows_; }

private:
    int CountEntries(const CStockKey& key) const;
    BidAskRow ReadEntry(const CStockKey& key, int entry) const;
    bool BeginsRow(int time) const;
    void Merge(const BidAskRow& row);

    Choice choice_;
    std::vector<BidAskRow> rows_;
    int told_ = 0;            // entries
    bool usesOrders_ = false; // the classes are not told, but all orders together are
};
