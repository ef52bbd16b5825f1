// The pushed rows of one account as events of its orders, each once, however often its row comes.
#pragma once

#include "LmProxy2/Queries.h"
#include "kyTrade/Order.h"

#include <set>

// "20261228093000". Orders have their times as the exchange's clock shows them, wherever the customer is.
CTime ReadWallClock(const CString& digits);

// Rows of one second differ by their number among those of the day.
struct RowPlace {
    CTime time; // none: it can't be read
    int number = 0;
    friend auto operator<=>(const RowPlace&, const RowPlace&) = default;
};

// A login brings the whole day, of which he is told next to nothing: the report itself is made when it is wanted.
struct ReportRow {
    struct Volumes {
        int ordered = 0;
        int filled = 0;
        int cancelled = 0;
    };
    CString text; // in UTF-8
    RowPlace place;
    CString id; // of its order
    Lm_TT kind = Lm_TT::None;
    Volumes order; // as they are after it
};

class CReportRows
{
public:
    std::optional<ReportRow> Read(const CString& text); // none: what it tells is known already

    // A row that can't be read, or tells of no order, is a report without flags.
    static COrder MakeReport(const ReportRow& row);

    // A row does not tell all of an order; the server's list does, but may be ahead of it.
    static void Complete(std::vector<COrder>& reports, const ITSResultQueryOrder& orders);

private:
    std::set<CString> known_;
    std::map<CString, ReportRow::Volumes> orders_; // by their ids
};
