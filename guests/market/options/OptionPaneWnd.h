// The option chain of one product: calls and puts around their strikes, or spreads of them, below the quotes of what
// they are derived from. It is made anew from its settings, and writes back what the customer changes.
#pragma once

#include "draw/Fonts.h"
#include "market/options/OptCallPutContractWnd.h"
#include "market/options/OptionStrip.h"
#include "market/options/SeriesQuotePaneWnd.h"
#include "market/options/SpreadQuoteGridWnd.h"
#include "panes/PaneWnd.h"
#include "program/FrameMgr.h"
#include "quote/QuoteScrollWnd.h"

class COptionPaneWnd : public CPaneWnd, private ITickSink, private IOptionGridOwner
{
public:
    static constexpr ControlId<CListGridWnd> kCallGrid{10};
    static constexpr ControlId<CListGridWnd> kPutGrid{11};
    static constexpr ControlId<CListGridWnd> kSpreadGrid{12};
    static constexpr ControlId<CKYCustomizeComboBox> kGroupBox{1322}; // months, or strikes
    static constexpr ControlId<CKYCustomizeComboBox> kSideBox{1323};
    static constexpr int kFirstScrollButton = 1102; // two to the right, two to the left

    COptionPaneWnd();
    ~COptionPaneWnd() override;

    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override;
    void ApplyModeSetting(const CModeData& changed) override;
    void OnFontChanged() override;
    CString GetTitle(Title title) const override;
    CString GetSymbolId() const override { return product_; }
    bool CanTakeSymbol(const CString& symbol) const override;

    void SelectGroup(int group); // a month of the chain, or a strike; -1: there is none

    // As long as it has its window.
    COptionModeData& GetOptionModeData() const;
    const COptionChain& GetChain() const { return chain_; }
    const COptionRows& GetRows() const { return table_->GetRows(); } // of the month or the strike that is shown
    const CRowView& GetRowView() const { return view_; }
    COptionGridWnd& GetGrid(bool isCall) const { return isCall ? *callGrid_ : *putGrid_; }
    CSpreadQuoteGridWnd& GetSpreadGrid() const { return *spreadGrid_; }
    COptCallPutContractWnd* GetContractWnd() const { return contract_.get(); } // null while it is not shown
    const CTickPaneWnd* GetQuoteWnd(bool isCall) const;
    const COptionTable& GetTable() const { return *table_; }
    int GetAtTheMoneyRow() const { return table_->GetAtTheMoneyRow(); } // -1: there is no price yet
    bool IsRedrawDue() const { return redraw_.IsRunning(); }
    CRect GetStrikeRect(int line) const; // of its cell, with the marks at both ends

private:
    using View = COptionModeData::View;
    using Name = COptionStrip::Name;

    static constexpr int kNotSorted = std::numeric_limits<int>::max();

    // --- Its life, its product and its rows: OptionPaneWnd.cpp
    bool OnCreate() override;
    void OnDestroy() override;
    bool IsShown() const { return IsReady() && IsActive() && !isCovered_; }
    void FollowVisibility();
    void Reload();
    void ReloadChain();
    void PoolProduct();
    void RememberGroup();
    void SubscribeVisibleRows();
    CString NameShownGroup() const { return product_ + "," + GetOptionModeData().activeItem; }
    void KeepPlace();
    bool CentreOnAtTheMoney();
    void SortAgain();
    void FollowTheMoney();
    OptionCell GetOptionCell(const COptionGridWnd& grid, int line, int column) const override;
    bool HasOptionLine(int line) const override { return view_.GetTop() + line < view_.GetCount(); }
    const CModeFontSet& GetOptionFonts() const override { return fonts_; }

    // --- Where its parts stand: OptionPaneLayout.cpp
    void OnSize(CSize) override;
    void Layout();
    COptionGridWnd& GetLeadingGrid() const;
    void LayoutGrids(CRect area);
    void LayoutQuotes(CRect& area);
    void PlaceScrollButtons();
    void ShowRows();
    void CreateQuoteWindows();

    // --- Its columns: OptionPaneColumns.cpp
    static CString GetColumnTitle(int field);
    void SetUpColumns();
    void ArrangeGridColumns();
    int MeasureColumn(int field, bool isCall);
    int MeasureGroupBox() const;
    void StoreColumnWidths();
    void ApplyFonts();
    void ApplyColors();

    // --- What it draws itself: OptionPaneDrawing.cpp
    void DrawBody(CDC& dc) override;
    void DrawHeader(CDC& dc) const;
    void DrawSpreadHeader(CDC& dc) const;
    void DrawStrikes(CDC& dc) const;
    void DrawRowMarks(CDC& dc, const CRect& strike, const OptionRow& row) const;
    CRect GetMarkRect(const CRect& strike, bool isCall) const; // empty: that side is not shown

