// What a window explains where the mouse rests. A window answers OnToolHitTest with it; one that draws many things
// keeps them here:
//
//     std::optional<ToolTip> OnToolHitTest(CPoint at) override { return tips_.Find(at); }
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"

#include <optional>
#include <vector>

struct ToolTip {
    CRect rect; // as long as the mouse stays in here, this is said
    CString text;
    friend bool operator==(const ToolTip&, const ToolTip&) = default;
};

class CToolTipCtrl
{
public:
    void AddTool(const CRect& rect, CString text) { tools_.push_back({rect, std::move(text)}); }
    void DelAllTools() { tools_.clear(); }

    // The one that was added last, where several overlap.
    std::optional<ToolTip> Find(CPoint at) const;

private:
    std::vector<ToolTip> tools_;
};
