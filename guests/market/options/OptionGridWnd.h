// One side of an option chain. The grid holds no rows: it asks its owner what stands in each cell, so the same chain
// can lie on its side. A price that is double-clicked becomes an order.
#pragma once

#include "core/Missing.h"
#include "draw/ListGridWnd.h"
#include "resources/colors/Schemes.h"

class CModeFontSet;
class COptionGridWnd;
class CQuoteFieldItem;
struct QuoteFieldCell;

// A field of a series' quote, or a text that the chain has reckoned.
struct OptionCell {
    int field = 0; // of the quote, or a column of the chain's own
    const CQuoteFieldItem* item = nullptr;
    const QuoteFieldCell* quote = nullptr;
    CString text;
    color::Slot color = color::Text;
    std::int64_t changedAt = 0; // by GetTickCount; 0 never
    bool isChanged = false;     // since it was last drawn

    bool IsEmpty() const { return !quote && text.empty(); }
    const CString& GetText() const;
    std::int64_t GetCueTime() const;
};

class IOptionGridOwner
{
public:
    virtual const CModeFontSet& GetOptionFonts() const = 0;
    virtual OptionCell GetOptionCell(const COptionGridWnd& grid, int line, int column) const = 0;
    virtual bool HasOptionLine(int line) const = 0;
    // What a double click does on a price that the chain has reckoned: an order for what stands there now. Null: none
    // can begin there.
    virtual std::function<void()> MakeOwnOrder(const COptionGridWnd& grid, int line, int column) = 0;

protected:
    ~IOptionGridOwner() = default;
};

class COptionGridWnd : public CListGridWnd
{
public:
    // Both must outlive the window.
    COptionGridWnd(IOptionGridOwner& owner, const CColorSet& colors);
    ~COptionGridWnd() override;

    void SetGridColumns(const std::vector<CString>& titles, const std::vector<int>& widths);
    std::vector<int> GetCurrentWidths() const;
    int GetColumnsWidth() const; // of all of them
    CString GetCellText(int line, int column) const;

    void RedrawChangedCells(); // those whose value or light is another one than they show
    int GetTextHeight() const override;

protected:
    virtual bool TakesQuoteOrders() const { return true; }
    void DrawBackground(CDC& dc, const CRect& clip) override;
    void DrawHeaderCell(CDC& dc, int column, const CRect& cell) override;
    void DrawCell(CDC& dc, int line, int column, const CRect& cell) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    bool OnSetCursor(CPoint at) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHoveredTitle(-1); }

private:
    OptionCell FindPricedCell(Place place) const; // empty: nothing can be ordered there
    void SetHoveredTitle(int column);
    bool& GetLitMark(int line, int column);

    IOptionGridOwner& owner_;
    std::unordered_map<int, bool> lit_; // cells as they are drawn, by line and column
    int hoveredTitle_ = -1;
};

// The rows of an even and an odd line, also where the chain draws them itself.
COLORREF GetOptionRowGround(const CColorSet& colors, int line);
