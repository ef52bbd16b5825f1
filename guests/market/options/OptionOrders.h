// Orders with several legs that begin with a click into an option chain. Nothing is sent by this.
#pragma once

#include "kyTrade/Order.h"
#include "market/options/SyntheticPrices.h"

// Both legs at one price, the premium: what a debit spread costs, or a credit spread brings. None without a price.
std::optional<COrder> MakeSpreadOrder(COptionModeData::Strategy strategy, const SpreadRow& row, double income);

struct SyntheticLegs {
    CString call;
    CString put;
    CString future;
    StrikePrices prices;
    int ratio = 1; // options for one future
};
// Call, put and future, each at the price that the other side offers. Empty unless all three have one.
OrderArray BuildSyntheticOrder(int column, const SyntheticLegs& legs);

// How many options are worth as many points as one future; 0: no whole number, or nobody knows.
int GetSyntheticRatio(const CString& future, const CString& option);
