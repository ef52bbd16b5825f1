// The title of a symbol's page: its name, and as much of its quote as has room. Where the mouse rests on the name, a
// box appears in which another symbol can be typed.
#pragma once

#include "symbols/SymbolEditToolBar.h"
#include "tick/views/TickChildWnd.h"

struct QuoteValue;

class CTickTitleWnd : public CTickChildWnd
{
public:
    int GetTitleHeight() const;
    CString GetSymbolText() const;
    CRect GetSymbolRect() const;

    // From left to right. The least important ones go first when the title narrows.
    struct Cell {
        int field = 0; // 0: why there is no price
        CString text;
        CRect rect;
    };
    std::vector<Cell> GetCells() const;

    bool IsSymbolBarShown() const { return bar_.IsWindowVisible(); }
    CKYSymbolEditToolBar& GetSymbolBar() { return bar_; }

    void OnSymbolChanged() override;
    void OnPaneActivate(bool) override { HideSymbolBar(); }

protected:
    bool OnCreate() override;
    void OnPaintDraw(CDC& dc) override;
    void OnMouseMove(Keys, CPoint at) override;
    void OnMouseLeave() override { SetHovered(false); }
    void OnLButtonDown(Keys, CPoint at) override;
    void OnLButtonDblClk(Keys, CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    CRect GetBadgeRect() const;
    int GetSymbolLeft() const;
    int GetRoomEnd(const CStockKey& key) const; // where the alerts' mark begins
    int MeasureCell(const Cell& cell) const;
    void DrawSymbol(CDC& dc) const;
    void DrawCell(CDC& dc, CStockKey& key, const Cell& cell) const;
    void SetHovered(bool hovered);
    void ShowSymbolBar();
    void HideSymbolBar();
    bool OnSymbolTyped();

    CKYSymbolEditToolBar bar_;
    bool isHovered_ = false;
};
