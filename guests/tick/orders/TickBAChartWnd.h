// Bids against asks through the day: what is ordered of a future or a market, and of a stock what was traded at the ask
// and at the bid.
#pragma once

#include "chart/TimeAxis.h"
#include "tick/orders/BidAskLinesWnd.h"

class CTickBAChartWnd : public CBidAskLinesWnd
{
protected:
    std::vector<Line> GetLines(const CStockKey& key) const override;
    void Subscribe(CStockKey& key) const override;
    bool LoadEntries(const CStockKey& key, std::vector<BidAskEntry>& entries) override;
    void ForgetEntries() override;
    int EntryToX(const CRect& plot, int entry) const override;
    double GetDifferenceShare() const override { return 0.28; }
    ValueScale GetLineScale() const override;
    void DrawTimeAxis(CDC& dc, const CRect& chart) const override;
    CString FormatEntryTime(const BidAskEntry& entry) const override;
    int& GetScopeSetting(CTickModeData& settings) const override;

private:
    BidAskEntry ReadOrders(const CStockKey& key, int entry) const;
    int CountOrders(const CStockKey& key) const;

    CTimeAxis axis_;
    int told_ = 0; // entries of the series that it has taken in
};
