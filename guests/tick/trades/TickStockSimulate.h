// The trial matches of a stock's auctions.
#pragma once

#include "RvProxy/Ticks.h"
#include "tick/views/TickTSWnd.h"

class CTickStockSimulate : public CTickTSWnd
{
public:
    int GetTickKind() const override { return tick::TrialStocks; }
    std::vector<int> GetColumns() const override;
    CString GetColumnTitle(int field) const override;

protected:
    bool HasOrderButton() const override;
    int MapChartIndex(int) const override { return -1; } // the chart shows trades
    void UpdateTicks(CStockKey& key) override;
    void DrawList(CDC& dc) override;
};
