// What was traded today at each price and what is ordered there, the highest price first.
#pragma once

#include "draw/SteadyDoubleClick.h"
#include "panes/QuickOrder.h"
#include "tick/prices/TradedPrices.h"
#include "tick/rows/TickRowsWnd.h"

// Rows are built when data comes and painted later, so the two are kept apart: rows_ is what is
// listed now, hotSpots_ what the user last saw.
class CPVHAnalysisWnd : public CSteadyDoubleClick<CCenteredRowsWnd>
{
public:
    // Also the index into Widths, and the order of painting. Which columns go first in a narrow
    // window is decided by kPriorities instead.
    enum Column { Price, Ordered, Traded, Bar, Share, Trades, Average, kColumns }; // from the left

    const std::vector<PriceRow>& GetRows() const { return rows_; }
    CString GetCellText(Column column, const PriceRow& row) const;
    // Points into hotSpots_, so it is valid only until the next paint.
    const PriceRow* HitTestPrice(CPoint at) const; // null: there is no price

    bool IsViewAvailable() const override;
    void OnSymbolChanged() override;
    void OnDataReload() override { OnSymbolChanged(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    int CountRows() const override { return static_cast<int>(rows_.size()); }
    int CountVisibleRows() const override;
    int GetCentralRow() const override;
    void ShowNews() override;
    void OnPaintDraw(CDC& dc) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    bool OnSetCursor(CPoint at) override;

private:
    using Widths = std::array<int, kColumns>;

    // Adds the new trades to prices_ and replaces rows_ as a whole.
    void ListRows();
    std::span<const PriceRow> GetVisibleRows() const;
    bool ShowsOrders() const;
    Widths CalcColumns() const; // 0: it has no room
    void DrawPrice(CDC& dc, const CRect& cell, const PriceRow& row);
    void DrawBar(CDC& dc, const CRect& cell, const PriceRow& row, double scale) const;
    COLORREF GetPriceInk(const PriceRow& row) const;
    bool QuickOrderAt(const PriceRow& row, QuickOrder use);

    CTradedPrices prices_;
    std::vector<PriceRow> rows_;
    std::vector<std::pair<CRect, PriceRow>> hotSpots_; // of the last paint
    // Set when the tick list has changed; the next ShowNews then collects all trades again.
    bool isStale_ = false;
};
