// The sectors of a market that a pane shows: where they come from, their figures, and the order in which they stand.
#pragma once

#include "core/Missing.h"
#include "kyStock/StockkeyPool.h"

class CSectorModeData;

// A named set of sectors within a group, as the market tells them. The key names both: "1,2".
struct SectorCategory {
    CString group; // "1" Taiwan, "2" mainland China, "3" Hong Kong, "4" one without a market's index
    CString groupName;
    CString key;
    CString name;
    std::vector<std::pair<CString, CString>> sectors; // index, shown name
};
std::vector<SectorCategory> ListSectorCategories();
// The place of the chosen one; of one in the same market, or the first, when it is gone.
int FindSectorCategory(const std::vector<SectorCategory>& categories, const CSectorModeData& settings);

struct SectorRow {
    CString symbol;
    CString name;
    int time = kNoInt;
    CString index = kNoText;
    CString change = kNoText;
    int changeValue = kNoInt;
    int changeRatio = kNoInt; // hundredths of a percent
    int turnover = kNoInt;    // units of 10,000
    double share = kNoReal;   // of the market's turnover, in percent
    double averageShare = kNoReal;
    double GetShareGap() const;         // of the two as they are shown, in hundredths
    double GetCompared(int type) const; // by the chart: CSectorModeData::Type; 0 where it is missing
    friend bool operator==(const SectorRow&, const SectorRow&) = default;
};

class CSectorList
{
public:
    enum Column : int {
        kName,
        kTime,
        kIndex,
        kChange,
        kRatio,
        kTurnover,
        kShare,
        kAverageShare,
        kShareGap,
        kChart,
        kColumns
    };

    // The settings take the first category where they name none that exists.
    void Load(CSectorModeData& settings);
    void Clear();
    CString GetTitle() const { return title_; }

    enum class News { None, Rows, Order, List }; // Order: of the rows, too; List: it must be loaded again
    News OnDataNotify(const RvNotify& notify);

    // --- Rows, in their order.
    int GetCount() const { return static_cast<int>(order_.size()); }
    const SectorRow& GetRow(int row) const
    {
        return rows_[static_cast<std::size_t>(order_[static_cast<std::size_t>(row)])];
    }
    int FindRow(std::string_view symbol) const; // -1: not there
    CStockKey* GetKey(int row) const { return pool_.GetPoolStockKey(GetRow(row).symbol); }
    struct Sorting { // of CSectorModeData; unsorted: as they were told
        int column = -1;
        int sortType = 0;
        int chartType = 0;
        bool IsByFigure() const { return column > kName; }
    };
    void Sort(const Sorting& sorting);

    CStockKey* GetMarketKey(int index) const; // one or two indices; null: there is none
    CString GetSymbols() const;               // joined with ","

private:
    void LoadMarkets(const CString& group, const CString& firstSector);
    SectorRow ReadRow(const SectorRow& before) const;
    int CountWithoutFigure() const;

    CStockkeyPoolMgr pool_;
    CStockkeyPoolMgr marketPool_;
    int handle_ = 0;
    std::vector<CString> markets_;
    std::vector<SectorRow> rows_;
    std::vector<int> order_;
    Sorting sorting_;
    int unplaced_ = 0; // rows that had no figure when they were sorted
    CString title_;
};
