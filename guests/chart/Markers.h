// A sign above a point of a chart, for events such as a dividend. It remembers where it stood, for the mouse.
#pragma once

#include "core/Geometry.h"

class CDC;

class CImageMarker
{
public:
    bool Draw(CDC& dc, const CRect& area, CPoint at, int scheme); // within the area; false: it has no place there
    const CRect& GetRect() const { return rect_; }

private:
    CRect rect_;
};
