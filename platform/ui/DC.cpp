/*
 * Draws lines, shapes, fills, gradients and pictures on a surface of pixels. Callers pass logical
 * units; Map() folds the mapping mode, origins, extents and the canvas scale into one scale and
 * shift per axis, and LPtoDP and ToDevice apply them. Shapes become regions of device pixels that
 * Fill paints with the brush, while DrawOutline draws the pen's lines from points already mapped.
 * What is drawn is held to clip_, which is kept in device pixels, starts as the canvas limit and
 * can only shrink. A change to a mapping setting must go through Remap, or the axes go stale.
 */
#include "ui/DC.h"

#include "ui/Bitmap.h"
#include "ui/SystemColors.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Surface.h"

#include <QPainterPath>
#include <cmath>

namespace
{
// The top byte of a QRgb is its alpha. This mask leaves it out, so that inverting and xor change
// the colours of a pixel but not its alpha.
constexpr QRgb kAllColors = 0x00FFFFFF;
constexpr QRgb kWholePixel = 0xFFFFFFFF;
constexpr int kStyleMask = 0xF;

// The first value says which bits of the old pixel stay, the second which bits are then flipped
// in. Copying keeps none, so the flipped bits are the colour itself; R2_NOT keeps all and flips
// every colour bit.
Ink MakeInk(int rop, COLORREF color)
{
    switch (rop) {
    case R2_NOT: return {kWholePixel, kAllColors};
    case R2_XORPEN: return {kWholePixel, ToToolkit(color) & kAllColors};
    default: return {0, ToToolkit(color)};
    }
}

// Lengths on and off in turn: pixels for a thin line, widths for a wide one.
std::span<const int> GetDashes(int style)
{
    static constexpr int kDash[] = {18, 6};
    static constexpr int kDot[] = {3, 3};
    static constexpr int kDashDot[] = {9, 6, 3, 6};
    static constexpr int kDashDotDot[] = {9, 3, 3, 3, 3, 3};
    // The mask drops the flags for line ends, which share the number with the dash style. An empty
    // result means a line without gaps.
    switch (style & kStyleMask) {
    case PS_DASH: return kDash;
    case PS_DOT: return kDot;
    case PS_DASHDOT: return kDashDot;
    case PS_DASHDOTDOT: return kDashDotDot;
    default: return {};
    }
}

// Gives the area that the pen covers, to be filled like a shape. With flat ends and width 3, a
// line from x = 10 to 20 spans 10.484 to 20.484, which holds the middles of pixels 10 to 19.
QPainterPath MakeWideLine(std::span<const CPoint> points, const CPen& pen, int width)
{
    // A line of odd width has a middle pixel, one of even width lies between two. The bit less decides that of two
    // pixels just touched the first is drawn and the last is not.
    const double middle = (width % 2 ? 0.5 : 0) - 1.0 / 64;
    QPolygonF line;
    for (const CPoint point : points)
        line << QPointF(point.x + middle, point.y + middle);
    QPainterPath path;
    // A closed line gives up its repeated last point and is closed as a path, so that its first
    // corner gets a join like the others instead of two ends.
    if (line.size() > 2 && line.isClosed()) {
        line.pop_back();
        path.addPolygon(line);
        path.closeSubpath();
    } else {
        path.addPolygon(line);
    }

    QPainterPathStroker stroker;
    stroker.setWidth(width);
    stroker.setJoinStyle(Qt::RoundJoin);
    const auto ends = pen.style & PS_ENDCAP_FLAT     ? Qt::FlatCap
                      : pen.style & PS_ENDCAP_SQUARE ? Qt::SquareCap
                                                     : Qt::RoundCap;
    stroker.setCapStyle(ends);
    // The ends of a dash belong to its length, or they would close the gaps.
    double reach = ends == Qt::FlatCap ? 0 : 1 - 1.0 / 64;
    // The stroker counts dashes in pen widths, and the table's lengths are thirds of one here.
    // Round and square ends add half a width on each side, so a dash is shortened and the gap
    // after it lengthened by nearly one width. A dot of 3 / 3 = 1 width keeps 1/64, so its length
    // never falls to zero.
    QList<qreal> dashes;
    for (const int length : GetDashes(pen.style)) {
        dashes << length / 3.0 - reach;
        reach = -reach;
    }
    if (!dashes.empty()) stroker.setDashPattern(dashes);
    return stroker.createStroke(path);
}

void FillPath(Surface& surface, const QPainterPath& path, int rop, COLORREF color, const QRegion& clip)
{
    QPainter& painter = surface.GetPainter(path.boundingRect().toAlignedRect(), clip);
    painter.setCompositionMode(rop == R2_NOT      ? QPainter::RasterOp_NotDestination
                               : rop == R2_XORPEN ? QPainter::RasterOp_SourceXorDestination
                                                  : QPainter::CompositionMode_SourceOver);
    painter.fillPath(path, QColor::fromRgb(ToToolkit(color)));
    // The painter is the surface's own and is used again. The picture calls set no mode, so the
    // plain one has to be put back.
    painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
}

// The pixels of a shape that lie at its edge.
CRgn GetEdge(const CRgn& shape, int width)
{
    // A pixel is inside if the pixels at this distance to its left, right, top and bottom all
    // belong to the shape. In a row of pixels 0 to 9 with width 1, the shifted copies share 1 to
    // 8, which leaves 0 and 9 as the edge.
    return shape - (shape.Offset({width, 0}) & shape.Offset({-width, 0}) & shape.Offset({0, width}) &
                    shape.Offset({0, -width}));
}

// Flattens curves into whole pixels. Neighbouring points that round to the same pixel are merged,
// so that no line without length is drawn.
std::vector<CPoint> ToPoints(const QPainterPath& path)
{
    std::vector<CPoint> points;
    for (const QPointF& point : path.toFillPolygon()) {
        const CPoint pixel{qRound(point.x()), qRound(point.y())};
        if (points.empty() || pixel != points.back()) points.push_back(pixel);
    }
    return points;
}

// The rectangle between two corners, whichever they are: a mapping may turn it over.
CRect Span(CPoint a, CPoint b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

int Scale(int value, double scale) { return static_cast<int>(std::lround(value * scale)); }
} // namespace

CDC::CDC(Canvas canvas) : canvas_(std::move(canvas))
{
    // A limit larger than the surface is cut here, so that no clip region reaches beyond its
    // pixels.
    canvas_.limit = canvas_.limit & CRgn(canvas_.surface->GetRect());
    clip_ = canvas_.limit;
    Map();
}

CDC::~CDC() = default;

// The width of a pen or frame in pixels, taken from the horizontal scale alone. It is at least 1,
// so a line does not vanish when scaled down: 1 unit at 0.25 rounds to 0 and becomes 1.
int CDC::GetWidth(int units) const { return std::max(1, Scale(units, std::abs(x_.scale))); }

// Takes the region in device pixels, already mapped; callers with logical units convert first.
void CDC::Fill(const CRgn& region, const CBrush& brush, int rop)
{
    if (brush.style == BrushStyle::Null) return;
    const QRegion allowed = region.GetPixels() & clip_.GetPixels();
    const Ink ink = MakeInk(rop, brush.color);
    if (brush.style == BrushStyle::Solid) return GetSurface().Fill(allowed.boundingRect(), ink, allowed);

    // The gaps of a pattern show the background colour only when copying. With the other modes
    // they leave the old pixels as they are.
    if (rop == R2_COPYPEN) GetSurface().Fill(allowed.boundingRect(), MakeInk(rop, bkColor_), allowed);
    static constexpr int kEveryOther[] = {1, 1};
    const CRect box = FromToolkit(allowed.boundingRect());
    // The pattern starts according to the pixel's place on the surface, not in the box: pixels
    // with an even x + y are drawn. Two fills side by side therefore join without a seam, wherever
    // each begins.
    for (int y = box.top; y < box.bottom; ++y)
        GetSurface().DrawLine({box.left, y}, {box.right, y}, ink, kEveryOther, (box.left + y) & 1, allowed);
}

void CDC::DrawOutline(std::span<const CPoint> points)
{
    if (pen_.style == PS_NULL || points.size() < 2) return;
    const int width = GetWidth(pen_.width);
    if (width > 1 && !IsPenThin())
        return FillPath(GetSurface(), MakeWideLine(points, pen_, width), rop_, pen_.color, clip_.GetPixels());
    // Where a thin line is several pixels wide, it is drawn as many times: a path would take too long for a chart.
    const Ink ink = MakeInk(rop_, pen_.color);
    // The copies lie side by side across the main direction of each segment: a steep one is
    // repeated to the right, a flat one downwards. The count of drawn pixels runs on from segment
    // to segment, so dashes continue round a corner, and starts anew for each copy, so the copies
    // have their gaps in the same places.
    for (int line = 0; line < width; ++line) {
        int drawn = 0;
        for (std::size_t i = 1; i < points.size(); ++i) {
            const CPoint way = points[i] - points[i - 1];
            const CPoint aside = std::abs(way.y) > std::abs(way.x) ? CPoint{line, 0} : CPoint{0, line};
            drawn += GetSurface().DrawLine(
                points[i - 1] + aside, points[i] + aside, ink, GetDashes(pen_.style), drawn, clip_.GetPixels());
        }
    }
}

// A thin solid pen colours the shape's own edge. False for all others, which go along an outline.
bool CDC::DrawShape(const CRgn& shape, const CRgn& edge)
{
    const bool isThin = IsPenThin() && GetDashes(pen_.style).empty() && pen_.style != PS_NULL;
    // The inside is filled without the edge, so that each pixel is touched once. With R2_XORPEN
    // the colours of brush and pen would otherwise mix along the edge.
    Fill(isThin ? shape - edge : shape, brush_, rop_);
    if (isThin) Fill(edge, {pen_.color}, rop_);
    return isThin;
}

void CDC::LineTo(CPoint to)
{
    // The position is kept in logical units and moves even if the pen draws nothing. A mapping
    // changed between two calls thus applies to the start of the next line too.
    const CPoint from = std::exchange(position_, to);
    const CPoint ends[] = {LPtoDP(from), LPtoDP(to)};
    DrawOutline(ends);
}

void CDC::Polyline(const std::vector<CPoint>& points)
{
    std::vector<CPoint> pixels;
    pixels.reserve(points.size());
    for (const CPoint point : points)
        pixels.push_back(LPtoDP(point));
    DrawOutline(pixels);
}

void CDC::Polygon(const std::vector<CPoint>& points)
{
    if (points.size() < 2) return;
    std::vector<CPoint> pixels;
    pixels.reserve(points.size() + 1);
    for (const CPoint point : points)
        pixels.push_back(LPtoDP(point));
    // The outline must end where it began, or its last side would be missing. MakeWideLine also
    // recognizes a closed line by this.
    if (pixels.back() != pixels.front()) pixels.push_back(pixels.front());
    Fill(CRgn::Polygon(pixels), brush_, rop_);
    DrawOutline(pixels);
}

void CDC::Rectangle(const CRect& rect)
{
    const CRect r = ToDevice(rect);
    if (r.IsEmpty()) return;
    const CRgn shape(r);
    const int thin = GetWidth(1);
    if (DrawShape(shape, shape - CRgn(r.Inflate(-thin, -thin)))) return;
    // Right and bottom lie just outside the rectangle, so the line runs through the last pixels
    // within: a rectangle of 10 by 5 at 0, 0 has its far corner at 9, 4.
    const CPoint first = r.TopLeft(), last{r.right - 1, r.bottom - 1};
    const CPoint outline[] = {first, {last.x, first.y}, last, {first.x, last.y}, first};
    DrawOutline(outline);
}

void CDC::Ellipse(const CRect& rect)
{
    const CRect r = ToDevice(rect);
    if (r.IsEmpty()) return;
    const CRgn shape = CRgn::Ellipse(r);
    if (DrawShape(shape, GetEdge(shape, GetWidth(1)))) return;
    QPainterPath path;
    // One pixel less in each direction, since the outline runs through pixels and not along their
    // borders.
    path.addEllipse(r.left, r.top, r.Width() - 1, r.Height() - 1);
    DrawOutline(ToPoints(path));
}

void CDC::FillRect(const CRect& rect, const CBrush& brush)
{
    // A solid rectangle goes straight to the surface without a region being built for it.
    if (brush.style != BrushStyle::Solid) return Fill(CRgn(ToDevice(rect)), brush, R2_COPYPEN);
    GetSurface().Fill(ToToolkit(ToDevice(rect)), MakeInk(R2_COPYPEN, brush.color), clip_.GetPixels());
}

// The background colour changes too, so that a text written over it has no other colour behind it.
void CDC::FillSolidRect(const CRect& rect, COLORREF color)
{
    bkColor_ = color;
    FillRect(rect, {color});
}

void CDC::FillRgn(const CRgn& region, const CBrush& brush) { Fill(ToDevice(region), brush, R2_COPYPEN); }

void CDC::FrameRect(const CRect& rect, const CBrush& brush)
{
    const CRect r = ToDevice(rect);
    const int thin = GetWidth(1);
    // The frame lies wholly inside the rectangle and is one unit thick, at least one pixel.
    Fill(CRgn(r) - CRgn(r.Inflate(-thin, -thin)), brush, R2_COPYPEN);
}

void CDC::GradientFill(const CRect& rect, COLORREF from, COLORREF to, Gradient direction)
{
    const CRect r = ToDevice(rect);
    const bool across = direction == Gradient::Horizontal;
    // One strip for each device pixel, so a scaled gradient has finer steps. An empty rectangle
    // has no strips.
    const int steps = across ? r.Width() : r.Height();
    for (int i = 0; i < steps; ++i) {
        const auto mix = [i, steps](int first, int last) {
            // Dividing by one less than the number of strips gives the last one exactly the end
            // colour: from 0 to 100 in 5 strips makes 0, 25, 50, 75, 100. A single strip keeps the
            // first colour, and the maximum spares it a division by zero.
            return first + (last - first) * i / std::max(1, steps - 1);
        };
        const COLORREF color = RGB(mix(GetRValue(from), GetRValue(to)),
                                   mix(GetGValue(from), GetGValue(to)),
                                   mix(GetBValue(from), GetBValue(to)));
        const CRect strip = across ? CRect{r.left + i, r.top, r.left + i + 1, r.bottom}
                                   : CRect{r.left, r.top + i, r.right, r.top + i + 1};
        GetSurface().Fill(ToToolkit(strip), MakeInk(R2_COPYPEN, color), clip_.GetPixels());
    }
}

// The brush's colour does not matter, as R2_NOT ignores it. The same call again restores the
// pixels.
void CDC::InvertRect(const CRect& rect) { Fill(CRgn(ToDevice(rect)), {}, R2_NOT); }

// The left and top line go up to the opposite corners, which belong to the other two.
void CDC::Draw3dRect(const CRect& rect, COLORREF topLeft, COLORREF bottomRight)
{
    const auto [left, top, right, bottom] = rect;
    FillRect({left, top, right - 1, top + 1}, {topLeft});
    FillRect({left, top, left + 1, bottom - 1}, {topLeft});
    FillRect({right - 1, top, right, bottom}, {bottomRight});
    FillRect({left, bottom - 1, right, bottom}, {bottomRight});
}

void CDC::DrawEdge(const CRect& rect, unsigned edge, unsigned sides)
{
    struct Part {
        unsigned border;
        int topLeft;
        int bottomRight;
        int depth;
    };
    // The outer lines have depth 0 and the inner ones depth 1. An edge may combine one of each,
    // and every matching row is drawn.
    static constexpr Part kParts[] = {
        {BDR_RAISEDOUTER, COLOR_3DLIGHT, COLOR_3DDKSHADOW, 0},
        {BDR_SUNKENOUTER, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT, 0},
        {BDR_RAISEDINNER, COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW, 1},
        {BDR_SUNKENINNER, COLOR_3DDKSHADOW, COLOR_3DLIGHT, 1},
    };
    for (const Part& part : kParts) {
        if (!(edge & part.border)) continue;
        // The inner line moves in only from sides that are drawn. With BF_TOP alone it keeps the
        // full width one unit lower; with all sides, 0, 0, 10, 10 becomes 1, 1, 9, 9.
        const CRect r{rect.left + (sides & BF_LEFT ? part.depth : 0),
                      rect.top + (sides & BF_TOP ? part.depth : 0),
                      rect.right - (sides & BF_RIGHT ? part.depth : 0),
                      rect.bottom - (sides & BF_BOTTOM ? part.depth : 0)};
        const CBrush light{GetSysColor(part.topLeft)}, shadow{GetSysColor(part.bottomRight)};
        if (sides & BF_LEFT) FillRect({r.left, r.top, r.left + 1, r.bottom}, light);
        if (sides & BF_TOP) FillRect({r.left, r.top, r.right, r.top + 1}, light);
        // Drawn after the light sides, so the shadow takes the two corners that they share.
        if (sides & BF_RIGHT) FillRect({r.right - 1, r.top, r.right, r.bottom}, shadow);
        if (sides & BF_BOTTOM) FillRect({r.left, r.bottom - 1, r.right, r.bottom}, shadow);
    }
}

COLORREF CDC::GetPixel(CPoint at) const
{
    const QPoint pixel = ToToolkit(LPtoDP(at));
    // Reads regardless of the clip region. A point outside the surface gives 0, which cannot be
    // told from a black pixel.
    return GetSurface().GetRect().contains(pixel) ? FromToolkit(GetSurface().GetRow(pixel.y())[pixel.x()]) : COLORREF{};
}

void CDC::BitBlt(const CRect& rect, const CDC& source, CPoint from)
{
    // The part of the source has the size of the target, in logical units. Only with equal scales
    // on both axes is it the same number of pixels and can be copied directly.
    const CRect part = rect.Offset(from - rect.TopLeft());
    if (x_.scale != source.x_.scale || y_.scale != source.y_.scale) return StretchBlt(rect, source, part);
    // The whole part is mapped, not just its first point: where a mapping turns the axis over, the
    // top left pixel comes from another corner.
    const CPoint corner = source.ToDevice(part).TopLeft();
    GetSurface().Copy(ToToolkit(ToDevice(rect)), source.GetSurface(), ToToolkit(corner), clip_.GetPixels());
}

void CDC::StretchBlt(const CRect& rect, const CDC& source, const CRect& from)
{
    // The part is copied out first, so source and target may overlap on the same surface.
    const QImage part = source.GetSurface().GetPicture().copy(ToToolkit(source.ToDevice(from)));
    const QRect to = ToToolkit(ToDevice(rect));
    GetSurface().GetPainter(to, clip_.GetPixels()).drawImage(to, part);
}

void CDC::DrawBitmap(CPoint at, const CBitmap& bitmap)
{
    // The bitmap's size counts as logical units, so the picture grows with the scale.
    const CSize size = bitmap.GetSize();
    StretchBitmap({at.x, at.y, at.x + size.cx, at.y + size.cy}, bitmap);
}

void CDC::StretchBitmap(const CRect& rect, const CBitmap& bitmap)
{
    if (bitmap.IsEmpty()) return;
    const QRect to = ToToolkit(ToDevice(rect));
    QPainter& painter = GetSurface().GetPainter(to, clip_.GetPixels());
    // Depends on the horizontal scale, not on the size of the rectangle: at scale 1 a stretched
    // picture keeps its hard pixels. It is set each time because the painter remembers it.
    painter.setRenderHint(QPainter::SmoothPixmapTransform, x_.scale != 1);
    painter.drawImage(to, bitmap.GetPicture());
}

// Whatever has only a part of a pixel in there is drawn too.
CRect CDC::GetClipBox() const
{
    const CRect pixels = clip_.GetRgnBox();
    const auto toPoints = [](const Axis& axis, int first, int last) {
        // Undoes the mapping. A negative scale swaps the ends, hence the sorting; at scale 1.5,
        // pixels 1 to 4 give 0.67 to 2.67 and so 0 to 3.
        const auto [low, high] = std::minmax({(first - axis.shift) / axis.scale, (last - axis.shift) / axis.scale});
        return std::pair(static_cast<int>(std::floor(low)), static_cast<int>(std::ceil(high)));
    };
    const auto [left, right] = toPoints(x_, pixels.left, pixels.right);
    const auto [top, bottom] = toPoints(y_, pixels.top, pixels.bottom);
    return {left, top, right, bottom};
}

bool CDC::RectVisible(const CRect& rect) const { return clip_.GetPixels().intersects(ToToolkit(ToDevice(rect))); }
// The clip region is stored in device pixels, so a later change of the mapping does not move it.
void CDC::IntersectClipRect(const CRect& rect) { clip_ = clip_ & CRgn(ToDevice(rect)); }

// Edges are rounded, not sizes, so neighbours still meet: at scale 1.5, 0 to 3 and 3 to 6 become 0
// to 5 and 5 to 9.
int CDC::Axis::ToDevice(int value) const { return static_cast<int>(std::lround(value * scale + shift)); }

void CDC::Map()
{
    const auto ratio = [](int pixels, int units) {
        // An extent of 0 counts as scale 1. This also keeps GetClipBox, which divides by the
        // scale, from dividing by zero.
        return pixels && units ? static_cast<double>(pixels) / units : 1.0;
    };
    x_.scale = mapMode_ == MM_TEXT ? 1 : ratio(viewportExt_.cx, windowExt_.cx);
    y_.scale = mapMode_ == MM_TEXT ? 1 : ratio(viewportExt_.cy, windowExt_.cy);
    if (mapMode_ == MM_ISOTROPIC) {
        // Both axes take the smaller scale and keep their own direction: 2 and -1 become 1 and -1.
        const double scale = std::min(std::abs(x_.scale), std::abs(y_.scale));
        x_.scale = std::copysign(scale, x_.scale);
        y_.scale = std::copysign(scale, y_.scale);
    }
    // The shifts need the scale of the mapping alone, so the canvas scale is multiplied in
    // afterwards. With canvas scale 2, window origin 10 and viewport origin 5 the shift is 2 * (5
    // - 10) = -10, and the value 10 lands on 20 - 10 = 10, twice the viewport origin.
    x_.shift = canvas_.x.shift + canvas_.x.scale * (viewportOrg_.x - windowOrg_.x * x_.scale);
    y_.shift = canvas_.y.shift + canvas_.y.scale * (viewportOrg_.y - windowOrg_.y * y_.scale);
    x_.scale *= canvas_.x.scale;
    y_.scale *= canvas_.y.scale;
}

template <class T>
T CDC::Remap(T& setting, T value)
{
    // Returns the old value so that the caller can put it back. Map() works everything out anew
    // from the settings, so their order does not matter.
    const T previous = std::exchange(setting, value);
    Map();
    return previous;
}

int CDC::SetMapMode(int mode) { return Remap(mapMode_, mode); }
CPoint CDC::SetViewportOrg(CPoint origin) { return Remap(viewportOrg_, origin); }
CPoint CDC::SetWindowOrg(CPoint origin) { return Remap(windowOrg_, origin); }
CSize CDC::SetViewportExt(CSize extent) { return Remap(viewportExt_, extent); }
CSize CDC::SetWindowExt(CSize extent) { return Remap(windowExt_, extent); }

CPoint CDC::LPtoDP(CPoint point) const { return {x_.ToDevice(point.x), y_.ToDevice(point.y)}; }

CRect CDC::ToDevice(const CRect& rect) const { return Span(LPtoDP(rect.TopLeft()), LPtoDP({rect.right, rect.bottom})); }

CRgn CDC::ToDevice(const CRgn& region) const
{
    if (x_.IsPlain() && y_.IsPlain()) return region;
    QRegion pixels;
    // Each rectangle of the region is mapped by itself; shared edges round to the same pixel, so
    // no gaps open between them.
    for (const QRect& part : region.GetPixels())
        pixels += ToToolkit(ToDevice(FromToolkit(part)));
    return CRgn(pixels);
}

CDC::Canvas CDC::MakeCanvas(std::shared_ptr<Surface> surface, const CRgn& limit, double pixelsPerPoint)
{
    if (pixelsPerPoint == 1) return {std::move(surface), limit, {}, {}};
    QRegion pixels;
    // Rounded outwards, so a pixel that is only partly within the limit belongs to it: at 1.5, a
    // part from 1 to 2 covers 1.5 to 3 and takes pixels 1 and 2.
    for (const QRect& part : limit.GetPixels())
        pixels +=
            QRectF(QPointF(part.topLeft()) * pixelsPerPoint, QSizeF(part.size()) * pixelsPerPoint).toAlignedRect();
    const Axis axis{.scale = pixelsPerPoint};
    return {std::move(surface), CRgn(pixels), axis, axis};
}

// The limit is given in points and scaled by MakeCanvas; the base constructor then cuts off
// whatever the rounding put beyond the surface.
CMemDC::CMemDC(CSize size, double pixelsPerPoint)
    : CDC(MakeCanvas(MakeSurface({size.cx, size.cy}, pixelsPerPoint), CRgn(CRect{0, 0, size.cx, size.cy}),
                     pixelsPerPoint))
{
}
