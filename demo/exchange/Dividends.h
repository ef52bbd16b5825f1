// What companies and funds earn for each share, what they pay of it, and when.
#pragma once

#include "exchange/Listing.h"

namespace house
{
bool IsCompany(const Security& security);
bool IsFund(const Security& security);
bool IsTraded(const Security& security); // in lots: no index, rate or currency

// What a company earns, owns and pays for each share. It is drawn to fit the price at the end of the last year, so it
// changes once a year.
struct ShareFacts {
    double earnings = 0; // of a year
    double assets = 0;
    double dividend = 0;
};
ShareFacts FactsOfShare(const Security& company, double priceOfLastYear);

// Parts of the price on the day before, which leave it with them.
struct Dividend {
    int day = 0;       // on which the price begins without it; 0: none
    double cash = 0;   //
    double rights = 0; // worth of the shares beside it
    double GetYield() const { return cash + rights; }
};
// The price of last year's end as a part of that on the day before.
Dividend MakeDividend(const Security& payer, int day, double lastYear);

// What it usually pays in a year, as a part of its price. By so much the price grows until then.
double GetUsualYield(const Security& payer);

// Companies and funds pay in summer, those of Hong Kong in winter too.
int GetLatestPayday(const Security& security, int today); // before today; 0: there was none
int GetNextPayday(const Security& security, int today);   // today or later; far away: it never pays
} // namespace house
