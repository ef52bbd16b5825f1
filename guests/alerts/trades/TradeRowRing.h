// The trades that a table shows, in the order of their time. It is written from the top to the bottom and again from
// the top, so that nothing that the customer reads moves; an empty place follows the newest trade. Only one that comes
// late moves the newer ones on by a place. Earlier ones are kept for when the table grows.
#pragma once

#include "alerts/trades/TradeRow.h"

class CTradeRowRing
{
public:
    void SetCapacity(int places); // lays the newest trades out from the top, the oldest first
    int GetCapacity() const { return capacity_; }
    int Add(CTradeRow row); // how many rows are new or have moved, from the newest on back. 0: it is too old
    bool RemoveOutdated(const CTradeRow& news); // its symbol's trades of another day, and those that count more

    bool Has(const CTradeRow& row) const;
    const CTradeRow* GetRow(int place) const; // null: it is empty
    int GetNewest() const { return newest_; } // -1: none
    std::vector<CTradeRow> GetRows() const;   // those that have a place, the oldest first

private:
    int GetShownCount() const;

    std::deque<CTradeRow> rows_; // the oldest first
    int capacity_ = 0;
    int newest_ = -1;
};
