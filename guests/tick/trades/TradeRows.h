// The rows of a list of trades among which the exchange's records of special trades stand: each directly before the
// trade that it belongs to. Records that only mark a trade have no row.
#pragma once

#include <unordered_map>
#include <vector>

class CStockKey;

class CTradeRows
{
public:
    // Takes in the entries that have come. Those that it knows must not have changed.
    void Update(const CStockKey& key);
    void Clear();

    int GetCount() const { return static_cast<int>(rows_.size()); }
    struct Entry {
        int kind = 0; // tick::Trades or tick::Marks
        int index = 0;
    };
    Entry GetEntry(int row) const;
    int FindTrade(int trade) const; // its row; -1: it has none
    char GetMark(int trade) const;  // 0: nothing is special

private:
    // Records come before the trade, in their own order.
    struct Row {
        int trade = 0;
        int record = 0;
        friend auto operator<=>(const Row&, const Row&) = default;
    };
    void Insert(Row row);

    std::vector<Row> rows_;
    std::unordered_map<int, char> marks_;
    int trades_ = 0; // that it has taken in
    int records_ = 0;
};
