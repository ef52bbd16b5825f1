// The settings of a quote table: what it shows, how, and where the customer left it.
#pragma once

#include "alerts/signals/AlertLists.h"
#include "kySymbol/ListID.h"
#include "model/ModeData.h"
#include "model/Rotation.h"
#include "quote/ListChoices.h"

// Pages store the numbers of these.
enum class SortState : int { None = 0, Descending = 1, Ascending = 2 };
enum class GridAlign : int { Left = 1, Right = 2 }; // the edge at which the columns end flush
enum class ShowType : int { Table = 1, WarrantAnalysis = 2, WarrantSearch = 3 };

inline constexpr int kNoSortField = -1;

class CQuoteModeData : public CModeData
{
public:
    static constexpr int kMostGrids = 5; // in a row, and in a column
    static constexpr int kWidestColumn = 4000;

    CQuoteModeData();
    ~CQuoteModeData() override;
    CQuoteModeData(const CQuoteModeData&);
    CQuoteModeData& operator=(const CQuoteModeData&);

    void CopyFrom(const CModeData& source) override;
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override; // what is impossible becomes the nearest possible
    void ApplyDefaultFonts() override;                  // and a list and columns that exist
    void ResetFonts() override;                         // and list and columns; it is a plain table
    void ApplyUserFlags() override;
    void SetParamHead(const CString& list) override;
    void SetParamTail(const CString& title) override { titleListID = title; }

    // --- List and symbol
    const CListID* GetListID() const override { return &listID_; } // never null
    void SetListID(const CListID& list) override { listID_ = list; }
    const CListID& ResolveListID(); // points it at a list that exists
    void RefreshListIDName();       // a watch list takes its name and members along
    bool UsesSymbolList() const override { return true; }
    bool AcceptsListType(int) const override { return true; }
    bool FindsItsList() const; // by warrants or filters, and the customer chooses none
    void KeepKind(const CQuoteModeData& former);

    bool GetSymbol(CString& symbol) const override;
    const CString& GetActiveSymbolID() const { return activeSymbolID_; }
    bool SetSymbol(const CString& symbol, Symbol how) override;
    bool AcceptsSymbol(const CString& symbol) const override;
    void ClearSymbol() { activeSymbolID_.clear(); }
    void CheckSymbol() override; // forgets it when none was stored
    bool IsSymbolLocked() const override { return lockSymbol; }
    bool IsCategoryLocked() const override { return lockGroup; }

    bool lockSymbol = false; // keeps its list whatever the page says
    bool lockGroup = false;  // follows the page only within the same category

    // The groups that the table's box offers. With any, it shows only their lists, so that of its own list joins them.
    std::vector<ListGroup> GetGroups() const;
    void SetGroups(std::vector<ListGroup> groups);

    // --- Grids: from 1 to kMostGrids each way
    int GetRow() const { return row_; }
    void SetRow(int rows);
    int GetColumn() const override { return column_; }
    void SetColumn(int columns) override;

    // --- Columns. No widths, or a first one of 0: the table finds them itself.
    const std::vector<int>& GetColumnWidths() const { return columnWidths_; }
    int GetColumnWidthCount() const { return static_cast<int>(columnWidths_.size()); }
    void ResetColumnWidths(int count);
    void SetColumnWidth(int column, int width); // of a column that is there
    bool GetTitleID(CString& title) const override;

    CString titleListID;
    bool autoWidthPending = false; // widths that the table found are not stored
    int firstCol = -1;             // the first scrolled one, -1 not set
    GridAlign gridAlign = GridAlign::Left;

    // --- Rows
    int screenStart = 0; // the first one in view
    int sortColumn = kNoSortField;
    SortState sortState = SortState::None;
    bool partialSort = true; // each section by itself
    // The order after the last sort: of each row its natural position, and its index in the list. As they were stored.
    std::vector<int> sortIdxInList;
    std::vector<int> sortIdx;
    CString sortedSymbols; // in that order; empty: nobody knows

    bool cycleMode = false; // turns the pages by itself
    int GetCycleTime() const { return cycleTime_; }
    void SetCycleTime(int seconds);

    // --- Looks
    bool showTitle = true;
    bool showHeader = true;
    bool showSubTitle = true; // the headings of the list's sections
    int subTitleCnt = 0;
    bool showUpDownSymbol = true;
    bool showSuttle = true; // the letter S beside a closing price
    bool bkCue = false;     // a change of the price colors the name's ground
    bool isCursorHidden = false;
    ShowType showType = ShowType::Table;

    // --- What pages store for signal marks, warrants and filters.
    struct Signals {
        bool cue = false; // never stored
        bool showMessageField = false;
        std::vector<CString> selectAlertID;
        std::vector<CString> checkedAlertID;
        FieldListSpecs alertCondition;
    } signals;
    void SyncBuiltInAlertIDs(); // the checked alerts follow the conditions

    struct Warrants {
        CString baseSymbol = "TSE.TW";
        CString basePrice = "--";
        CString volatility = "--";
        CString holdDays = "0";
        int chartType = 0;
        CString activeID;
        CString searchSymbolID;
        CString searchListID;
        int searchTab = 0;
        int searchUpdateType = 0;
    } warrants;

    struct Filter {
        int showType = -1; // none
        int contractDate = 0;
        int buySell = 0;
        int broker = 0;
    } filter;

private:
    template <class Settings, class Way>
    static void Exchange(Settings& settings, const Way& way);
    template <class Settings, class Way>
    static void ExchangeTable(Settings& settings, const Way& way);
    void Mend();

    CListID listID_;
    CString activeSymbolID_;
    CString loadedSymbolID_;
    std::vector<CString> groupID_;
    std::vector<int> groupType_;
    std::vector<int> selectedGroup_;
    int row_ = 1;
    int column_ = 1;
    std::vector<int> columnWidths_;
    int cycleTime_ = rotation::kShortest;
};
