/*
 * Turns a drawing's anchors into spots by which it can be dragged: the kind of tool gives the
 * class, the class gives the list of handles, and the hit test takes the first in that list that
 * holds the point.
 */
#include "chart/tools/Handles.h"

#include "panes/ToolKinds.h"

HandleClass GetHandleClass(int kind)
{
    switch (kind) {
    case kVertTool:
    case kHorzTool:
    case kFibSectionTool:
    case kUpArrowTool:
    case kDownArrowTool: return HandleClass::One;
    case kRectTool:
    case kCircleTool:
    case kCommentTool: return HandleClass::Box;
    // Depends on the order of the constants: a kind added between these two gets two handles.
    default: return kind >= kTrendTool && kind <= kLineTool ? HandleClass::Two : HandleClass::None;
    }
}

// A kind without handles still counts 2 anchors.
int GetAnchorCount(int kind) { return kind == kParallelTool ? 3 : GetHandleClass(kind) == HandleClass::One ? 1 : 2; }

std::vector<Handle> GetHandles(HandleClass handles, CPoint first, CPoint second)
{
    constexpr int kNeither = Handle::kNeither;
    if (handles == HandleClass::None) return {};
    if (handles == HandleClass::One) return {{first, 0, 0}};
    // The second anchor stands first, so it is the one taken when both lie on one spot.
    if (handles == HandleClass::Two) return {{second, 1, 1}, {first, 0, 0}};
    const CPoint middle = Span(first, second).CenterPoint();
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
