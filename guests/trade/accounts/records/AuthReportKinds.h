// The kinds of rows in account reports.
#pragma once

#include "trade/accounts/records/AuthMatchReportRec.h"

// In percent: how far the position covers what is owed for it, at the living price. 0: nothing is.
double GetMaintenanceRatio(const CAuthDataRow& row, const CStockKey* key);

extern const AuthReportKind CMatchSortRec;        // orders by time
extern const AuthReportKind CMatchQueryRec;       // with the quotes of their products
extern const AuthReportKind CMatchTradeMergerRec; // with their fills
extern const AuthReportKind CMatchFutOptQueryRec; // of futures and options
extern const AuthReportKind CStoreQueryBruxRec;   // holdings, and how their prices have changed
extern const AuthReportKind CStoreQueryOtherRec;  // in percent
extern const AuthReportKind CFinanceQueryPreRec;
extern const AuthReportKind CFinanceDetailPreRec; // with the prices of their trades
