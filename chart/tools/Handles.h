// Where a selected drawing can be taken hold of.
#pragma once

#include "chart/tools/Geometry.h"

enum class HandleClass { None, One, Two, Box };
HandleClass GetHandleClass(int kind);
int GetAnchorCount(int kind);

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
