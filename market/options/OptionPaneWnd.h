// The option chain of one product: calls and puts around their strikes, or spreads of them, below the quotes of what
// they are derived from. It is made anew from its settings, and writes back what the customer changes.
#pragma once

#include "draw/Fonts.h"
#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "market/options/OptCallPutContractWnd.h"
#include "market/options/OptionChain.h"
#include "market/options/OptionModeData.h"
#include "market/options/ReckonedCells.h"
#include "market/options/SeriesQuotePaneWnd.h"
#include "market/options/SpreadQuoteGridWnd.h"
#include "market/options/SyntheticPrices.h"
#include "panes/PaneWnd.h"
#include "program/FrameMgr.h"
#include "quote/QuoteFieldEngine.h"
#include "quote/QuoteScrollWnd.h"

class COptionPaneWnd : public CPaneWnd, private ITickSink, private IOptionGridOwner
{
public:
    static constexpr ControlId<CListGridWnd> kCallGrid{10};
    static constexpr ControlId<CListGridWnd> kPutGrid{11};
    static constexpr ControlId<CListGridWnd> kSpreadGrid{12};
    static constexpr ControlId<CKYCustomizeComboBox> kGroupBox{1322}; // months, or strikes
    static constexpr ControlId<CKYCustomizeComboBox> kSideBox{1323};
    static constexpr ControlId<CKYCustomizeComboBox> kProductBox{1325};
    static constexpr ControlId<CKYCustomizeComboBox> kUnderlyingBox{1326};
    static constexpr ControlId<CKYCustomizeComboBox> kGapBox{1327};
    static constexpr int kFirstScrollButton = 1102; // two to the right, two to the left
    static constexpr int kFirstStrategyButton = 1106;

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
    const COptionRows& GetRows() const { return rows_; } // of the month or the strike that is shown
    const CRowView& GetRowView() const { return view_; }
    COptionGridWnd& GetGrid(bool isCall) const { return isCall ? *callGrid_ : *putGrid_; }
    CSpreadQuoteGridWnd& GetSpreadGrid() const { return *spreadGrid_; }
    COptCallPutContractWnd* GetContractWnd() const { return contract_.get(); } // null while it is not shown
    const CTickPaneWnd* GetQuoteWnd(bool isCall) const;
    int GetAtTheMoneyRow() const { return atTheMoney_; } // -1: there is no price yet
    bool IsPreMarketSimulation() const;                  // nobody trades at these prices yet
    bool HasAllQuotes() const;                           // of the series that it has subscribed
    bool IsRedrawDue() const { return redraw_.IsRunning(); }
    CRect GetStrikeRect(int line) const; // of its cell, with the marks at both ends

private:
    using View = COptionModeData::View;
    enum class Name { None, Spot, Underlying }; // at which the mouse is

    static constexpr int kSortWait = 2000; // milliseconds; later no row moves by itself

    // --- Its life, its product and its rows: OptionPaneWnd.cpp
    bool OnCreate() override;
    void OnDestroy() override;
    bool IsShown() const { return IsReady() && IsActive() && !isCovered_; }
    void FollowVisibility();
    void Reload();
    void ReloadChain();
    void PoolProduct();
    void RememberGroup();
    int GetLineCount() const;
    std::vector<int> GetColumnFields(bool isCall) const;

    // --- What is subscribed, and the values that the chain reckons: OptionPaneValues.cpp
    void SubscribeVisibleRows();
    void FeedEngines();
    void FeedSpreads();
    struct Series { // of both engines, by item
        std::vector<CString> calls;
        std::vector<CString> puts;
        std::vector<int> fields;
        friend bool operator==(const Series&, const Series&) = default;
    };
    void Feed(Series series);
    const CStockKey* GetSeriesKey(const CString& symbol) const;
    SpreadPrices GetPrices(const CStockKey* key) const;
    StrikePrices GetStrikePrices(const OptionRow& row) const;
    void RecomputeOwnColumns(CReckonedCells::Track track);
    void RecomputeSpreads(CReckonedCells::Track track);
    void Recompute(CReckonedCells::Track track);
    double GetSpotPrice() const;
    bool CentreOnAtTheMoney();
    int FindDaysLeft() const;
    void SortByColumn();
    void SortAgain();
    void FollowTheMoney();
    std::vector<double> GetSortValues() const;
    OptionCell GetOptionCell(const COptionGridWnd& grid, int line, int column) const override;
    OptionCell GetSpreadCell(int row, int column) const;
    bool HasOptionLine(int line) const override { return view_.GetTop() + line < view_.GetCount(); }
    const CModeFontSet& GetOptionFonts() const override { return fonts_; }

