// A row of a ladder: buttons and texts in the order of its columns. It has no order; the ladder writes what it shows.
#pragma once

#include "kyReport/StockTradeRec.h"
#include "trade/ladder/LadderLayout.h"

class CQuickTradeRec : public CStockTradeRec
{
public:
    explicit CQuickTradeRec(const LadderLayout& layout);
    void GetItemMetrics(const ReportCell&, ReportMetrics&) override {}
};

class CQuickTradeRec5 : public CQuickTradeRec
{
public:
    CQuickTradeRec5() : CQuickTradeRec(kLadder5) {}
};

class CQuickTradeRec3 : public CQuickTradeRec // of the third ladder and the fourth
{
public:
    using CQuickTradeRec::CQuickTradeRec;
};
