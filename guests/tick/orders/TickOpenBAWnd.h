// What was bid and asked at the opening of each of the last hundred days.
#pragma once

#include "tick/orders/BidAskLinesWnd.h"

// An entry here stands for a whole day, so the places, the axis and the labels all go by date.
class CTickOpenBAWnd : public CBidAskLinesWnd
{
protected:
    std::vector<Line> GetLines(const CStockKey& key) const override;
    void Subscribe(CStockKey& key) const override;
    // True only if the entries differ from those held before.
    bool LoadEntries(const CStockKey& key, std::vector<BidAskEntry>& entries) override;
    int GetFirstShown() const override;
    int EntryToX(const CRect& plot, int entry) const override;
    // Leaves five pixels between the bars of full slots.
    int GetBarWidth() const override { return 7; }
    double GetDifferenceShare() const override { return 0.5; }
    ValueScale GetLineScale() const override;
    void DrawTimeAxis(CDC& dc, const CRect& chart) const override;
    CString FormatEntryTime(const BidAskEntry& entry) const override;
    int& GetScopeSetting(CTickModeData& settings) const override;

private:
    // Empty while a needed value is missing.
    std::optional<BidAskEntry> ReadToday(const CStockKey& key) const;
    // At least one, however narrow the view.
    int CountSlots() const;
};
