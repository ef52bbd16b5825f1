// Sets of pixels: what a context may draw on, what a window must draw again, where a figure is hit.
#pragma once

#include "core/Geometry.h"

#include <memory>
#include <vector>

class QRegion;

class CRgn
{
public:
    CRgn(); // empty
    explicit CRgn(const CRect& rect);
    static CRgn Ellipse(const CRect& rect);
    static CRgn Polygon(const std::vector<CPoint>& points); // what lies inside by the rule of even and odd

    bool IsEmpty() const;
    bool Contains(CPoint at) const;
    CRect GetRgnBox() const;
    [[nodiscard]] CRgn Offset(CPoint by) const;

    friend CRgn operator&(const CRgn& a, const CRgn& b);
    friend CRgn operator|(const CRgn& a, const CRgn& b);
    friend CRgn operator-(const CRgn& a, const CRgn& b);
    friend bool operator==(const CRgn& a, const CRgn& b);

    // The window layer's own.
    explicit CRgn(const QRegion& pixels);
    const QRegion& GetPixels() const { return *pixels_; }

private:
    std::shared_ptr<const QRegion> pixels_;
};
