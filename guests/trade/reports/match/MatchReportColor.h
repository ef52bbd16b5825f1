// The colors of a report's fields, in each of the six color schemes.
#pragma once

#include "core/Color.h"
#include "trade/reports/match/MatchReportRec.h"

class CMatchReportColor
{
public:
    enum Column { Query, Time, OrderNo, Account, Event, Product, Kind, Price, Quantity };

    void SetColorSetKind(int kind) { kind_ = kind; }
    COLORREF GetCellColor(int column, int side) const; // black for what is none

private:
    int kind_ = -1;
};
