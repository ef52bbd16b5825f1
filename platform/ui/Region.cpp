/*
 * Wraps the toolkit's pixel regions as values for the rest of the program. Each CRgn holds a
 * shared region that is never changed, so copies are cheap and Offset and the operators build new
 * ones. Ellipse works out its own rows of pixels, while Polygon leaves the filling to the toolkit.
 */
#include "ui/Region.h"

#include "ui/inside/Convert.h"

#include <QPolygon>
#include <QRegion>
#include <cmath>

CRgn::CRgn() : CRgn(QRegion()) {}
CRgn::CRgn(const QRegion& pixels) : pixels_(std::make_shared<const QRegion>(pixels)) {}
CRgn::CRgn(const CRect& rect) : CRgn(QRegion(ToToolkit(rect))) {}

// The toolkit's own ellipses are lopsided when they are small.
CRgn CRgn::Ellipse(const CRect& rect)
{
    std::vector<QRect> rows;
    const double width = rect.Width(), height = rect.Height();
    for (int y = 0; y < rect.Height(); ++y) {
        // Measured at the middle of the row, from -1 to 1. For 4 by 4 pixels the top row gives
        // -0.75 and a gap of 1, the next -0.25 and a gap of 0, so the rows are 2, 4, 4 and 2 wide.
        const double fromMiddle = (2 * y + 1) / height - 1;
        const int gap = static_cast<int>(std::lround((1 - std::sqrt(1 - fromMiddle * fromMiddle)) * width / 2));
        const QRect row(rect.left + gap, rect.top + y, rect.Width() - 2 * gap, 1);
        if (row.isEmpty()) continue;
        // Rows are centred, so an equal left edge means an equal width, and the last rectangle can
        // grow downwards instead.
        if (rows.empty() || rows.back().left() != row.left()) rows.push_back(row);
        else rows.back().setBottom(row.bottom());
    }
    QRegion pixels;
    // setRects relies on rectangles that are sorted from the top and do not overlap, which is how
    // the loop builds them.
    pixels.setRects(rows.data(), static_cast<int>(rows.size()));
    return CRgn(pixels);
}

CRgn CRgn::Polygon(const std::vector<CPoint>& points)
{
    QPolygon polygon;
    for (const CPoint point : points)
        polygon << ToToolkit(point);
    return CRgn(QRegion(polygon, Qt::OddEvenFill));
}

bool CRgn::IsEmpty() const { return pixels_->isEmpty(); }
bool CRgn::Contains(CPoint at) const { return pixels_->contains(ToToolkit(at)); }
CRect CRgn::GetRgnBox() const { return FromToolkit(pixels_->boundingRect()); }
CRgn CRgn::Offset(CPoint by) const { return CRgn(pixels_->translated(ToToolkit(by))); }

CRgn operator&(const CRgn& a, const CRgn& b) { return CRgn(*a.pixels_ & *b.pixels_); }
CRgn operator|(const CRgn& a, const CRgn& b) { return CRgn(*a.pixels_ | *b.pixels_); }
CRgn operator-(const CRgn& a, const CRgn& b) { return CRgn(*a.pixels_ - *b.pixels_); }
bool operator==(const CRgn& a, const CRgn& b) { return *a.pixels_ == *b.pixels_; }
