// The tools that draw lines and shapes. Each is its geometry.
#pragma once

#include "chart/tools/DrawingTool.h"
#include "chart/tools/Figures.h"

// One whose figure follows from the places of its two anchors.
template <Figure (*make)(CPoint, CPoint, const CRect&)>
class CTwoPointTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override { return make(placed.at[0], placed.at[1], placed.room); }
};

using CTrendTool = CTwoPointTool<MakeTrend>;
using CLineTool = CTwoPointTool<MakeSegment>;
using CGannTool = CTwoPointTool<MakeGannFan>;
using CFibArcTool = CTwoPointTool<MakeFibArcs>;
using CRateBlockTool = CTwoPointTool<MakeSpeedLines>;
using CRectTool = CTwoPointTool<MakeRectangle>;
using CCircleTool = CTwoPointTool<MakeEllipse>;

// The line between its anchors keeps the colour of the scheme.
class CFibFanTool : public CTwoPointTool<MakeFibFan>
{
public:
    using CTwoPointTool::CTwoPointTool;
    Figure MakeFigure(const Placement& placed) const override;
};

class CVertTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override;

protected:
    bool CrossesSubCharts() const override { return true; }
    std::optional<CPoint> ItemAnchorToScreen(const CToolPaneBase&, int subChart, const ChartToolRef&) const override;
    bool IsDuplicate(const Placement& placed, const ToolDataItem& other) const override;
};

// Upright lines at the 1st, 2nd, 3rd, 5th, 8th bar from its anchor, and so on.
class CFibSectionTool : public CVertTool
{
public:
    using CVertTool::CVertTool;
    Figure MakeFigure(const Placement& placed) const override;

    struct Zone {
        int number;
        int x;
    };
    static std::vector<Zone> ComputeZones(const Placement& placed); // those in sight
};

class CHorzTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override;

protected:
    std::optional<CPoint> ItemAnchorToScreen(const CToolPaneBase&, int subChart, const ChartToolRef&) const override;
    bool IsDuplicate(const Placement& placed, const ToolDataItem& other) const override;
};

class CParallelTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override;
    Figure MakeTrackingFigure(const Placement& placed) const override;
};

class CFibRetracementTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override;
    Figure MakeTrackingFigure(const Placement& placed) const override;
};

// Marks a stretch of bars, and opens the report on these days. Nothing is stored.
class CTimeSectionTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override;

protected:
    bool WorksIn(int subChart) const override { return subChart == 0; }
    void Complete(CToolPaneBase& chart, ToolDataItem item) override;
};

// The channel of a linear regression, fitted anew to the bars as they are.
class CLRATool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override;
    Figure MakeTrackingFigure(const Placement& placed) const override;

protected:
    bool WorksIn(int subChart) const override { return subChart == 0; }
};

// Up or down by its kind, as large as the bars are wide, and always in the colour of the scheme.
class CArrowTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;
    Figure MakeFigure(const Placement& placed) const override;

protected:
    void DrawFigure(CDC& dc, const Placement& placed) const override;
};
