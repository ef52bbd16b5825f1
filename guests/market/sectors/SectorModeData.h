// The settings of the pane for the flow of money by sector.
#pragma once

#include "model/ModeData.h"

class CSectorModeData : public CModeData
{
public:
    enum Layout : int { kChartInTable = 1, kChartBelow = 2 };
    enum Type : int { kChangeRatio = 1, kTurnoverShare = 2, kShareGap = 3 }; // what sectors are compared by
    enum SortType : int { kUnsorted = 0, kDescending = 1, kAscending = 2 };
    enum Table : int { kSectors = 0, kSubIndustries = 1, kStocks = 2, kTables }; // of the lists with a value for each
    static constexpr int kFields = 8;

    CSectorModeData();

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CSectorModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;

    int GetSortColumn() const { return sortColumn; }
    void SetSortColumn(int column) { sortColumn = sortType != kUnsorted ? column : -1; }
    bool GetShowField(int field) const
    {
        return field >= 0 && field < kFields && showField[static_cast<std::size_t>(field)];
    }
    const CString& GetActiveSymbol(int table) const;
    void SetActiveSymbol(int table, const CString& symbol);
    unsigned GetScreenStart(int table) const { return GetEntry(screenStart, table); }
    void SetScreenStart(int table, unsigned row) { SetEntry(screenStart, table, row); }
    unsigned GetSortField(int table) const { return GetEntry(sortFieldIds, table); }
    unsigned GetSortState(int table) const { return GetEntry(sortStates, table); }
    void SetSort(int table, unsigned field, unsigned state);

    bool showTitle = true;
    CString groupId; // of pages older than the next two
    CString groupIdx;
    CString groupSubIdx; // "group,category"
    bool showTable = true;
    bool showChart = true;
    int layout = kChartBelow;
    bool showTab = true;
    int type = kChangeRatio;
    int sortType = kUnsorted;
    int sortColumn = -1;
    bool cycleMode = false; // the table shows one page after the other
    int cycleSec = 5;
    std::vector<int> showField;
    bool showHeader = true;
    bool showUpDownSymbol = true;
    bool showSuttle = true;
    bool showIdxInfo = false; // sub-industries and stocks of the active sector
    bool showScrollbar = true;
    bool chartRotate = false;
    bool showScatter = false;
    int chartCycleTime = 5;
    int csTabType = 1; // of the stocks, from 1 on
    int fiTabType = 0; // of the sub-industries, from 0 on
    bool nationalIndex = false;
    int dynamic = 0; // the bubbles' view

    std::vector<CString> activeSymbolIds;
    std::vector<unsigned> screenStart;
    std::vector<unsigned> sortFieldIds;
    std::vector<unsigned> sortStates;
    std::vector<unsigned> separateRate; // of the columns, and of the two member lists: a part and its whole each

private:
    static unsigned GetEntry(const std::vector<unsigned>& list, int table);
    static void SetEntry(std::vector<unsigned>& list, int table, unsigned value);
};
