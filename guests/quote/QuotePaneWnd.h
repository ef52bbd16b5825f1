// The quote table: one list of symbols as rows, one title set as columns, in one or more grids.
//
// Its settings say all that the customer has chosen, and Reload makes the table from them. What changes while he looks
// at it (view, cursor, order, widths) goes back into them at once, so a page can be stored at any moment.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "draw/Fonts.h"
#include "panes/PaneWnd.h"
#include "quote/QuoteFieldEngine.h"
#include "quote/QuoteGridWnd.h"
#include "quote/QuoteListEditor.h"
#include "quote/QuotePrint.h"
#include "quote/QuoteSignals.h"
#include "quote/QuoteSorting.h"
#include "ui/DialogKeys.h"
#include "ui/ScrollBar.h"

class CEditSymbolsDlg;
class CKYSymbolListMgr;
class CQuoteCompanion;
class CQuoteScrollWnd;
class CQuoteTitleWnd;
enum class ProgressEnd;
struct ListGroup;
struct ListSort;

class CQuotePaneWnd : public CPaneWnd, private IQuoteGridOwner, public ITakesDialogKeys
{
public:
    CQuotePaneWnd();
    ~CQuotePaneWnd() override;

    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override;
    void ApplyModeSetting(const CModeData& changed) override;
    void OnFontChanged() override;
    CString GetTitle(Title title) const override;
    CString GetSymbolId() const override { return editor_.GetCursorSymbol(); }
    CStockList* GetStockList() const override { return list_.get(); }
    bool CanTakeSymbol(const CString& symbol) const override { return list_->ContainsID(symbol); }

    // Printed alone it is the whole table, not the view.
    std::optional<int> GetPrintScale() const override { return CQuotePrint::kScale; }
    int GetPrintPageCount(CSize room) override;
    void PrintDraw(CDC& dc, int page) override;
    void OnPrintEnd() override { print_.reset(); }
    const CQuotePrint* GetPrint() const { return print_.get(); } // null unless it is being printed

    // As long as it has its window.
    CQuoteModeData& GetSettings() const;
    const CQuoteRows& GetRows() const { return rows_; }
    int GetGridCount() const { return static_cast<int>(grids_.size()); }
    CQuoteGridWnd& GetGrid(int index) const { return *grids_[index]; }
    CQuoteTitleWnd& GetTitleWnd() const { return *titleWnd_; }
    CQuoteScrollWnd& GetScrollWnd() const { return *scrollWnd_; }
    CQuoteFieldEngine& GetFieldEngine() override { return engine_; }

    void SortByField(int field); // as a click on its title

    // --- For what stands around its grids.
    CQuoteCompanion* GetCompanion() const { return companion_.get(); } // null for a plain table
    void ShowList(const CListID& list);                                // chosen in the table itself
    std::vector<CString> GetSymbolsInView() const;
    void ChooseSymbol(const CString& symbol); // as a click on its row
    void EditColumns();
    void SetTrial(const WarrantTrial& trial); // by which its warrants are reckoned
    void OpenSymbol(const CString& symbol) override;
    bool TakesDialogKey(const Key& key) const override { return key.code == VK_RETURN; } // opens the symbol
    void ShowRowMenu(int row, const CString& symbol, CPoint onScreen) override;

private:
    static constexpr int kFirstGridId = 8050;
    static constexpr ControlId<CQuoteGridWnd> kAnyGrid{kFirstGridId}; // see WindowProc

    // --- Its life, its list and its rows: QuotePaneWnd.cpp
    bool OnCreate() override;
    void OnDestroy() override;
    bool IsShown() const { return IsReady() && IsActive() && !isCovered_; }
    void OnShownChanged();
    void Reload();
    void OpenStockList();
    void RebuildRows();
    void FollowRows();
    bool HasSymbols() const { return rows_.GetSymbolCount() > 0; }
    bool RowsMatchList() const;
    bool StoreCursor();
    void AnnounceCursor();
    void PublishCursor();

