// One of the tables that stand side by side and show a part of the ring each.
#pragma once

#include "alerts/trades/TradeRowRing.h"
#include "draw/ListGridWnd.h"

class DUDPaneWnd;

// The pane and the ring are held by reference, so both must outlive the table.
class CTradeListColumnWnd : public CListGridWnd
{
public:
    CTradeListColumnWnd(DUDPaneWnd& pane, const CTradeRowRing& ring);
    ~CTradeListColumnWnd() override;

    void SetColumns(const std::vector<int>& fields);
    // This sets the number alone and repaints nothing.
    void SetFirstPlace(int place) { firstPlace_ = place; } // in the ring, of its top row
    int GetFirstPlace() const { return firstPlace_; }
    int MeasureCell(const CTradeRow& row, int column) const;
    // With a first place of 10, place 12 is row 2, while place 9 gives row -1, which is not in
    // this table.
    void InvalidatePlace(int place) { InvalidateRow(place - firstPlace_); }

    int GetTextHeight() const override;

protected:
    void DrawBackground(CDC& dc, const CRect& clip) override;
    void DrawCell(CDC& dc, int row, int column, const CRect& cell) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHovered({}); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    bool OnSetCursor(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    // A negative row has to be refused here, as the ring could not tell: with a first place of 10,
    // row -1 would become place 9, a valid place outside this table.
    const CTradeRow* GetRow(int row) const { return row < 0 ? nullptr : ring_.GetRow(firstPlace_ + row); }
    // The index is not checked: column must be at least 0 and below the number of fields given to
    // SetColumns.
    int GetField(int column) const { return fields_[static_cast<std::size_t>(column)]; }
    const CFontRef& GetCellFont(int field) const;
    Place FindSymbolText(CPoint at) const;
    void SetHovered(Place place);

    DUDPaneWnd& pane_;
    const CTradeRowRing& ring_;
    std::vector<int> fields_;
    int firstPlace_ = 0;
    Place hovered_;
};
