/*
 * Holds the fixed traits of the drawing kinds and the geometry of their handles. GetToolTraits
 * tells which class of handles a kind has, GetHandles lays them out from two anchor points, and
 * HitTestHandles finds the one under the mouse.
 */
#include "chart/tools/Handles.h"

#include "panes/ToolKinds.h"

namespace
{
using enum HandleClass;

// Found by kind, so the order of the rows is free. Members left out take the defaults of
// ToolTraits.
constexpr ToolTraits kTraits[] = {
    {kTrendTool, 0, Two, 2, color::FirstTool},
    {kVertTool, 1, One, 1, color::FirstTool + 1},
    {kHorzTool, 2, One, 1, color::FirstTool + 2},
    {kParallelTool, 3, Two, 3, color::FirstTool + 3},
    {kFibRetracementTool, 4, Two, 2, color::FirstTool + 4},
    {kGannTool, 5, Two, 2, color::FirstTool + 5},
    {kFibArcTool, 6, Two, 2, color::FirstTool + 6},
    {kFibFanTool, 7, Two, 2, color::FirstTool + 7},
    {kFibSectionTool, 8, One, 1, color::FirstTool + 8},
    {kRateBlockTool, 9, Two, 2, color::FirstTool + 9},
    {kRegressionTool, 10, Two, 2, color::FirstTool + 10},
    {kLineTool, 11, Two, 2, color::FirstTool + 11},
    {kInspectorTool, 12},
    {kEraserTool, 13},
    {kUpArrowTool, 14, One, 1},
    {kDownArrowTool, 15, One, 1},
    {kRectTool, 16, Box, 2, color::RectangleLine, color::RectangleFill, true},
    {kCircleTool, 17, Box, 2, color::CircleLine, color::CircleFill, true},
    {kCommentTool, 18, Box, 2},
};
} // namespace

const ToolTraits& GetToolTraits(int kind)
{
    // An unknown kind gets no handles and no colours. Static, because a reference to it is
    // returned.
    static constexpr ToolTraits kPlain;
    const auto* const found = std::ranges::find(kTraits, kind, &ToolTraits::kind);
    return found != std::end(kTraits) ? *found : kPlain;
}

std::vector<Handle> GetHandles(HandleClass handles, CPoint first, CPoint second)
{
    constexpr int kNeither = Handle::kNeither;
    if (handles == HandleClass::None) return {};
    if (handles == HandleClass::One) return {{first, 0, 0}};
    if (handles == HandleClass::Two) return {{second, 1, 1}, {first, 0, 0}};
    const CPoint middle = Span(first, second).CenterPoint();
    // The order decides which handle wins where a small box makes them overlap: corners, then
    // sides, then the body. A corner such as (second.x, first.y) takes its time from anchor 1 and
    // its price from anchor 0; a side leaves one of the two alone.
    return {
        {second, 1, 1},
        {first, 0, 0},
        {{second.x, first.y}, 1, 0},
        {{first.x, second.y}, 0, 1},
        {{middle.x, first.y}, kNeither, 0},
        {{middle.x, second.y}, kNeither, 1},
        {{first.x, middle.y}, 0, kNeither},
        {{second.x, middle.y}, 1, kNeither},
        {middle},
    };
}

CRect GetHandleRect(CPoint at) { return Span(at, at).Inflate(4, 4); }

std::optional<Handle> HitTestHandles(HandleClass handles, CPoint first, CPoint second, CPoint at)
{
    for (const Handle& handle : GetHandles(handles, first, second)) {
        if (GetHandleRect(handle.at).Contains(at)) return handle;
    }
    return {};
}