    // --- Which list it shows: QuotePaneLists.cpp
    void HandleLists();
    static CKYSymbolListMgr& GetLists();
    void KeepListAmongGroups();
    void FillListCombos();
    void TellTrading() const;
    void OnSetFocus() override;
    void OnListChosen(const CListID& list);
    bool OnListChanged(const CListID& list);
    void SwitchList(const CListID& list);
    void AnnounceList();
    void ForgetPlaceInList();
    void FollowList();

    // --- Grids and view: QuotePaneLayout.cpp
    void HandleLayout();
    CGridArrangement GetArrangement() const;
    void CreateGridWindows();
    void CreateFonts();
    void OnSize(CSize size) override;
    void Relayout();
    void RelayoutGrids();
    void LayoutGrids(const CRect& area);
    bool ColumnsOverflow(int gridWidth) const;
    void ShowView();
    void ShowRows();
    void ShowCursor();
    void RequestVisibleRows();
    void UpdateColumnScrollButtons();
    void InvalidateGrids();
    void OnColorSetChanged();
    void OnStyleChanged();
    void DrawBody(CDC& dc) override;
    const CQuoteModeData& GetQuoteSettings() const override { return GetSettings(); }
    const CModeFontSet& GetQuoteFonts() const override { return fonts_; }
    int GetGridRowCount() const override { return rows_.GetCount(); }
    QuoteGridRow GetGridRow(int row) const override;
    std::optional<COLORREF> GetNameColor(const CString& symbol) const override;

    // --- Columns and their widths: QuotePaneColumns.cpp
    void HandleColumns();
    void LoadTitle();
    void ReloadColumns();
    void ResetGridColumns();
    void ApplyColumnScroll();
    int MeasureColumn(int column);
    enum class Fit { Widen, Anew };
    void FitColumns(Fit fit);
    void FitAllColumns();
    void WidenColumnsSoon();
    void OnResizeTrack(bool begins) { isResizing_ = begins; }
    void OnColumnResized(int column, int width);
    void AutoSizeColumn(int column) { OnColumnResized(column, MeasureColumn(column)); }
    void OnColumnDragged(int column, int to);
    bool CanShiftColumns(CListGridWnd::Page page) const;
    void ShiftColumns(CListGridWnd::Page page);
    void CycleColumns();
    void ShowHeaderMenu(int column, CPoint onScreen) override;
    bool CanInsertField(int field) const;
    void InsertField(int field);
    void OnDeleteColumn();
    void ChooseColumns();
    void ChangeTitle(const CKYTitle& title);

    // --- The order of the rows: QuotePaneSorting.cpp
    void HandleSorting();
    RowSort GetSort() const;
    void OnHeaderClick(int column);
    void ApplySort(RowSort order);
    void FinishSort(RowSort order, CSortJob::Reason reason);
    void AnnounceSort();
    void ApplySortState(const ListSort& sort);
    void RestoreSortOrder();
    void Resort();
    void FollowDays(std::string_view symbol);
    void SortWithDays();
    void SaveSortOrder();
    void ForgetSortOrder();
    void ClearSort();
    void OnBackProcNotify(ProgressEnd end);

    // --- What the market and the program tell: QuotePaneNews.cpp
    void HandleNews();
    int OnRvDataNotify(const RvNotify& notify);
    int TakeMarketNews(const RvNotify& notify);
    void ShowChangedCells();
    bool HasNewMembers(const RvNotify& notify);
    void OnKYSDataNotify(const KYSNotify& notify);
    void OnProgramEvent(ProgramEvent event);
    void FollowHoldings();
    void OnListsChanged();
    void OnReload();
    bool OnSetSymbol(const CString& symbol);

    // --- Marks of strategies' signals: QuotePaneSignals.cpp
    void HandleSignals();
    void FollowSignals();
    void ShowSignals();
    void ExpireSignals();
    void ShowMessages();

