/*
 * Draws an event's picture centred above a point and pushes it back inside the area at the edges.
 */
#include "chart/Markers.h"

#include "resources/pictures/Drawings.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

bool CImageMarker::Draw(CDC& dc, const CRect& area, CPoint at, int scheme)
{
    constexpr int kGap = 2;
    const CImageList images(bitmap::EventMarks);
    const CSize size = images.GetSize();
    if (!area.Contains(at) || size == CSize{} || area.Width() < size.cx || area.Height() < size.cy) return false;
    // The check above keeps each upper limit from falling below its lower one, as clamp demands. A
    // picture of 10 by 12 for the point 50, 40 begins at 45, 26.
    const CPoint corner{std::clamp(at.x - size.cx / 2, area.left, area.right - size.cx),
                        std::clamp(at.y - kGap - size.cy, area.top, area.bottom - size.cy)};
    rect_ = CRect{0, 0, size.cx, size.cy}.Offset(corner);
    images.Draw(dc, scheme, corner);
    return true;
}
