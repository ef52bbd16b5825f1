// What an account holds of one thing, and what the day has done to it.
#pragma once

#include "brokerage/endpoints/Question.h"

namespace brokerage
{
// Shares or contracts.
struct Movements {
    int held = 0;      // now; less than 0: sold
    int buyOrders = 0; // filled or still working
    int bought = 0;
    int sellOrders = 0;
    int sold = 0;

    int GetYesterday() const { return held - bought + sold; }
    Movements& operator+=(const Movements& other);
};

struct Holding {
    Instrument instrument;
    std::map<Credit, Movements> lots;
    Movements oddLots; // of cash; the shares that fill no lot are held here

    Movements Get(Credit credit) const;
};

CString WriteAveragePrice(const Position& position);

// By code: all that is held or was ordered today.
std::map<CString, Holding> GetHoldings(const Question& question);
} // namespace brokerage
