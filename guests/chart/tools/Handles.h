// What each kind of drawing is like, and where a selected one can be taken hold of.
#pragma once

#include "chart/tools/Geometry.h"
#include "resources/colors/Schemes.h"

enum class HandleClass { None, One, Two, Box };

struct ToolTraits {
    int kind = 0;
    std::optional<int> cursor = {}; // its place in each scheme's run of cursors
    HandleClass handles = HandleClass::None;
    int anchors = 2;
    // The scheme's colours for it; none: it has no such colour, or always the same.
    std::optional<color::Slot> line = {};
    std::optional<color::Slot> fill = {};
    bool isShape = false; // drawn before the bars
};
const ToolTraits& GetToolTraits(int kind);

// From which anchor a handle has its time and its price: 0, 1, or neither. With none at all it is the whole drawing.
struct Handle {
    static constexpr int kNeither = -1;
    CPoint at;
    int timeOf = kNeither;
    int priceOf = kNeither;
    bool IsBody() const { return timeOf == kNeither && priceOf == kNeither; }
};

// Of a drawing whose first two anchors lie there. Where they overlap, the earlier one counts.
std::vector<Handle> GetHandles(HandleClass handles, CPoint first, CPoint second);
CRect GetHandleRect(CPoint at);
std::optional<Handle> HitTestHandles(HandleClass handles, CPoint first, CPoint second, CPoint at);
