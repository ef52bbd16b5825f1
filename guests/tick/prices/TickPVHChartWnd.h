// Traded volume by price as bars beside a scale of prices.
#pragma once

#include "chart/ValueScale.h"
#include "tick/prices/TickPVHWnd.h"

// The end of the scale of volumes, with some room above the largest one.
int CalcVolumeMaximum(double largest);
// The parts into which its width is divided, as fit to its end as there is room; 0: not even one has room.
int CalcVolumeTicks(int maximum, int width, int digitWidth, int labelWidth);

class CTickPVHChartWnd : public CTickPVHWnd
{
protected:
    void DrawSessions(CDC& dc, CStockKey& key) override;
    int CountVisibleRows() const override { return CountRows(); } // all of them

private:
    struct Plot {
        CRect rect;
        ValueScale prices;
        int mostVolume = 0;
        int VolumeToX(double volume) const;
    };
    ValueScale CalcPriceRange(const CStockKey& key) const; // empty without rows
    void DrawPriceAxis(CDC& dc, const Plot& plot, const CStockKey& key) const;
    void DrawPriceLabel(CDC& dc, const Plot& plot, const CStockKey& key, int price) const;
    void DrawVolumeAxis(CDC& dc, const Plot& plot, int ticks) const;
    void DrawBars(CDC& dc, const Plot& plot);
};
