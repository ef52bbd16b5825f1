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
    void SetParamTail(const CString& title) override { titleListID_ = title; }

    // --- List, columns and symbol
    const CListID* GetListID() const override { return &listID_; } // never null
    void SetListID(const CListID& list) override { listID_ = list; }
    const CListID& ResolveListID(); // points it at a list that exists
    void RefreshListIDName();       // a watch list takes its name and members along
    bool UsesSymbolList() const override { return true; }
    bool AcceptsListType(int) const override { return true; }

    bool GetTitleID(CString& title) const override;
    const CString& GetTitleListID() const { return titleListID_; }
    void SetTitleListID(const CString& title) { titleListID_ = title; }

    bool GetSymbol(CString& symbol) const override;
    const CString& GetActiveSymbolID() const { return activeSymbolID_; }
    bool SetSymbol(const CString& symbol, Symbol how) override;
    bool AcceptsSymbol(const CString& symbol) const override;
    void ClearSymbol() override { activeSymbolID_.clear(); }
    void CheckSymbol() override; // forgets it when none was stored

    bool IsSymbolLocked() const override { return lockSymbol_; } // keeps its list whatever the page says
    void SetLockSymbol(bool isLocked) { lockSymbol_ = isLocked; }
    bool GetLockGroup() const { return lockGroup_; } // follows the page only within the same category
    bool IsCategoryLocked() const override { return lockGroup_; }
    void SetLockGroup(bool isLocked) { lockGroup_ = isLocked; }

    // The groups that the table's box offers. With any, it shows only their lists, so that of its own list joins them.
    std::vector<ListGroup> GetGroups() const;
    void SetGroups(std::vector<ListGroup> groups);

    // --- Grids: from 1 to kMostGrids each way
    int GetRow() const { return row_; }
    void SetRow(int rows);
    int GetColumn() const override { return column_; }
    void SetColumn(int columns) override;
    bool GetGridOrderAcross() const { return gridOrderAcross_; } // else down each column; not stored
    void SetGridOrderAcross(bool isAcross) { gridOrderAcross_ = isAcross; }

    // --- Columns. No widths, or a first one of 0: the table finds them itself.
    const std::vector<int>& GetColumnWidths() const { return columnWidths_; }
    int GetColumnWidthCount() const { return static_cast<int>(columnWidths_.size()); }
    void ResetColumnWidths(int count);
    void SetColumnWidth(int column, int width);                    // of a column that is there
    bool GetAutoWidthPending() const { return autoWidthPending_; } // widths that the table found are not stored
    void SetAutoWidthPending(bool isPending) { autoWidthPending_ = isPending; }
    int GetFirstCol() const { return firstCol_; } // the first scrolled one, -1 not set
    void SetFirstCol(int column) { firstCol_ = column; }
    GridAlign GetGridAlign() const { return gridAlign_; }
    void SetGridAlign(GridAlign align) { gridAlign_ = align; }

    // --- Rows
    int GetScreenStart() const { return screenStart_; } // the first one in view
    void SetScreenStart(int row) { screenStart_ = row; }
    int GetSortColumn() const { return sortColumn_; } // a field
    SortState GetAscending() const { return sortState_; }
    void SetSort(int field, SortState state);
    bool GetPartialSort() const { return partialSort_; } // each section by itself
    void SetPartialSort(bool isPartial) { partialSort_ = isPartial; }
    // The order after the last sort: of each row its natural position, and its index in the list. As they were stored.
    const std::vector<int>& GetSortIdxInList() const { return sortIdxInList_; }
    void SetSortIdxInList(std::vector<int> positions) { sortIdxInList_ = std::move(positions); }
    const std::vector<int>& GetSortIdx() const { return sortIdx_; }
    void SetSortIdx(std::vector<int> indexes) { sortIdx_ = std::move(indexes); }

    bool GetCycleMode() const { return cycleMode_; } // turns the pages by itself
    void SetCycleMode(bool isOn) { cycleMode_ = isOn; }
    int GetCycleTime() const { return cycleTime_; }
    void SetCycleTime(int seconds);

    // --- Looks
    bool GetShowTitle() const { return showTitle_; }
    void SetShowTitle(bool isShown) { showTitle_ = isShown; }
    bool GetShowHeader() const { return showHeader_; }
    void SetShowHeader(bool isShown) { showHeader_ = isShown; }
    bool GetShowSubTitle() const { return showSubTitle_; } // the headings of the list's sections
    void SetShowSubTitle(bool isShown) { showSubTitle_ = isShown; }
    int GetSubTitleCnt() const { return subTitleCnt_; }
    void SetSubTitleCnt(int count) { subTitleCnt_ = count; }
    bool GetShowUpDownSymbol() const { return showUpDownSymbol_; }
    void SetShowUpDownSymbol(bool isShown) { showUpDownSymbol_ = isShown; }
    bool GetShowSuttle() const { return showSuttle_; } // the letter S beside a closing price
    void SetShowSuttle(bool isShown) { showSuttle_ = isShown; }
    bool GetBkCue() const { return bkCue_; } // a change of the price colors the name's ground
    void SetBkCue(bool isOn) { bkCue_ = isOn; }
    bool IsCursorHidden() const { return isCursorHidden_; }
    ShowType GetShowType() const { return showType_; }
    bool FindsItsList() const; // by warrants or filters, and the customer chooses none
    void KeepKind(const CQuoteModeData& former);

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
    CString titleListID_;
    CString activeSymbolID_;
    CString loadedSymbolID_;
    bool lockSymbol_ = false;
    bool lockGroup_ = false;
    std::vector<CString> groupID_;
    std::vector<int> groupType_;
    std::vector<int> selectedGroup_;

    int row_ = 1;
    int column_ = 1;
    bool gridOrderAcross_ = false;

    std::vector<int> columnWidths_;
    bool autoWidthPending_ = false;
    int firstCol_ = -1;
    GridAlign gridAlign_ = GridAlign::Left;

    int screenStart_ = 0;
    int sortColumn_ = kNoSortField;
    SortState sortState_ = SortState::None;
    bool partialSort_ = true;
    std::vector<int> sortIdxInList_;
    std::vector<int> sortIdx_;
    bool cycleMode_ = false;
    int cycleTime_ = rotation::kShortest;

    bool showTitle_ = true;
    bool showHeader_ = true;
    bool showSubTitle_ = true;
    int subTitleCnt_ = 0;
    bool showUpDownSymbol_ = true;
    bool showSuttle_ = true;
    bool bkCue_ = false;
    bool isCursorHidden_ = false;
    ShowType showType_ = ShowType::Table;
};
