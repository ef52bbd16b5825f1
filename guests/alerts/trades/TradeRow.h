// A trade as the pane's table and ticker write it.
#pragma once

#include "RvProxy/AlertTrades.h"
#include "alerts/pane/NowCell.h"
#include "core/Time.h"
#include "kyStock/StockKey.h"

class CSymbolTableMgr;

struct CTradeRow {
    AlertTrade trade;
    std::shared_ptr<const CStockKey> key; // what the symbol is; never null
    CTime moment;                         // when it was made
    int tradingDate = 0;                  // yyyymmdd of the day that it counts for: an evening belongs to the next one

    CString GetFieldText(int field) const; // "--" where there is nothing
    NowLook GetLook(const CColorSet& colors, int field) const;
    Direction GetDirection() const;
    int GetChange() const; // kNoInt: unknown
};

// Makes rows, and looks each symbol up once.
class CTradeRowMaker
{
public:
    CTradeRow Make(const AlertTrade& trade);
    void Forget() { keys_.clear(); } // when the market's tables have changed

private:
    std::map<CString, std::shared_ptr<const CStockKey>> keys_;
};
