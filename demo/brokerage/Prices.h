// Where the brokerage learns what a stock costs. The market fills it.
#pragma once

#include "core/Text.h"

// In hundredths of a dollar; 0 where nobody offers.
struct StockPrices {
    CString name;
    int lotSize = 1000;
    std::int64_t reference = 0; // the last day's close
    std::int64_t highest = 0;   // today's limits
    std::int64_t lowest = 0;
    std::int64_t last = 0;
    std::int64_t bid = 0;
    std::int64_t ask = 0;
};

class IPrices
{
public:
    virtual ~IPrices() = default;
    virtual bool GetPrices(const CString& stockId, StockPrices& prices) = 0; // false for an unknown stock
    virtual bool IsOpen() = 0;                                               // whether orders are taken
};
