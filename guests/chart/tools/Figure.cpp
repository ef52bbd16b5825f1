/*
 * Paints, inverts and hit-tests a figure that a tool has described. Draw and Invert share
 * DrawLines, which cuts the lines near the room before they reach the device context, so that
 * far-off points cost nothing there. Contains asks the same lines, area and band, but not the
 * labels.
 */
#include "chart/tools/Figure.h"

#include "ui/DC.h"

namespace
{
// A wide pen must not end in sight where its line is cut.
constexpr int kOverhang = 8;

void DrawLines(CDC& dc, const std::vector<Polyline>& lines, const CRect& room)
{
    for (const Polyline& line : lines) {
        for (const Polyline& piece : ClipPolyline(line, room.Inflate(kOverhang, kOverhang)))
            dc.Polyline(piece);
    }
}

void FillArea(CDC& dc, Polyline area, const CRect& room, COLORREF color)
{
    // Corners are pulled to the rim instead of cut, which keeps the area one closed polygon.
    for (CPoint& corner : area)
        corner = Confine(corner, room.Inflate(kOverhang, kOverhang));
    dc.FillRgn(CRgn::Polygon(area), {color});
}
} // namespace

bool Figure::IsEmpty() const
{
    const auto isEmpty = [](const Polyline& line) { return line.empty(); };
    return std::ranges::all_of(lines, isEmpty) && std::ranges::all_of(guides, isEmpty) && area.empty() &&
           band.IsEmpty();
}

bool Figure::Contains(CPoint at) const
{
    const auto isHit = [at](const Polyline& line) { return HitTestPolyline(line, at); };
    // Lines may run on beyond the room, where they are not painted, so they must not be hit there
    // either.
    if (!room.Contains(at)) return false;
    return std::ranges::any_of(lines, isHit) || std::ranges::any_of(guides, isHit) || HitTestPolygon(area, at) ||
           band.Contains(at);
}

void Figure::Draw(CDC& dc, const CPen& pen, COLORREF fill, const CFont& font) const
{
    const CBkMode transparent(dc, TRANSPARENT);
    {
        // The order is from the bottom up: area, guides, lines, band. This block ends the clip
        // before the labels, which may leave the room.
        const CDCClipSelector clip(dc, room);
        if (!area.empty()) FillArea(dc, area, room, fill);
        const CDCPenSelector dotted(dc, CPen{PS_DOT, 1, guideColor.value_or(pen.color)});
        DrawLines(dc, guides, room);
        dc.SelectObject(pen);
        DrawLines(dc, lines, room);
        if (!band.IsEmpty()) dc.InvertRect(Intersect(band, room));
    }
    const CDCFontSelector selected(dc, font);
    const CColorText ink(dc, pen.color);
    for (const Label& label : labels) {
        dc.SetBkMode(label.coversAxis ? OPAQUE : TRANSPARENT);
        dc.TextOut(label.topLeft, label.text);
    }
}

void Figure::Invert(CDC& dc) const
{
    const CDCClipSelector clip(dc, room);
    // Shape and labels are left out.
    const CDCPenSelector pen(dc, CPen{});
    const CROP2 invert(dc, R2_NOT);
    DrawLines(dc, lines, room);
    DrawLines(dc, guides, room);
    if (!band.IsEmpty()) dc.InvertRect(Intersect(band, room));
}
