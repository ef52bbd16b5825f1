// Signs above a point of a chart, for events such as a dividend. Each remembers where it stood, for the mouse.
#pragma once

#include "core/Geometry.h"

class CColorSet;
class CDC;
class CFont;

class CMarker
{
public:
    const CRect& GetRect() const { return rect_; }
    // Otherwise one that would leave its area is not drawn.
    void SetKeepInside(bool keepInside) { keepsInside_ = keepInside; }

protected:
    explicit CMarker(bool keepsInside) : keepsInside_(keepsInside) {}
    bool Place(const CRect& area, CPoint at, CSize size, int gap); // false: it has no place at all
    bool IsInside(const CRect& area) const { return Intersect(rect_, area) == rect_; }

private:
    CRect rect_;
    bool keepsInside_;
};

class CImageMarker : public CMarker
{
public:
    CImageMarker() : CMarker(false) {}
    static CSize GetImageSize();
    void SetGap(int gap) { gap_ = gap; }
    bool Draw(CDC& dc, const CRect& area, CPoint at, int scheme);

private:
    int gap_ = 2;
};

// With the character for ex-rights in it.
class CCircleMarker : public CMarker
{
public:
    CCircleMarker() : CMarker(true) {}
    bool Draw(CDC& dc, const CFont& font, const CColorSet& colors, const CRect& area, CPoint at, int diameter = 0);
};
