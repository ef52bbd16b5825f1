/*
 * Collects a chart's figures and labels in layers, paints them, and finds the rectangles in which
 * two sketches differ. The Add methods only store; Draw later passes over what lies outside the
 * clip box. FindChanges compares layers by their position, so a chart should add them in the same
 * order each time. GetBounds and GetLabelBounds serve both painting and comparing, and must cover
 * every pixel that is drawn.
 */
#include "chart/Sketch.h"

#include "kyGraphic/DrawFunc.h"
#include "ui/DC.h"

namespace
{
using Label = CSketchLayer::Label;

CRect GetLabelBounds(const Label& label) { return label.rect.Inflate(2, 2); }

bool IsSameLabel(const Label& a, const Label& b)
{
    return a.rect == b.rect && a.color == b.color && a.ground == b.ground && a.shade == b.shade && a.text == b.text;
}

// Around all that is left of two lists without their common beginning and end.
template <class Item>
CRect FindChange(std::span<const Item> a, std::span<const Item> b, auto isSame, auto getBounds)
{
    // From A B C D to A X D, A and D fall away, and the change surrounds B, C and X.
    const auto head = std::ranges::mismatch(a, b, isSame).in1 - a.begin();
    a = a.subspan(head);
    b = b.subspan(head);
    // The tail is sought only in what the head has left, so no item counts for both when equal
    // ones repeat.
    const auto tail = std::mismatch(a.rbegin(), a.rend(), b.rbegin(), b.rend(), isSame).first - a.rbegin();
    CRect change;
    for (const std::span<const Item> rest : {a, b}) {
        for (const Item& item : rest.first(rest.size() - tail))
            change = Unite(change, getBounds(item));
    }
    return change;
}

// Thin lines side by side: a wide pen would make a shape of each of a day's thousands of strokes.
void DrawWideLine(CDC& dc, CPoint from, CPoint to, COLORREF color, int width)
{
    const bool isSteep = std::abs(to.y - from.y) > std::abs(to.x - from.x);
    dc.SelectObject(CPen{PS_SOLID, 1, color});
    // A width of 3 gives the offsets -1, 0 and 1, a width of 4 those from -2 to 1. GetBounds
    // splits the width in the same way.
    for (int line = -(width / 2); line < width - width / 2; ++line) {
        const CPoint aside = isSteep ? CPoint{line, 0} : CPoint{0, line};
        dc.MoveTo(from + aside);
        dc.LineTo(to + aside);
    }
    // LineTo leaves out the last point; the square fills it in at the full width, and closes the
    // joint with a stroke that goes on from there.
    dc.FillSolidRect(CRect{0, 0, width, width}.Offset(to - CPoint{width / 2, width / 2}), color);
}

// One period is drawn, and doubled until it is long enough.
void DrawPattern(CDC& dc, const CRect& line, bool isLevel, int pattern, COLORREF color, COLORREF ground)
{
    constexpr int kPeriod = 8;
    const auto along = [isLevel](int length, int across = 0) {
        return isLevel ? CPoint{length, across} : CPoint{across, length};
    };
    // The pattern is tied to the multiples of 8 on the surface and not to the line's beginning. A
    // part that begins at 13 starts with step 5, so a partial repaint meets the dots that are
    // already there.
    const int phase = (isLevel ? line.left : line.top) & (kPeriod - 1);
    const int length = (isLevel ? line.Width() : line.Height()) + kPeriod;
    CMemDC strip({along(length, 1).x, along(length, 1).y});
    CDrawFunc::DrawArtLine(strip, {}, along(kPeriod), pattern, color, ground);
    // A length of 30 takes two copies, from 8 to 16 and from 16 to 32; the strip cuts off what is
    // too long.
    for (int done = kPeriod; done < length; done *= 2)
        strip.BitBlt(CRect{0, 0, along(done, 1).x, along(done, 1).y}.Offset(along(done)), strip, {});
    dc.BitBlt(line, strip, along(phase));
}

void DrawLabel(CDC& dc, const Label& label)
{
    constexpr unsigned kFormat = DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX;
    const CDCFontSelector font(dc, label.font);
    if (label.ground) dc.FillSolidRect(label.rect, *label.ground);
    if (label.shade) CDrawFunc::DrawAdumbrate(dc, label.text, label.rect, *label.shade, kFormat);
    const CColorText ink(dc, label.color);
    dc.DrawText(label.text, label.rect, kFormat);
}
} // namespace

void CSketchLayer::AddLine(CPoint from, CPoint to, COLORREF color, int width)
{
    figures_.push_back({.from = from, .to = to, .color = color, .detail = std::max(width, 1)});
}

void CSketchLayer::AddPattern(CPoint from, CPoint to, int pattern, COLORREF color, COLORREF ground)
{
    // One pixel is added across the line, since right and bottom are exclusive. Along the line the
    // end point itself is left out, and the start must lie left of it or above it.
    const CPoint thickness = from.y == to.y ? CPoint{0, 1} : CPoint{1, 0};
    figures_.push_back({Kind::Pattern, from, to + thickness, color, ground, pattern});
}

void CSketchLayer::AddFill(const CRect& rect, COLORREF color)
{
    if (!rect.IsEmpty()) figures_.push_back({Kind::Fill, rect.TopLeft(), {rect.right, rect.bottom}, color});
}

