/*
 * Turns a press or a confirm key into the erasing of the drawings at the mouse, and arrow keys
 * into small steps of the mouse itself.
 */
#include "chart/tools/EraserTool.h"

ToolAnswer CEraserTool::OnChartMouse(CToolPaneBase& chart, Mouse what, Keys, CPoint at)
{
    const bool isPress = what == Mouse::Press || what == Mouse::DoubleClick;
    if (!isPress || chart.HitSubChart(at) == kNoSubChart) return ToolAnswer::NotTaken;
    chart.EraseDrawings(at);
    return ToolAnswer::Taken;
}

ToolAnswer CEraserTool::OnChartKey(CToolPaneBase& chart, const Key& key)
{
    // The mouse is the only cursor here, so a key moves it by one pixel, or by three with Control
    // held.
    const int step = key.held.control ? 3 : 1;
    const CPoint way{key.code == VK_LEFT    ? -step
                     : key.code == VK_RIGHT ? step
                                            : 0,
                     key.code == VK_UP     ? -step
                     : key.code == VK_DOWN ? step
                                           : 0};
    if (way == CPoint{} && !IsConfirmKey(key)) return ToolAnswer::NotTaken;
    const CRect room = chart.GetChartRect();
    const CPoint at = GetMouse(chart);
    // With the mouse outside the chart the key is still taken, but does nothing.
    if (!room.Contains(at)) return ToolAnswer::Taken;
    if (IsConfirmKey(key)) chart.EraseDrawings(at);
    else MoveMouse(chart, Confine(at + way, room));
    return ToolAnswer::Taken;
}
