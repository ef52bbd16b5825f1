// Levels of support and resistance, with the current price among them.
#pragma once

#include "tick/rows/TickRowsWnd.h"

// The rows live in one vector that each reload empties and fills again, so an element or iterator
// taken from GetLevels() must not be kept across a reload.
class CTickRSInfoWnd : public CCenteredRowsWnd
{
public:
    struct PriceLevel {
        // A whole number, scaled by the decimals of the symbol.
        int price = 0;
        CString name;
        // Set on one row at most.
        bool isCurrent = false;
    };
    const std::vector<PriceLevel>& GetLevels() const { return levels_; } // the highest first

    void OnSymbolChanged() override;
    void OnDataReload() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    int CountRows() const override { return static_cast<int>(levels_.size()); }
    int CountVisibleRows() const override;
    int GetCentralRow() const override;
    void ShowNews() override;
    void OnPaintDraw(CDC& dc) override;

private:
    void LoadLevels();
    CString GetPriceText(int price) const;

    std::vector<PriceLevel> levels_;
};