void CSketchLayer::AddFrame(const CRect& rect, COLORREF color)
{
    if (rect.IsEmpty()) return;
    AddFill({rect.left, rect.top, rect.right, rect.top + 1}, color);
    AddFill({rect.left, rect.bottom - 1, rect.right, rect.bottom}, color);
    AddFill({rect.left, rect.top, rect.left + 1, rect.bottom}, color);
    AddFill({rect.right - 1, rect.top, rect.right, rect.bottom}, color);
}

void CSketchLayer::AddArrow(const CRect& rect, COLORREF color, bool up)
{
    const int x = rect.CenterPoint().x;
    AddFill({x, rect.top, x + 1, rect.bottom}, color);
    // The tip is the shaft's own end, so the rows begin at 1. In a width of 7 they are 3, 5 and 7
    // pixels wide.
    for (int row = 1; row <= rect.Width() / 2; ++row) {
        const int y = up ? rect.top + row : rect.bottom - 1 - row;
        AddFill({x - row, y, x + row + 1, y + 1}, color);
    }
}

bool CSketchLayer::Touches(const CRect& rect) const
{
    return std::ranges::any_of(figures_, [&rect](const Figure& figure) {
        return figure.kind == Kind::Line && SegmentHitsRect(figure.from, figure.to, rect);
    });
}

CRect CSketchLayer::GetBounds(const Figure& figure)
{
    const auto& [kind, from, to, color, ground, width] = figure;
    if (kind != Kind::Line) return {from.x, from.y, to.x, to.y};
    // A level line from 10, 10 to 20, 10 with a width of 3 covers 9 to 21 across and 9 to 11 down.
    const int before = width / 2, after = width - before;
    return {std::min(from.x, to.x) - before,
            std::min(from.y, to.y) - before,
            std::max(from.x, to.x) + after,
            std::max(from.y, to.y) + after};
}

void CSketchLayer::Draw(CDC& dc, const CRect& clip) const
{
    for (const Figure& figure : figures_) {
        const CRect bounds = GetBounds(figure), part = Intersect(bounds, clip);
        if (part.IsEmpty()) continue;
        const auto& [kind, from, to, color, ground, detail] = figure;
        // Only the visible part of a pattern is built. Level and upright lines are filled like
        // rectangles; a slanting one is drawn whole and left to the clipping of the DC.
        if (kind == Kind::Pattern) DrawPattern(dc, part, bounds.Height() == 1, detail, color, ground);
        else if (kind == Kind::Fill || from.x == to.x || from.y == to.y) dc.FillSolidRect(part, color);
        else DrawWideLine(dc, from, to, color, detail);
    }
    for (const Label& label : labels_) {
        if (!Intersect(GetLabelBounds(label), clip).IsEmpty()) DrawLabel(dc, label);
    }
}

CSketchLayer& CSketch::AddLayer(Shown shown)
{
    // Clear only sets the count back, so a layer from an earlier round is emptied and used again
    // with the memory of its lists.
    if (count_ == std::ssize(layers_)) layers_.emplace_back();
    CSketchLayer& layer = layers_[count_++];
    layer.figures_.clear();
    layer.labels_.clear();
    layer.isPrinted_ = shown == Shown::Always;
    return layer;
}

void CSketch::Draw(CDC& dc) const
{
    // DrawWideLine leaves its pen selected; this puts the caller's back at the end.
    const CDCPenSelector pen(dc, dc.GetCurrentPen());
    const CColorBk ground(dc, dc.GetBkColor());
    const CBkMode transparent(dc, TRANSPARENT);
    const CRect clip = dc.GetClipBox();
    for (const CSketchLayer& layer : std::span(layers_).first(count_)) {
        if (layer.isPrinted_ || !dc.IsPrinting()) layer.Draw(dc, clip);
    }
}

std::vector<CRect> CSketch::FindChanges(const CSketch& before) const
{
    // Stands in for a layer that only one sketch has, so that all of that layer counts as changed.
    const CSketchLayer none;
    std::vector<CRect> changes;
    for (int index = 0; index < std::max(count_, before.count_); ++index) {
        const CSketchLayer& now = index < count_ ? layers_[index] : none;
        const CSketchLayer& old = index < before.count_ ? before.layers_[index] : none;
        for (const CRect change :
             {FindChange<CSketchLayer::Figure>(now.figures_, old.figures_, std::equal_to{}, CSketchLayer::GetBounds),
              FindChange<Label>(now.labels_, old.labels_, IsSameLabel, GetLabelBounds)}) {
            if (!change.IsEmpty()) changes.push_back(change);
        }
    }
    return changes;
}

bool SegmentHitsRect(CPoint from, CPoint to, const CRect& rect)
{
    if (std::max(from.x, to.x) < rect.left || std::min(from.x, to.x) > rect.right) return false;
    if (std::max(from.y, to.y) < rect.top || std::min(from.y, to.y) > rect.bottom) return false;
    // The sign of the cross product tells on which side of the line a corner lies. From 0, 0 to
    // 10, 10 the corners of {6, 0, 8, 2} give 60, 40, 80 and 60: all on one side, so there is no
    // hit although the boxes overlap. A corner on the line adds 0 and makes a hit.
    int sides = 0;
    for (const int x : {rect.left, rect.right}) {
        for (const int y : {rect.top, rect.bottom}) {
            const auto side = std::int64_t{x - from.x} * (to.y - from.y) - std::int64_t{y - from.y} * (to.x - from.x);
            sides += (side > 0) - (side < 0);
        }
    }
    return std::abs(sides) != 4;
}
