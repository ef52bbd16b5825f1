// The base of all tables: columns with a header, of which the first ones may stay while the others scroll, and rows of
// one height. The rows' data is the derived window's, which draws the cells and decides what a click means.
#pragma once

#include "core/Color.h"
#include "draw/SteadyDoubleClick.h"

class CColorSet;

struct GridColumn {
    CString title;
    int width = 0;
    bool isShown = true;
    bool isText = false;   // its title stands at the left
    bool isNumber = false; // part of one tells nothing: it scrolls into sight whole, unless it has no room at all
};

// Of a table whose columns are as wide as they need and share the room that is left. Those without room wait on further
// pages.
struct ColumnFit {
    std::vector<int> widths;   // by column; 0: it is not wanted
    std::vector<int> yielding; // in this order, where the room does not suffice
    int room = 0;
    int leading = 0; // the column that every page shows
    bool sharesRoom = true;
};

// What the mouse did, to the parent. The grid changes nothing by itself: the parent has more than one, or must ask.
inline constexpr Message<void(int column)> LGN_HEADERCLICK{8063};
inline constexpr Message<void(bool begins)> LGN_RESIZETRACK{8064};
inline constexpr Message<void(int row)> LGN_CELLCLICK{8065}; // -1 beside all rows
inline constexpr Message<void(int column, int width)> LGN_COLUMNRESIZED{8066};
inline constexpr Message<void(int column)> LGN_BORDERDBLCLK{8067};
inline constexpr Message<void(int column, int to)> LGN_COLUMNDRAGGED{8068}; // onto another column's title

class CListGridWnd : public CSteadyDoubleClick<CWnd>
{
public:
    static constexpr int kMaxColumns = 200;
    static constexpr int kMinWidth = 10;

    // The colours must outlive the window.
    explicit CListGridWnd(const CColorSet& colors);
    ~CListGridWnd() override;
    bool Create(CWnd& parent, const CRect& rect, int id);

    // --- Columns. An operation with a wrong index changes nothing and answers false.
    bool AddColumn(const GridColumn& column);
    void ClearColumns();
    int GetColumnCount() const { return static_cast<int>(columns_.size()); }
    const GridColumn& GetColumn(int column) const { return columns_[column]; }
    bool SetColumnWidth(int column, int width); // at least kMinWidth
    bool SetColumnTitle(int column, const CString& title);
    bool MoveColumn(int column, int to); // never between those that stay and those that scroll
    void SetFixedColumnCount(int count); // the first ones, which stay; the very first alone where numbers need the room
    int GetFixedColumnCount() const { return fixedCount_; }
    void FitColumns(ColumnFit fit);
    void SetLastColumnStays(bool stays); // it too, at the right edge, while not all have room
    int GetLastScrollColumn() const;

    // Pages through the others, as the commands for it do. False: there is nothing more on that side.
    enum class Page { Left, Right };
    bool ScrollColumns(Page page);
    void SetFirstScrollColumn(int column);
    int GetFirstScrollColumn() const { return firstScrolled_; }
    bool IsShifted() const { return hidden_ > 0 || firstScrolled_ > fixedCount_; }

    void ShowHeader(bool isShown);
    void SetColumnResizable(bool isResizable) { isResizable_ = isResizable; }

    // By which column the rows are sorted, for its title; none: -1.
    enum class SortOrder { Descending, Ascending };
    void SetSortMark(int column, SortOrder order = SortOrder::Descending);

    // The row with the cursor; none: -1. Only the two rows that it concerns are drawn again.
    void SetCursorRow(int row);
    int GetCursorRow() const { return cursorRow_; }

    // --- Places. What is not shown has none: an empty rectangle, a row or column of -1.
    int GetVisibleRowCount() const;
    CRect GetRowRect(int row) const;
    CRect GetCellRect(int row, int column) const;
    CRect GetHeaderCellRect(int column) const;
    struct Place {
        int row = -1;
        int column = -1;
        friend bool operator==(const Place&, const Place&) = default;
    };
    Place HitTestCell(CPoint at) const;
    int HitTestHeader(CPoint at) const;
    int HitTestColumnBorder(CPoint at) const; // the column at its left

    // --- What must be drawn again.
    void InvalidateCell(int row, int column) { InvalidatePlace(GetCellRect(row, column)); }
    void InvalidateRow(int row) { InvalidatePlace(GetRowRect(row)); }
    void InvalidateColumn(int column);
    void InvalidateHeader();

    virtual int GetTextHeight() const; // of the window's font, unless overridden
    int GetHeaderHeight() const;
    int GetRowHeight() const;

protected:
    virtual void DrawCell(CDC& dc, int row, int column, const CRect& cell) = 0;
    virtual void DrawHeaderCell(CDC& dc, int column, const CRect& cell);
    // The cell under the mouse, for those that mark it. Only the two cells that it concerns are drawn again.
    void SetHovered(Place place);
    bool IsHovered(int row, int column) const { return hovered_ == Place{row, column}; }
    virtual COLORREF GetTitleColor(int column) const;
    virtual COLORREF GetSortMarkColor() const;
    virtual void DrawBackground(CDC& dc, const CRect& clip); // where no cells are
    int MeasureHeaderCell(int titleWidth) const;             // with room for the mark of sorting
    const CColorSet& GetColors() const { return colors_; }

    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnSize(CSize size) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    bool OnSetCursor(CPoint at) override;
    void OnCancelMode() override;
    void OnCaptureLost() override;
    void OnKeyDown(Key key) override;

private:
    // Of a column within the window; empty when it is not visible.
    struct Span {
        int left = 0;
        int right = 0;
        bool isWhole = false; // its right border is there too
        bool IsEmpty() const { return right <= left; }
    };

    void Layout();
    void Relayout();
    void MakeRoomForNumbers();
    void BringNumberIntoSight();
    int GetStayingWidth() const; // of the last column, at the right edge
    void ShowColumnPage();
    int GetWidth(int column) const;
    bool IsColumn(int column) const { return column >= 0 && column < GetColumnCount(); }
    void InvalidatePlace(const CRect& place);
    void DrawTrackLine(std::optional<int> x);
    void EndResize(int x);

    const CColorSet& colors_;
    std::vector<GridColumn> columns_;
    std::vector<Span> spans_;
    int usualFixedCount_ = 0;
    int fixedCount_ = 0; // at this size
    int cutOff_ = 0;     // from the first one
    bool lastStays_ = false;
    int scrollStart_ = 0;   // the right edge of those that stay
    int firstScrolled_ = 0; // of the others
    int hidden_ = 0;        // so much of it lies under those that stay
    bool isHis_ = false;    // he has shifted them, and they stay so
    ColumnFit fit_;         // without widths columns scroll
    int columnPage_ = 0;
    bool hasNextPage_ = false;
    bool hasHeader_ = true;
    bool isResizable_ = true;
    int sortColumn_ = -1;
    SortOrder sortOrder_ = SortOrder::Descending;
    int cursorRow_ = -1;
    Place hovered_;

    // At most one of them at a time.
    int resized_ = -1;
    int pressed_ = -1;
    std::optional<int> trackX_; // of the line that is on the screen
};

// Control with an arrow brings further columns of the table that takes this command. False: it is another key.
bool ShiftColumnsByKey(CWnd& target, const Key& key);
