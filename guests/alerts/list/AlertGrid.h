// The table of alerts: a row for each, or for each symbol. Which rows there are is its parent's matter.
#pragma once

#include "alerts/list/AlertRows.h"
#include "alerts/pane/NowCell.h"
#include "draw/ListGridWnd.h"

class CFontRef;
class DUDPaneWnd;

class CAlertGrid : public CListGridWnd
{
public:
    static constexpr ControlId<CAlertGrid> kId{9037};

    explicit CAlertGrid(DUDPaneWnd& pane);
    ~CAlertGrid() override;

    void SetColumns(std::vector<int> fields); // their fields
    int GetField(int column) const { return column < 0 ? 0 : fields_[static_cast<std::size_t>(column)]; }
    int FindColumn(int field) const; // -1: none
    void FitColumns();               // to titles and rows; those that the customer has sized stay
    void FitColumn(int column);

    void SetRows(std::vector<SymbolAlert> rows);
    const std::vector<SymbolAlert>& GetRows() const { return rows_; }
    void SetTopRow(int row);
    int GetTopRow() const { return top_; }
    void ShowMarks(AlertSide side) { marks_ = side; } // beside the names, in the view by symbol
    void HideMarks() { marks_.reset(); }
    CAlertCells& GetCells() { return cells_; }

    int GetTextHeight() const override;

protected:
    void OnDestroy() override;
    void DrawBackground(CDC& dc, const CRect& clip) override;
    void DrawCell(CDC& dc, int row, int column, const CRect& cell) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHovered({}); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    bool OnSetCursor(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    SymbolAlert GetAlert(int row) const; // of the visible ones; null: none
    const CFontRef& GetCellFont(int field) const;
    int GetNameWidth(int field, int width) const;
    int MeasureCell(const ZelkSymbolAlertCenterDataItem& item, int field);
    NowLook GetLook(const ZelkSymbolAlertCenterDataItem& item, int field, const AlertCell& cell);
    Place FindText(CPoint at); // the cell whose text lies there

    DUDPaneWnd& pane_;
    CAlertCells cells_;
    std::vector<int> fields_;
    std::vector<SymbolAlert> rows_;
    int top_ = 0;
    std::optional<AlertSide> marks_;
};

// The customer looks for more of this: a symbol, or an alert by its name.
inline constexpr Message<void(AlertView::Filter kind, const CString& text)> AGN_FILTER{8070};
