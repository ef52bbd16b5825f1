// What was traded of a symbol at each price: today, and on the ten days before.
#pragma once

#include "KYPVHssion/SessionArray.h"

class CStockKey;

class CPriceVolumes
{
public:
    static constexpr int kMostZoom = 6; // 0 fits itself

    void Clear();
    bool AddTrades(const CStockKey& key); // those that have come; false: none
    void LoadHistory(const CStockKey& key);

    enum class Period { OneDay = 1, TenDays = 2 };
    CSessionArray GetRows(Period period) const;
    static int GetZoomCapacity(int zoom); // rows that a view shows
    static int FindFittingZoom(int rows);

private:
    CSessionArray today_;
    CSessionArray history_;
    int trades_ = 0;        // that are in it
    bool hasToday_ = false; // the history
};
