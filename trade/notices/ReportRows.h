// The pushed rows of one account as events of its orders, each once, however often its row comes.
#pragma once

#include "LmProxy2/Queries.h"
#include "kyTrade/Order.h"

#include <set>

// "20261228093000". Orders have their times as the exchange's clock shows them, wherever the customer is.
CTime ReadWallClock(const CString& digits);

class CReportRows
{
public:
    // What the row tells, with MatchVol and CancelVol as they are after it; none when that is known already. A row
    // that can't be read, or tells of no order, is a report without flags. The row is in UTF-8.
    std::optional<COrder> Read(const CString& row);

    // A row does not tell all of an order; the server's list does, but may be ahead of it.
    static void Complete(COrder& report, const ITSResultQueryOrder& orders);

private:
    struct Progress {
        int ordered = 0;
        int filled = 0;
        int cancelled = 0;
    };

    std::set<CString> known_;
    std::map<CString, Progress> orders_; // by their ids
};