    // --- Where its parts stand: OptionPaneLayout.cpp
    void OnSize(CSize) override;
    void Layout();
    COptionGridWnd& GetLeadingGrid() const;
    void LayoutStrip();
    void LayoutSpreadControls(CRect& strip);
    void LayoutGrids(CRect area);
    void LayoutQuotes(CRect& area);
    void PlaceScrollButtons();
    void ShowRows();
    void CreateQuoteWindows();
    static constexpr int kBoxArrow = 32; // beside a box's text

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
    void DrawStrips(CDC& dc) const;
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
    void RecalcItems();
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
    int FindStrikeAt(CPoint at) const; // the place of its row; -1
    Name FindNameAt(CPoint at) const;
    CRect FindButtonAt(CPoint at) const; // a mark or a strike that a click would choose; empty
    CString GetNameSymbol(Name name) const;
    void SetHot(Name name, const CRect& button);
    void OnCellClick(int line);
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
    bool OrderFromOwnCell(const COptionGridWnd& grid, int line, int column, QuickOrder use) override;
    bool OrderSynthetic(const OptionRow& row, int field);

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
    void FillProductCombo();
    void FillUnderlyingCombo();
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
    CKYCustomizeComboBox productBox_;
    CKYCustomizeComboBox underlyingBox_;
    CKYCustomizeComboBox gapBox_;
    std::array<CKYIconButton, 4> scrollButtons_;
    std::array<CKYTwoStateTextBtn, 4> strategyButtons_;
    CModeFontSet fonts_;

    // --- Its product
    CString product_;
    CString spot_;
    CString underlying_;      // its future
    CString selectedProduct_; // that of the month in view, with which synthetic prices are compared
    std::vector<CString> products_;
    std::vector<CString> underlyings_; // both side by side with the items of their boxes
    CStockkeyPoolMgr pool_;            // product, spot and futures

    // --- Its rows
    COptionChain chain_;
    int group_ = -1;
    COptionRows rows_;
    std::vector<SpreadRow> spreads_;
    std::vector<int> callFields_; // of the columns
    std::vector<int> putFields_;
    CRowView view_;                // over the rows, the spreads, or the fields of a chain on its side
    CQuoteFieldEngine callEngine_; // of spreads both legs, one after the other
    CQuoteFieldEngine putEngine_;
    Series fed_;
    CReckonedCells reckoned_;     // synthetic prices by row and column, or spreads
    bool isCentred_ = false;      // once for each month, until the customer scrolls
    std::int64_t sortsUntil_ = 0; // by GetTickCount: some rows have no value yet
    int daysLeft_ = 0;
    int atTheMoney_ = -1; // the row whose strike stands out

    // --- Places
    struct {
        CRect strip;
        CRect spot;
        CRect underlying;
        CRect notice;
        CRect gapLabel;
        CRect header;
        CRect strikes; // from the titles of the grids down
        CRect calls;
        CRect puts;
        CRect separator; // above the quotes
    } places_;

    Name hotName_ = Name::None;
    CRect hotButton_; // under the mouse
    bool isDraggingSeparator_ = false;
    bool isResizing_ = false;
    bool isMenuOpen_ = false;
    bool isCovered_ = false;
    CString menuSymbol_;
    CTimer rotation_{this, &COptionPaneWnd::TurnPage};
    CTimer redraw_{this, &COptionPaneWnd::RedrawChanges};
    CTimer reload_{this, &COptionPaneWnd::Reload};
};
