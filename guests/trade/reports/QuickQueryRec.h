// The one record that stands for all rows of a list in its report: it asks the list for each cell that is drawn.
#pragma once

#include "kyReport/StockTradeRec.h"
#include "kyReportBase/ReportHeader.h"
#include "trade/reports/QuickQueryList.h"

class CQuickQueryRec : public CStockTradeRec
{
public:
    enum class Decimals { All, AsNeeded };
    CQuickQueryRec(const CQuickQueryList& list, Decimals prices); // the list must outlive the report's rows

    // The titles of these columns of the list, from left to right.
    static std::vector<KyroFieldReport> MakeHeader(const QuickQuery& query, std::span<const int> columns);

    void PrepareItem(const ReportCell& cell) const; // for RN_BEFOREDRAW

    CString GetItemString(const ReportCell& cell) override;
    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;

private:
    const CQuickQueryList& list_;
};
