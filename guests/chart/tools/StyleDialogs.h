// Each answers with the drawing as the customer wants it. None: he gave it up, or the chart has ended meanwhile.
#pragma once

#include "model/ToolData.h"

#include <optional>

class CWnd;

std::optional<ToolDataItem> EditDrawingColors(CWnd& chart, const ToolDataItem& item);
std::optional<ToolDataItem> EditLineStyle(CWnd& chart, const ToolDataItem& item);
