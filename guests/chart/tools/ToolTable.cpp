// One line for each tool.
#include "chart/tools/CommentTool.h"
#include "chart/tools/DrawingTools.h"
#include "chart/tools/EraserTool.h"
#include "chart/tools/InspectorTool.h"
#include "chart/tools/ModifyTool.h"
#include "panes/ToolMgr.h"

namespace
{
// The kind is a template argument, so the lambda needs no capture. It goes both into the entry and
// to the constructor, which lets one class serve two kinds, as CArrowTool does for the up and the
// down arrow.
template <class Tool, int kind>
constexpr ToolEntry kTool{kind, []() -> std::unique_ptr<CTool> { return std::make_unique<Tool>(kind); }};

constexpr ToolEntry kTools[] = {
    kTool<CModifyTool, kPointerTool>,
    kTool<CTrendTool, kTrendTool>,
    kTool<CVertTool, kVertTool>,
    kTool<CHorzTool, kHorzTool>,
    kTool<CParallelTool, kParallelTool>,
    kTool<CFibRetracementTool, kFibRetracementTool>,
    kTool<CGannTool, kGannTool>,
    kTool<CFibArcTool, kFibArcTool>,
    kTool<CFibFanTool, kFibFanTool>,
    kTool<CFibSectionTool, kFibSectionTool>,
    kTool<CRateBlockTool, kRateBlockTool>,
    kTool<CLRATool, kRegressionTool>,
    kTool<CLineTool, kLineTool>,
    kTool<CInspectorTool, kInspectorTool>,
    kTool<CEraserTool, kEraserTool>,
    kTool<CArrowTool, kUpArrowTool>,
    kTool<CArrowTool, kDownArrowTool>,
    kTool<CRectTool, kRectTool>,
    kTool<CCircleTool, kCircleTool>,
    kTool<CCommentTool, kCommentTool>,
    kTool<CTimeSectionTool, kTimeSectionTool>,
};

// Hands over the table during static initialisation, so no other code has to call for it. The
// comma operator merely supplies a value for the constant.
[[maybe_unused]] const bool isRegistered = (SetToolTable(kTools), true);
} // namespace
