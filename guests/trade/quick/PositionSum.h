// What the open positions in a contract come to. It has no window.
#pragma once

#include "kyTrade/Order.h"

struct CPositionSum {
    int buys = 0;
    int sells = 0;
    double average = 0;
    bool IsEmpty() const { return buys == 0 && sells == 0; }

    static CPositionSum Add(const std::vector<COrder>& positions); // combinations are not among them
    // At this price, with so much money for each point. A side that comes to less than one dollar is none.
    static double GetProfit(const std::vector<COrder>& positions, double price, double perPoint);
};
