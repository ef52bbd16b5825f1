// A few columns of quotes for some symbols: what is derived from a page's symbol, or compared with it. It is a grid of
// the quote table with rows, a cursor and a scroll bar of its own. A click on a name gives the symbol to the page.
#pragma once

#include "draw/Fonts.h"
#include "kyUI/FlatControls.h"
#include "quote/QuoteFieldEngine.h"
#include "quote/QuoteGridWnd.h"

// To the parent: the rows are sorted otherwise, the cursor is on another one, or another one is at the top.
inline constexpr Message<void()> SGN_SORTED{7581};
inline constexpr Message<void()> SGN_SELECTED{7582};
inline constexpr Message<void()> SGN_SCROLLED{7583};

class CSymbolGridWnd : public CWnd, private IQuoteGridOwner
{
public:
    static constexpr ControlId<CQuoteGridWnd> kGrid{7580};
    static constexpr ControlId<CFlatScrollbar> kScrollBar{9109};

    CSymbolGridWnd();
    ~CSymbolGridWnd() override;
    bool Create(CWnd& parent, int id, const CRect& rect = {});

    // --- What it shows. Columns are as wide as their texts need, and share the room that is left.
    struct Column {
        int field = 0;
        CString title;       // empty: the field's name
        int dispensable = 0; // where the room does not suffice, the highest go first; 0 never does
    };
    void SetupColumns(std::vector<Column> columns);
    void SetSymbolIds(std::vector<CString> symbols); // and subscribes them; the cursor stays on its symbol
    void SetFonts(const CModeData& settings);
    void OnDataNotify(const RvNotify& notify); // with every WM_RVNOTIFY
    void OnColorSetChanged();

    // --- Its order. Rows stay where they are while prices move, until it is sorted again or a first value comes.
    void SetSortState(int column, SortState state);
    int GetSortColumn() const { return sortColumn_; } // -1: none
    SortState GetSortState() const { return sortState_; }
    void Resort();
    std::vector<CString> GetSortedSymbols() const;

    // --- Its cursor, and the rows in sight.
    CString GetSelectedSymbol() const; // empty without rows
    int GetSelRow() const;
    void SelectRow(int row);
    void FollowTop() { followsTop_ = true; } // the cursor is on whatever stands first, until somebody moves it
    void SetTopRow(int row);
    int GetTopRow() const { return grid_->GetFirstRow(); }
    CQuoteGridWnd& GetGrid() const { return *grid_; }

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnEraseBkgnd(CDC&) override {}
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;

private:
    const CQuoteModeData& GetQuoteSettings() const override { return look_; }
    const CModeFontSet& GetQuoteFonts() const override { return fonts_; }
    CQuoteFieldEngine& GetFieldEngine() override { return engine_; }
    int GetGridRowCount() const override { return static_cast<int>(order_.size()); }
    QuoteGridRow GetGridRow(int row) const override { return {order_[row]}; }
    void LinkRowSymbol(int row, const CString& symbol) override;
    void OpenSymbol(const CString& symbol) override;
    void ShowRowMenu(int row, const CString& symbol, CPoint onScreen) override;
    void ShowHeaderMenu(int, CPoint onScreen) override { OnContextMenu(onScreen); }

    void Load();
    void Layout();
    bool HasRoomForTexts();
    int MeasureColumn(int column);
    void FitColumns();
    void KeepSelectionVisible();
    void SortByHeaderClick(int column);
    int CountValueless(); // rows without a value to sort by
    void OnCellClick(int line) { SelectRow(line < 0 ? line : GetTopRow() + line); }
    void OnColumnResized(int column, int width);
    void OnVScroll(ScrollCode code, int position);

    CQuoteModeData look_;
    CModeFontSet fonts_;
    CQuoteFieldEngine engine_;
    std::unique_ptr<CQuoteGridWnd> grid_;
    CFlatScrollbar scrollBar_;
    std::vector<Column> columns_;
    std::map<int, int> ownWidths_; // by column, as the customer has dragged them
    std::vector<CString> symbols_;
    std::vector<int> order_; // their indexes, row by row
    int selected_ = 0;       // an index too
    bool followsTop_ = false;
    int sortColumn_ = -1;
    SortState sortState_ = SortState::None;
    int valueless_ = 0; // when it was sorted
};