    // --- Keyboard, mouse and menus: QuotePaneInput.cpp
    void HandleInput();
    bool WindowProc(const Msg& msg) override;
    void OnKeyDown(Key key) override;
    bool MoveCursor(int key);
    void OnPrevNextSymbol(int key);
    bool OnMouseWheel(Keys, int steps, CPoint) override;
    bool WrapsAround() const;
    void OnVScroll(ScrollCode code, int position);
    void OnLButtonDown(Keys, CPoint) override { SetFocus(); }
    void OnCellClick(int grid, int line);
    void OnContextMenu(CPoint onScreen) override;
    void ChooseRow(int row);
    void LinkRowSymbol(int row, const CString& symbol) override;

    // --- How it looks: QuotePaneCommands.cpp
    void HandleCommands();
    command::Face OnToggle(CommandId id, bool CQuoteModeData::*flag);
    void OnSettingsChanged();
    bool IsArrangedIn(int place) const { return GetSettings().GetColumn() == place + 1; }
    void OnArrangeColumns(int place);
    void SetSortScope(bool isPartial);
    void ExportSymbols(const std::vector<CString>& symbols);
    void StartCycleTimers();
    void CycleSymbols();

    // --- Changes of the customer's list: QuotePaneEditing.cpp
    void HandleEditing();
    void OnEditSymbol();
    bool StopCyclingToEdit();
    void EditList();
    void FinishEdit(CQuoteListEditor::Outcome outcome);
    void OnRowsEdited();
    void DeleteCursorSymbol();
    void OnInsertTypedSymbol();
    void AddPointedSymbol();
    void AddToList(const CString& symbols);
    static void SaveLists(CWnd* owner);

    std::shared_ptr<CStockList> list_; // never null while there is a window
    CKYTitle title_;
    CQuoteRows rows_;
    CQuotePaging paging_{rows_};
    CQuoteListEditor editor_{list_, rows_, paging_};
    CQuotePaneSignalDataMgr signals_;
    CQuoteFieldEngine engine_;
    CModeFontSet fonts_;
    std::unique_ptr<CQuotePrint> print_;

    std::unique_ptr<CQuoteTitleWnd> titleWnd_;
    std::unique_ptr<CQuoteScrollWnd> scrollWnd_;
    std::unique_ptr<CQuoteCompanion> companion_;
    std::vector<CQuoteGridWnd*> grids_; // at least one; each ends with its window
    bool isCovered_ = false;            // by another page

    bool hasLostCursor_ = false; // its symbol has left the list, and the linked panes do not know yet
    int titleKind_ = 0;          // whose turn it is among the fields of a column
    bool widensColumns_ = false; // until the customer sizes one himself
    bool isResizing_ = false;
    bool isFitDue_ = false; // the fonts changed while it had no texts to measure
    int menuColumn_ = -1;   // whose title's menu was opened last

    WndPtr<CEditSymbolsDlg> editDialog_; // works on this table's rows
    CSortJob sortJob_{*this};
    bool isSortDue_ = false; // the rows were sorted before any of them had a value
    // Or before all had the volatility that they are sorted by; then the underlyings of the rows.
    std::optional<std::set<CString, std::less<>>> awaitsDaysOf_;

    CTimer listCheck_{this, &CQuotePaneWnd::FollowList};
    CTimer holdingsCheck_{this, &CQuotePaneWnd::FollowHoldings};
    CTimer daySort_{this, &CQuotePaneWnd::SortWithDays};
    CTimer widening_{this, [this] { FitColumns(Fit::Widen); }};
    CTimer symbolCycle_{this, &CQuotePaneWnd::CycleSymbols};
    CTimer columnCycle_{this, &CQuotePaneWnd::CycleColumns};
    CTimer signalAge_{this, &CQuotePaneWnd::ExpireSignals};
};
