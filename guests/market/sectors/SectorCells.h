// The cells of the table of sectors, and what the mouse does on them.
#pragma once

#include "draw/Fonts.h"
#include "market/sectors/SectorGridWnd.h"

// The grid inside CSectorGridWnd. It holds references to the pane and the table, so both must
// outlive it. The table also uses its margin, mark and fonts to work out column widths, so a
// change in how cells are painted has to fit those measurements.
class CSectorCells : public CListGridWnd
{
public:
    static constexpr int kMargin = 3;
    static constexpr const char* kActiveMark = ">>";

    CSectorCells(CSectorPaneWnd& pane, const CSectorGridWnd& table);

    // Row height follows the font of the names, even though the other columns are written in the
    // font for digits.
    int GetTextHeight() const override { return GetFontOf(CSectorList::kName).GetHeight() + 1; }
    const CFontRef& GetFontOf(int column) const;

protected:
    void DrawBackground(CDC& dc, const CRect& clip) override;
    void DrawCell(CDC& dc, int line, int column, const CRect& cell) override;
    void OnMouseMove(Keys, CPoint at) override { SetHovered(FindName(at)); }
    void OnMouseLeave() override { SetHovered(-1); }
    bool OnSetCursor(CPoint at) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    const SectorRow* GetRow(int line) const;
    int FindName(CPoint at) const; // the line whose name lies there, or -1
    void SetHovered(int line);
    COLORREF GetInk(const SectorRow& row, int column) const;
    void DrawName(CDC& dc, const SectorRow& row, const CRect& cell, bool isHovered);
    void DrawBar(CDC& dc, const SectorRow& row, const CRect& cell);

    CSectorPaneWnd& pane_;
    const CSectorGridWnd& table_;
    // A line on the screen, not a row of the list; -1 while no name is hovered.
    int hovered_ = -1;
};
