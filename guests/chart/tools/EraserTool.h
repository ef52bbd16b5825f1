/*
 * An eraser that takes presses and keys from the chart and keeps no state of its own.
 */
#pragma once

#include "chart/tools/BaseTool.h"

// Removes all drawings under a click.
class CEraserTool : public CBaseTool
{
public:
    using CBaseTool::CBaseTool;

protected:
    ToolAnswer OnChartMouse(CToolPaneBase& chart, Mouse what, Keys keys, CPoint at) override;
    ToolAnswer OnChartKey(CToolPaneBase& chart, const Key& key) override;
};
