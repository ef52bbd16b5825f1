// One grid of a quote table: a run of its owner's rows under the columns of a title set. It draws what the field engine
// holds, lights up what changes (the cues of the settings too), and explains what the mouse rests on.
//
// A row is one of the owner's; a line is a place in this grid, and what the base calls a row (SetCursorRow,
// LGN_CELLCLICK). The notices of the base go to the parent window, which gets the focus with a click.
#pragma once

#include "core/Color.h"
#include "draw/ListGridWnd.h"
#include "kyTitle/Title.h"
#include "quote/QuoteModeData.h"
#include "ui/Timer.h"

class CFontRef;
class CModeFontSet;
class CQuoteFieldEngine;
class CQuoteFieldItem;
class CStockKey;
struct QuoteFieldCell;
enum class QuickOrder;

struct QuoteGridRow {
    int item = -1;            // its id in the engine; -1: a heading
    std::string_view caption; // of a heading
};

void DrawDayBar(CDC& dc, const CColorSet& colors, const CStockKey& key, const CRect& room);

class IQuoteGridOwner
{
public:
    virtual const CQuoteModeData& GetQuoteSettings() const = 0;
    virtual const CModeFontSet& GetQuoteFonts() const = 0;
    virtual CQuoteFieldEngine& GetFieldEngine() = 0;
    virtual int GetGridRowCount() const = 0;
    virtual QuoteGridRow GetGridRow(int row) const = 0;                               // below that count
    virtual std::optional<COLORREF> GetNameColor(const CString&) const { return {}; } // none: the usual one

    // The mouse on the text of a symbol: the row's own in a column that stays, or its underlying. The grid may end in
    // any of these.
    virtual void LinkRowSymbol(int row, const CString& symbol) = 0; // a click, after LGN_CELLCLICK if it is the row's
    virtual void OpenSymbol(const CString& symbol) = 0;             // a double click
    virtual void ShowRowMenu(int row, const CString& symbol, CPoint onScreen) = 0;
    // Everywhere else below the header the parent gets OnContextMenu.
    virtual void ShowHeaderMenu(int column, CPoint onScreen) = 0;

protected:
    ~IQuoteGridOwner() = default;
};

class CQuoteGridWnd : public CListGridWnd
{
public:
    // Both must outlive the window.
    CQuoteGridWnd(IQuoteGridOwner& owner, const CColorSet& colors);
    ~CQuoteGridWnd() override;

    // --- Columns. Those without a width are not seen. The scrolled ones begin with the first again.
    void SetColumns(const CKYTitle& title, const std::vector<int>& widths);
    void SetTitleKind(int kind); // whose turn it is among the fields of a column
    int GetColumnField(int column) const;
    CString GetUnderlyingAtMouse() const; // empty unless it rests on the underlying of a row
    void SetSortField(int field, SortState state);

    // What a column needs so that nothing is cut, with the owner's fonts and settings. The first one that is shown
    // needs the room of the cursor's mark on top.
    int MeasureCell(int field, const CString& text) const;
    int GetHeaderCaptionWidth(int field) const; // with room for the mark of sorting
    int GetCursorMarkWidth(int column) const;   // 0: it does not stand there

    // --- Rows. After they changed, or fonts or settings did, Invalidate is enough.
    void SetFirstRow(int row);
    int GetFirstRow() const { return firstRow_; }
    // Draws the cells that the engine marked, soon but not more often than an eye can follow. Cheap to call.
    void RedrawChangedCells();

    int GetTextHeight() const override;

protected:
    void DrawBackground(CDC& dc, const CRect& clip) override;
    void DrawHeaderCell(CDC& dc, int column, const CRect& cell) override;
    void DrawCell(CDC& dc, int line, int column, const CRect& cell) override;

    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    bool OnSetCursor(CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    // How a cell is lit.
    enum class Cue : std::uint8_t { None, New, Up, Down, AboveOpen, BelowOpen };
    struct Link {
        Place place;
        CString symbol;
        CRect text;
    };

    // QuoteGridWnd.cpp
    void RefreshTitles();
    void RefreshSortMark();
    std::optional<QuoteGridRow> GetRowOfLine(int line) const;
    const CQuoteFieldItem* GetItemOfLine(int line) const;
    const QuoteFieldCell* FindCell(const CQuoteFieldItem& item, int column) const;
    const CFontRef& GetFontOfField(int field) const;
    Cue GetCue(const CQuoteFieldItem& item, const QuoteFieldCell& cell, std::int64_t now) const;
    Cue& GetDrawnCue(int line, int column);
    void OnNotifyTick();
    void CheckCuesLater();
    bool SweepLine(CDC& dc, int line, std::int64_t now);

    // QuoteGridDrawing.cpp
    COLORREF GetTitleColor(int column) const override;
    COLORREF GetSortMarkColor() const override;
    void RedrawCell(CDC& dc, int line, int column);
    bool HasMarks(int field) const;
    void DrawRowGround(CDC& dc, int line, const CRect& part);
    void DrawLineAboveRows(CDC& dc, const CRect& part);
    void DrawHeading(CDC& dc, std::string_view caption, const CRect& row);
    void DrawCellBorder(CDC& dc, const CRect& cell);
    std::optional<COLORREF> GetCueGround(Cue cue, int field) const;
    void DrawCursorMark(CDC& dc, const CRect& cell);
    void DrawValue(CDC& dc, const CQuoteFieldItem& item, const QuoteFieldCell& cell, Cue cue, const CRect& room);
    COLORREF GetTextColor(const CQuoteFieldItem& item, const QuoteFieldCell& cell) const;
    CRect GetCellRoom(int line, int column) const;
    CRect GetBadgeRect(const CQuoteFieldItem& item, int field, const CRect& room) const;

    // QuoteGridInput.cpp
    std::optional<Link> FindLink(Place place) const;
    std::optional<Link> HitTestLink(CPoint at) const;
    void SetHover(Place link, int header, int line);
    std::optional<ToolTip> GetHeaderTip(int column) const;

    IQuoteGridOwner& owner_;
    CKYTitle title_;
    int titleKind_ = 0;
    std::vector<int> fields_; // of the columns, at this turn
    int sortField_ = kNoSortField;
    SortState sortState_ = SortState::None;
    int firstRow_ = 0;

    std::vector<Cue> drawnCues_; // line by line
    CTimer sweep_{this, &CQuoteGridWnd::OnNotifyTick};
    bool isSweepDue_ = false;
    std::int64_t lastSweep_ = 0;

    Place hoverLink_;
    int hoverHeader_ = -1;
    int hoverLine_ = -1;
};