    // --- What the market and the program tell: OptionPaneNews.cpp
    void HandleNews();
    int OnRvDataNotify(const RvNotify& notify);
    void OnKysNews(const KYSNotify& notify);
    bool ConcernsChain(const RvNotify& notify) const;
    void ReloadSoon();
    bool OnSetSymbol(const CString& symbol);
    void OnReload();
    void OnTick() override;
    void RedrawSoon();
    void RedrawChanges();

    // --- What the customer does: OptionPaneInput.cpp
    void HandleInput();
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;
    void OnVScroll(ScrollCode code, int position);
    void ScrollTo(int row);
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHot(Name::None, {}); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    bool OnSetCursor(CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    void ShowSeriesMenu(const CString& symbol, CPoint onScreen);
    CString FindSymbolAt(CPoint at) const; // a name of the strips, or the series of a mark
    CString FindMenuSymbol(CPoint onScreen) const;
    int FindStrikeAt(CPoint at) const;   // the place of its row; -1
    CRect FindButtonAt(CPoint at) const; // a mark or a strike that a click would choose; empty
    void SetHot(Name name, const CRect& button);
    void HoldRows();
    void OnCellClick(int line);
    void OnSpreadClick(int) { HoldRows(); }
    void SelectRow(int place);
    void SelectSeries(const CString& call, const CString& put);
    void SelectFirstSeries();
    void SortByHeader(bool isCall, int column);
    void SortCalls(int column) { SortByHeader(true, column); }
    void SortPuts(int column) { SortByHeader(false, column); }
    void OnResizeTrack(bool begins);
    void OnColumnResized(COptionGridWnd& grid, int column, int width);
    void OnCallColumnResized(int column, int width) { OnColumnResized(*callGrid_, column, width); }
    void OnPutColumnResized(int column, int width) { OnColumnResized(*putGrid_, column, width); }
    void OnSpreadColumnResized(int column, int width) { OnColumnResized(*spreadGrid_, column, width); }
    void ShiftColumns(bool isCall, CListGridWnd::Page page);
    std::function<void()> MakeOwnOrder(const COptionGridWnd& grid, int line, int column) override;
    std::function<void()> MakeSyntheticOrder(const OptionRow& row, int field);

    // --- Commands and boxes: OptionPaneCommands.cpp
    void HandleCommands();
    void OnSettingsChanged();
    bool HasArrangement(int place) const;
    bool HasView(int place) const;
    void SetArrangement(int place);
    void SetView(int place);
    void OnScrollButton(int place);
    void OnStrategyButton(int place);
    void SetRotation(bool isOn);
    void StartRotation();
    void TurnPage();
    void FitColumns();
    void ExportSymbols();
    void OnGroupChosen();
    void OnSideChosen();
    void OnProductChosen();
    void OnUnderlyingChosen();
    void OnGapChosen();
    void SetStrategy(bool isOfCalls, bool isBullish);
    void ChooseProduct();
    void FillGroupCombo();

    // --- Windows
    std::unique_ptr<COptionGridWnd> callGrid_;
    std::unique_ptr<COptionGridWnd> putGrid_;
    std::unique_ptr<CSpreadQuoteGridWnd> spreadGrid_;
    std::unique_ptr<CQuoteScrollWnd> scroll_;
    std::unique_ptr<CCallQuotePaneWnd> callQuote_; // the next three only while quotes are shown
    std::unique_ptr<CPutQuotePaneWnd> putQuote_;
    std::unique_ptr<COptCallPutContractWnd> contract_;
    CKYCustomizeComboBox groupBox_;
    CKYCustomizeComboBox sideBox_;
    std::array<CKYIconButton, 4> scrollButtons_;
    CModeFontSet fonts_;

    // --- Its product and its rows
    CString product_;
    OptionReferences references_;
    COptionChain chain_;
    int group_ = -1;
    CRowView view_;                     // over the rows, the spreads, or the fields of a chain on its side
    std::optional<COptionTable> table_; // as long as it has its window, as the strip
    std::optional<COptionStrip> strip_;
    bool isSeen_ = false;    // it has been drawn with its rows
    bool isCentred_ = false; // once for each month, until the customer scrolls
    CString keptGroup_;      // the product and month in which he did
    int unplaced_ = 0;       // quotes that had not come when the rows were sorted
    int daysLeft_ = 0;

    // --- Places
    struct {
        CRect header;
        CRect strikes; // from the titles of the grids down
        CRect calls;
        CRect puts;
        CRect separator; // above the quotes
    } places_;

    CRect hotButton_; // under the mouse
    bool isDraggingSeparator_ = false;
    bool isResizing_ = false;
    bool isCovered_ = false;
    CString menuSymbol_;
    CTimer rotation_{this, &COptionPaneWnd::TurnPage};
    CTimer redraw_{this, &COptionPaneWnd::RedrawChanges};
    CTimer reload_{this, &COptionPaneWnd::Reload};
};
