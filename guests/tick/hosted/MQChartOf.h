// A chart without drawing tools and inspector.
#pragma once

#include "tick/views/TickChildWnd.h"

// The mouse handlers are empty and do not call Chart, so moves, clicks and double clicks end here.
template <class Chart>
class CMQChartOf : public Chart
{
public:
    bool UsesDrawingTools() const override { return false; }
    bool CanInspect() const override { return false; }

protected:
    void OnMouseMove(Keys, CPoint) override {}
    void OnLButtonDown(Keys, CPoint) override {}
    void OnLButtonDblClk(Keys, CPoint) override {}
};
