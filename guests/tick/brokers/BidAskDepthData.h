// The order book of a Hong Kong symbol, with the brokers that queue at each price. The market tells it as a row of
// numbers, in one of two forms.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

#include <array>
#include <span>
#include <vector>

class CStockAttr;
class CStockKey;
struct DataTable;

struct CBidAskDepthLevel {
    int price = kNoInt;
    int number = kNoInt; // its volume
    int extra = 0;       // its orders
    std::vector<int> queue;
    friend bool operator==(const CBidAskDepthLevel&, const CBidAskDepthLevel&) = default;
};

class CBidAskDepthData
{
public:
    enum Side { Bid, Ask };

    // False, and it is empty: no symbol of Hong Kong, no such series, or one that is cut off.
    bool Load(const CStockKey& key, int kind);
    bool Parse(const CStockAttr& symbol, int kind, std::span<const int> values);
    void Clear() { levels_ = {}; }

    // The best level first. What lies outside is missing, "--" or 0.
    const std::vector<CBidAskDepthLevel>& GetLevels(Side side) const { return levels_[side]; }
    int GetQueueCount(int level, Side side) const;
    int GetQueueEntry(int level, Side side, int index) const;
    int GetExtraValue(int level, Side side) const { return GetLevel(level, side).extra; }

private:
    class Reader;

    const CBidAskDepthLevel& GetLevel(int level, Side side) const;
    bool ParseWithPrices(Reader& values);
    bool ParseByLadder(const CStockAttr& symbol, Reader& values);

    std::array<std::vector<CBidAskDepthLevel>, 2> levels_;
};

CString FormatBrokerNumber(int broker); // "0012"
// Of infoset::HongKongBrokers, by such a text; empty when nobody has that number.
CString FindBrokerName(const DataTable& brokers, const CString& number);
