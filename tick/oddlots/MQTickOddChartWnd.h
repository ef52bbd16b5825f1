// The chart of odd lots for windows without drawing tools and inspector. It is found by its record.
#pragma once

#include "tick/oddlots/OddTickChart.h"

class CMQTickOddChartWnd : public COddTickChart
{
public:
    bool UsesDrawingTools() const override { return false; }
    bool CanInspect() const override { return false; }

protected:
    void OnMouseMove(Keys, CPoint) override {}
    void OnLButtonDown(Keys, CPoint) override {}
    void OnLButtonDblClk(Keys, CPoint) override {}
};
