// The best price of each side of a Hong Kong stock, and below it how much waits at the five best ones, in how many
// orders.
#pragma once

#include "tick/hongkong/TickBATableHKDataWnd.h"

class CTickBidAskWnd : public CTickBATableHKDataWnd
{
public:
    CString GetVolumeText(int level, CBidAskDepthData::Side side) const; // only with a symbol
    CString GetOrderText(int level, CBidAskDepthData::Side side) const;  // "(12)"

protected:
    int CountRows() const override;
    int CountVisibleRows() const override;
    void OnPaintDraw(CDC& dc) override;

private:
    void DrawSide(CDC& dc, const CRect& area, CBidAskDepthData::Side side) const;
};
