/*
 * Finds the place of a sign above a point of a chart and draws it there. Both Draw methods first
 * call Place, which stores the rectangle, and then paint only if it lies wholly inside the area.
 * They return true even when that test keeps them from painting; false means that Place found no
 * place.
 */
#include "chart/Markers.h"

#include "draw/ColorSet.h"
#include "resources/pictures/Drawings.h"
#include "resources/texts/Drawings.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

bool CMarker::Place(const CRect& area, CPoint at, CSize size, int gap)
{
    if (!area.Contains(at) || size == CSize{} || area.Width() < size.cx || area.Height() < size.cy) return false;
    // Centred over the point: for (100, 80), a size of 24 by 24 and a gap of 2, the corner is (88,
    // 54).
    CPoint corner{std::max(at.x - size.cx / 2, 0), std::max(at.y - gap - size.cy, 0)};
    if (keepsInside_) {
        // The size test above keeps the lower bound of each clamp from exceeding the upper one.
        corner = {std::clamp(corner.x, area.left, area.right - size.cx),
                  std::clamp(corner.y, area.top, area.bottom - size.cy)};
    }
    rect_ = CRect{0, 0, size.cx, size.cy}.Offset(corner);
    return true;
}

CSize CImageMarker::GetImageSize() { return CImageList(bitmap::EventMarks).GetSize(); }

bool CImageMarker::Draw(CDC& dc, const CRect& area, CPoint at, int scheme)
{
    const CImageList images(bitmap::EventMarks);
    if (!Place(area, at, images.GetSize(), gap_)) return false;
    if (IsInside(area)) images.Draw(dc, scheme, GetRect().TopLeft());
    return true;
}

bool CCircleMarker::Draw(CDC& dc, const CFont& font, const CColorSet& colors, const CRect& area, CPoint at,
                         int diameter)
{
    constexpr int kSmallest = 24;
    constexpr int kTextColor = 462;
    constexpr int kGroundColor = 463;
    diameter = std::max(diameter, kSmallest);
    if (!Place(area, at, {diameter, diameter}, 0)) return false;
    if (!IsInside(area)) return true;

    const CString sign(text::ExRightsMark);
    LOGFONT fitting = font.GetLogFont();
    // A negative height measures the characters themselves. A diameter of 24 gives 20 for one
    // character and 10 for each of two.
    fitting.height = -(diameter - 4) / std::max(static_cast<int>(MbLength(sign)), 1);
    const CDCFontSelector selected(dc, CFont(fitting));
    const CDCBrushSelector brush(dc, CBrush{colors.GetColor(kGroundColor)});
    const CColorText ink(dc, colors.GetColor(kTextColor));
    const CBkMode transparent(dc, TRANSPARENT);
    dc.Ellipse(GetRect());
    dc.DrawText(sign, GetRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    return true;
}
