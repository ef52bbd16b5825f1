// The trades that a table shows, in the order of their time. It is written from the top to the bottom and again from
// the top, so that nothing that the customer reads moves; an empty place follows the newest trade. Only one that comes
// late moves the newer ones on by a place.
#pragma once

#include "alerts/trades/TradeRow.h"

class CTradeRowRing
{
public:
    void SetCapacity(int places); // keeps the newest trades, laid out from the top, the oldest first
    int GetCapacity() const { return static_cast<int>(places_.size()); }
    int Add(CTradeRow row); // how many rows are new or have moved, from the newest on back. 0: it is too old
    bool Remove(std::string_view symbol, int total); // all of its trades that count more
    void Clear();

    bool Has(const AlertTrade& trade) const;
    const CTradeRow* GetRow(int place) const; // null: it is empty
    int GetNewest() const { return newest_; } // -1: none
    std::vector<CTradeRow> GetRows() const;   // the oldest first

private:
    bool LeavesGap() const { return GetCapacity() > 3; }
    void Fill(std::vector<CTradeRow> rows);

    std::vector<std::optional<CTradeRow>> places_;
    int next_ = 0;
    int newest_ = -1;
};
