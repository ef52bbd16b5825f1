// The base of the views that show a symbol's quote in cells: as labels beside values, and as its order book.
#pragma once

#include "RvProxy/Fields.h"
#include "draw/QuoteCell.h"
#include "draw/SteadyDoubleClick.h"
#include "tick/views/TickChildWnd.h"

// Where the market tells an order book: the first level of each, the sums, and a delay of the matching.
struct BookFields {
    IntField bidPrice = field::BidPrice;
    IntField bidVolume = field::BidVolume;
    IntField askPrice = field::AskPrice;
    IntField askVolume = field::AskVolume;
    IntField bidSum = field::TotalBidVolume;
    IntField askSum = field::TotalAskVolume;
    IntField delay = field::MatchDelayed;
};

class CTickFieldWnd : public CSteadyDoubleClick<CTickChildWnd>
{
public:
    // Without a symbol, or where there is none, the label is empty and the value is missing.
    virtual CString GetFieldLabel(int field) const;
    virtual int GetFieldValueText(int field, CString& text) const;

    // Of the last paint.
    struct Cell {
        int field = 0;
        CRect rect;
        CString text;
        int value = 0;
    };
    const std::vector<Cell>& GetCells() const { return cells_; }
    const Cell* HitTest(CPoint at) const; // null where none of the current symbol stands

    void OnShowView(bool shown) override;
    void OnSettingsChanged() override;

protected:
    CRect GetFieldArea() const { return GetClientRect().Inflate(-3, -1); }
    // Only with a symbol.
    virtual void DrawAll(CDC& dc, const CRect& area, CStockKey& key) = 0;
    virtual COLORREF GetFieldColor(int field, int value) const;
    void DrawFieldValue(CDC& dc, const CRect& cell, int field);
    virtual void DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const;
    void DrawFieldLabel(CDC& dc, const CRect& cell, int field, unsigned align) const;

    // --- The order book.
    struct BookRule {
        int gap;       // between the columns, at least
        int barSpace;  // between a bar and its price
        int barPrices; // a bar is so many prices long,
        int leastBar;  // and there are none without so much room
    };
    static constexpr BookRule kTightBook{.gap = 10, .barSpace = 10, .barPrices = 2, .leastBar = 20};
    // Bids at the left and asks at the right, under a row with their sums. Rows outside the clip are left out.
    void DrawBook(CDC& dc, const CRect& area, const CRect& clip, int levels, const BookRule& rule,
                  const BookFields& book = {});

    struct BookWidths {
        int volume = 0;
        int price = 0;
        int mostVolume = 0; // among the levels; 0: there are no bars
    };
    BookWidths MeasureBook(int levels, const BookFields& book = {});
    enum class Side { Bid, Ask };
    void DrawLevelVolume(CDC& dc, const CRect& cell, int field);
    void DrawLevelBar(CDC& dc, const CRect& cell, Side side, int volumeField, int mostVolume) const;

    virtual int GetOrderField(int field) const { return field; } // as which a price of it is ordered
    std::function<void()> MakeDoubleClick(CPoint at) override;
    void OnPaintDraw(CDC& dc) override;
    bool OnSetCursor(CPoint at) override;

private:
    // What an order begins with.
    struct OrderPlace {
        int field = 0;
        std::optional<double> price; // none: the market's
    };
    std::optional<OrderPlace> FindOrderPlace(CPoint at) const;
    void DrawBookTitle(CDC& dc, const CRect& cell, int field, const BookFields& book) const;

    std::vector<Cell> cells_;
    CString paintedSymbol_;
    int widestVolume_ = 0; // of the symbol so far: the columns of its book stand still
    CString measuredSymbol_;
};
