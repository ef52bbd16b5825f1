// Traded volume by price as a table, in as many pairs of columns as the view is wide.
#pragma once

#include "tick/prices/TickPVHWnd.h"

class CTickPVHTableWnd : public CTickPVHWnd
{
protected:
    void DrawSessions(CDC& dc, CStockKey& key) override;
    int CountVisibleRows() const override;
    int GetCentralRow() const override { return GetPlaceOf(FindLastPriceRow()); }
    virtual int GetPlaceOf(int session) const { return CountRows() - 1 - session; } // the highest price first

private:
    struct Metrics {
        int price = 0; // widths
        int volume = 0;
        int gap = 0;
        int groups = 1;
        int rows = 0; // of each
    };
    Metrics CalcTableMetrics() const;
    void DrawTableRow(CDC& dc, const CRect& price, const CRect& volume, const CStockKey& key, const CSession& row);
};

// The same with the largest volume first.
class CTickPVHTableWnd1 : public CTickPVHTableWnd
{
protected:
    SessionOrder GetOrder() const override { return SessionOrder::Volume; }
    int GetPlaceOf(int session) const override { return session; }
};
