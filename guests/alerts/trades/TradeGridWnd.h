// A table with a trade in each row, whose symbol leads to all that is known of it.
#pragma once

#include "alerts/trades/TradeRow.h"
#include "draw/ListGridWnd.h"

class CNowPaneWnd;

class CTradeGridWnd : public CListGridWnd
{
public:
    explicit CTradeGridWnd(CNowPaneWnd& pane);
    ~CTradeGridWnd() override;

    int GetField(int column) const { return fields_[static_cast<std::size_t>(column)]; }
    int GetTextHeight() const override;

protected:
    virtual const CTradeRow* GetRow(int row) const = 0; // null: that row is empty
    virtual CString GetText(const CTradeRow& row, int column) const;
    virtual NowCell GetCell(const CTradeRow& row, int column) const;
    const CFontRef& GetCellFont(int field) const;
    int MeasureCell(const CTradeRow& row, int column) const;
    void SetFields(std::vector<int> fields) { fields_ = std::move(fields); } // those of the columns
    void ForgetHovered() { SetHovered({}); }

    void DrawCell(CDC& dc, int row, int column, const CRect& cell) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHovered({}); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    bool OnSetCursor(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;

    CNowPaneWnd& pane_;

private:
    Place FindSymbolText(CPoint at) const;

    std::vector<int> fields_;
};
