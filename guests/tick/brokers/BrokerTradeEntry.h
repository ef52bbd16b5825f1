// The brokers that bid and ask for an emerging stock or a bond.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

#include <vector>

class CStockAttr;
class CStockKey;
struct DataTable;

struct CBrokerTradeEntry {
    CString id;
    CString name;      // its id where the market tells none
    CString shortName; // at most four Chinese characters
    CString extra1;    // of the brokers of emerging stocks
    CString extra2;
    double volume = 0;
    int price = kNoInt;

    void FillNames(const DataTable& brokers);
    CString GetVolumeText(const CStockAttr& symbol) const;
    CString GetPriceText(const CStockAttr& symbol) const; // empty without one
};

struct BrokerLists {
    static constexpr int kMost = 20;
    std::vector<CBrokerTradeEntry> buyers;
    std::vector<CBrokerTradeEntry> sellers;
};

// Of the series tick::Brokers. The names may follow with RvCode::InfoDataChange.
BrokerLists LoadBrokerLists(const CStockKey& key);
