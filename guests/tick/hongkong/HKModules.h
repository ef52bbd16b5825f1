// The views of other symbols' pages as the Hong Kong page shows them. They are found by their records.
#pragma once

#include "tick/hongkong/HKModule.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/news/TickNewsWnd.h"
#include "tick/orders/TickBATableWnd.h"
#include "tick/prices/TickPVHTableWnd.h"
#include "tick/prices/TickRSInfoWnd.h"
#include "tick/trades/DUDBaseWnd.h"
#include "tick/views/TickQuoteWnd.h"

// For whoever makes it by its class name: the page itself has CTickBidAskWnd.
class CTickBATableHKModuleWnd : public CTickBATableWnd
{
};

class CTickRSInfoHKModuleWnd : public CHKModuleOf<CTickRSInfoWnd>
{
};

class CTickHKModulePVHTableWnd1 : public CHKModuleOf<CTickPVHTableWnd1>
{
protected:
    CString GetDataNotice(const CStockKey&) const override { return {}; } // its rows stay after the close
};

class CTickNewsHKModuleWnd : public CHKModuleOf<CTickNewsWnd>
{
protected:
    void OnSize(CSize) override { GetHeadlineView().MoveWindow(GetClientRect().Inflate(-2, -1)); }
};

// How much was traded at the bid and at the ask: a bar above the shares.
class CTickQuoteHKModuleWnd : public CHKModuleOf<CTickQuoteWnd>
{
protected:
    QuoteLayout GetLayout(const CStockKey&) const override { return {.hasBar = true}; }
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
};

// The trades without the best prices, under a row that shows where the last ones went.
class CTickTSHKModuleWnd : public CHKModuleOf<DUDBaseWnd>
{
public:
    std::vector<int> GetColumns() const override;
    CString GetColumnTitle(int) const override { return {}; }
    CString GetTickText(int row, int field) const override;

protected:
    void DrawList(CDC& dc) override;
};

// Prices and volumes over the sessions of the day, and what the stock is compared with.
class CTickChartHKModuleWnd : public CTickChartWnd
{
protected:
    TickChartOptions GetOptions() const override;
};
