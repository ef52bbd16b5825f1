// What the house market tells of earlier days beside their bars: dividends, prices adjusted for them, and the figures
// of RvProxy/IndicatorData.h. Most figures are made up, but they hang on the symbol's own days and are the same each
// time.
#pragma once

#include "exchange/Model.h"

#include "RvProxy/RvTypes.h"

namespace house
{
// All up to the trading day before `today`, the oldest first.
DataTable ListDividends(const Model& model, int security, int today);
std::vector<KYHistData> AdjustDays(const Model& model, int security, std::vector<KYHistData> days); // empty: no need
std::vector<TAData> ListFigures(const Model& model, int security, int today, int type, const CString& parameter,
                                int from = FirstDay());

// How many days in a row, up to the one before `today`, foreign investors bought more than they sold; below zero: they
// sold more. Of the last month.
int CountForeignDays(const Model& model, int security, int today);

double GetCash(const Model& model, int security, const Dividend& dividend); // in money

// Of a future or an option at the end of that trading day. The contract is as it was then.
int CountOpen(const Security& contract, int day);
struct Interest {
    int contracts = 0;
    int change = 0; // since the day before
};
Interest GetOpenInterest(const Model& model, int security, int day);

// The tables from which the customer picks a figure; empty for all other sets.
DataTable ListFigureNames(int set);
} // namespace house
