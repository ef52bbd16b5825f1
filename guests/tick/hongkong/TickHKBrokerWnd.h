// Which brokers bid for a Hong Kong stock, and which ask: as columns of numbers, whose names the mouse tells, or as a
// list of numbers and names.
#pragma once

#include "resources/colors/Schemes.h"
#include "tick/hongkong/TickBATableHKDataWnd.h"

class CTickHKBrokerWnd : public CTickBATableHKDataWnd
{
public:
    static constexpr ControlId<CKYIconButton> kLayout{8998};
    enum class LayoutMode { Grid, List };

    CTickHKBrokerWnd();

    void SetLayoutMode(LayoutMode mode);

    // Of the last paint.
    struct Cell {
        CRect rect;
        BrokerRow row;
    };
    const std::vector<Cell>& GetCells() const { return cells_; }

protected:
    void RebuildRows() override;
    int CountRows() const override;
    int CountVisibleRows() const override;
    bool OnCreate() override;
    void OnPaintDraw(CDC& dc) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    int GetLineHeight() const;
    int GetColumnCount() const; // of each side
    void ShowMenu();
    void DrawSide(CDC& dc, const CRect& side, const std::vector<BrokerRow>& rows, color::Slot ground);

    std::array<std::vector<BrokerRow>, 2> rows_;
    std::vector<Cell> cells_;
    LayoutMode mode_ = LayoutMode::List;
    CKYIconButton button_;
};

// A column takes up so many rows, of which a part may be out of sight: all columns scroll together.
int CountRowsOfColumn(int rows, int visible, int columns);
