// The list of a symbol's trades, the newest at the top or at the bottom. Whoever looks at the newest keeps seeing the
// newest; whoever has scrolled away keeps seeing the same trades. Only the rows in sight are ever read.
#pragma once

#include "draw/QuoteCell.h"
#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "tick/views/TickChildWnd.h"

class CTickTSWnd : public CTickChildWnd
{
public:
    static constexpr ControlId<CFlatScrollbar> kScrollBar{7600};
    static constexpr ControlId<CKYTwoStateBtn> kSortButton{105000};

    CTickTSWnd();
    ~CTickTSWnd() override;

    // --- What it lists. Only with a symbol.
    virtual int GetTickKind() const;
    virtual std::vector<int> GetColumns() const; // fields, from the left
    virtual CString GetColumnTitle(int field) const;
    virtual QuoteValue GetCell(int index, int field) const;
    virtual int GetTickCount() const; // 0 without a symbol
    virtual int GetTickValue(int index, int field) const;
    virtual CString GetTickText(int index, int field) const;

    std::vector<int> GetVisibleTicks() const; // their indexes, from the top
    int GetVisibleRowCount() const;

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;
    void OnInspectIndex(int trade) override { ToolScrollTS(trade); }

protected:
    virtual void UpdateTicks(CStockKey& key); // subscribes what it lists
    virtual bool IsListed(int index) const;   // without a valid time it has no row
    virtual bool IsLatestAtTop() const;
    virtual bool HasOrderButton() const { return true; } // for the newest at the top or at the bottom
    virtual CRect GetListRect() const;                   // of titles and rows
    virtual int GetLineHeight() const;
    virtual int GetTitleHeight() const { return GetRowHeight(); }
    virtual void Layout();
    virtual void DrawList(CDC& dc);
    const std::vector<CRect>& GetTitleRects() const { return titles_; } // of the last paint, without marks
    virtual void DrawCell(CDC& dc, const CRect& rect, int field, const QuoteValue& cell) const;
    virtual int GetMarkWidth() const;           // beside the prices; 0: there are no marks
    virtual int MapChartIndex(int trade) const; // -1: the list lacks that trade of the intraday chart

    void ShowNews() override;
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaintDraw(CDC& dc) override { DrawList(dc); }
    void OnKeyDown(Key key) override;

private:
    void ToggleOrder();
    int GetHiddenCount() const;
    int GetOldestInSight() const;
    SCROLLINFO GetScrollInfo() const;
    void UpdateScrollBar();
    void ShowFrom(int oldest);
    void ScrollTo(int position);
    void OnVScroll(ScrollCode code, int position);
    void ToolScrollTS(int trade);
    bool IsWords(int field, const QuoteValue& cell) const;

    struct Column;
    std::vector<Column> ReadColumns(const std::vector<int>& ticks) const;
    void FitColumns(const std::vector<Column>& columns);
    int SumWidths() const;
    void PlaceTitles(const std::vector<Column>& columns);
    void DrawColumn(CDC& dc, const Column& column, const CRect& title, const std::vector<int>& ticks) const;

    CFlatScrollbar scrollBar_;
    CKYTwoStateBtn sortButton_;
    std::optional<int> oldestInSight_; // none: it follows the newest
    std::vector<int> widths_;          // they only grow, so that the columns stand still
    std::vector<CRect> titles_;
    bool areAllRowsStale_ = false;
};
