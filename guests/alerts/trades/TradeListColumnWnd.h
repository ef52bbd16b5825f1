// One of the tables that stand side by side and show a part of the ring each.
#pragma once

#include "alerts/trades/TradeGridWnd.h"
#include "alerts/trades/TradeRowRing.h"

class DUDPaneWnd;

class CTradeListColumnWnd final : public CTradeGridWnd
{
public:
    CTradeListColumnWnd(DUDPaneWnd& pane, const CTradeRowRing& ring);

    void SetColumns(const std::vector<int>& fields, bool hasMarks); // beside a change
    void SetFirstPlace(int place) { firstPlace_ = place; }          // in the ring, of its top row
    void InvalidatePlace(int place) { InvalidateRow(place - firstPlace_); }
    using CTradeGridWnd::MeasureCell;

protected:
    const CTradeRow* GetRow(int row) const override { return row < 0 ? nullptr : ring_.GetRow(firstPlace_ + row); }
    NowCell GetCell(const CTradeRow& row, int column) const override;
    void DrawBackground(CDC& dc, const CRect& clip) override;

private:
    const CTradeRowRing& ring_;
    bool hasMarks_ = true;
    int firstPlace_ = 0;
};
