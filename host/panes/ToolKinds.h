// The numbers of the chart tools. Drawings store them, and the commands stand in their order.
#pragma once

#include "model/ToolData.h" // with kCommentTool

inline constexpr int kPointerTool = 0; // selects and moves; active while the customer has chosen no other
inline constexpr int kTrendTool = 1;
inline constexpr int kVertTool = 2;
inline constexpr int kHorzTool = 3;
inline constexpr int kParallelTool = 4;
inline constexpr int kFibRetracementTool = 5;
inline constexpr int kGannTool = 6;
inline constexpr int kFibArcTool = 7;
inline constexpr int kFibFanTool = 8;
inline constexpr int kFibSectionTool = 9;
inline constexpr int kRateBlockTool = 10;
inline constexpr int kRegressionTool = 11;
inline constexpr int kLineTool = 12;
inline constexpr int kInspectorTool = 13;
inline constexpr int kEraserTool = 14;
inline constexpr int kUpArrowTool = 15;
inline constexpr int kDownArrowTool = 16;
inline constexpr int kRectTool = 17;
inline constexpr int kCircleTool = 18;
inline constexpr int kTimeSectionTool = 20;
