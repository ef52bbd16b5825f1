// The settings of the pane for what happens now: alerts, or the trades of a list as a table or a ticker.
#pragma once

#include "kySymbol/ListID.h"
#include "model/ModeData.h"
#include "panes/MarqueeWnd.h"

class DUDModeData : public CModeData
{
public:
    enum UIType : int { kTrades = 0, kAlerts = 1 };      // any other shows trades too
    enum Type : int { kTable = 1, kTicker = 2 };         // of trades; any other is a ticker too
    enum SortField : int { kByTime = 0, kBySymbol = 1 }; // of alerts
    enum class SortState : int { None = 0, Descending = 1, Ascending = 2 };
    static constexpr int kNoColumn = -999;
    static constexpr int kMostColumns = 21;
    static constexpr int kMostTables = 5;

    DUDModeData();

    void CopyFrom(const CModeData& source) override { *this = static_cast<const DUDModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;

    void ApplyDefaultFonts() override;
    void ResetFonts() override;
    void ApplyUserFlags() override;
    void SetParamHead(const CString& list) override; // a name and "|" may stand before it

    const CListID* GetListID() const override { return &listID; }
    void SetListID(const CListID& list) override { listID = list; }
    bool UsesSymbolList() const override { return true; }
    bool IsSymbolLocked() const override { return lockSymbol; }
    int GetColumn() const override { return column; }
    void SetColumn(int count) override { column = count; }

    bool ShowsAlerts() const { return uiType == kAlerts; }
    bool ShowsTable() const { return !ShowsAlerts() && type == kTable; }
    bool ShowsTicker() const { return !ShowsAlerts() && type != kTable; }
    bool NeedsList() const { return !ShowsAlerts() || filterProd; }
    int GetTableCount() const { return std::clamp(column, 1, kMostTables); }

    int GetSpeed() const { return marquee.GetSpeed(); }
    void SetSpeed(int speed) { marquee.SetSpeed(speed); } // nothing for one that does not exist

    // Of alerts or of trades, whichever are shown; without the symbol's own columns.
    const std::vector<CString>& GetColumnList() const { return ShowsAlerts() ? alertCheckField : checkField; }
    std::vector<int> GetAvailableSources() const; // among those that were chosen
    void ResetColumnWidths();                     // for all columns that a list can have

    int uiType = kAlerts;
    int type = kTable;
    CMarqueeData marquee;
    int column = 1;
    CListID listID;
    int stockList = 0;
    int titleList = 0;
    int nameField = 0;
    int sortField = kByTime;
    bool showTitle = true;
    bool lockSymbol = false;
    bool showHeader = true;
    bool showUpDownSymbol = true;
    bool showSymbolIDField = true;
    bool showSymbolNameField = true;
    bool filterProd = false; // only alerts of the list's symbols
    std::vector<int> showMsg = {1, 1, 1};
    std::vector<int> showField;

    // Codes of columns, as texts: those that are offered, and those that are shown in their order.
    std::vector<CString> selectField;
    std::vector<CString> checkField;
    std::vector<CString> alertSelectField;
    std::vector<CString> alertCheckField;

    int firstCol = -1;
    std::vector<int> columnWidth; // of alerts; 0: as wide as its content
    bool autoCol = true;
    std::vector<int> triggerSource; // AlertKind
    int sortColumn = kNoColumn;     // of alerts by symbol
    SortState sortState = SortState::None;

    // While the pane lives.
    int filterKind = 0;
    CString filterText;
};
