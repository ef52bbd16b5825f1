/*
 * Draws into one block of 32-bit pixels, by its own loops for fills, lines and copies and by a
 * QPainter for the rest. Both write to the same memory, so neither has to be carried over to the
 * other. Each drawing call first notes in changes_ what it may touch within the clip, then works
 * through the clip's rectangles. The clip must lie within the surface, as the loops are bounded by
 * it alone.
 */
#include "ui/inside/Surface.h"

#include "ui/inside/Convert.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

namespace
{
constexpr std::size_t kMostChanges = 8; // beyond, one rectangle holds the rest

const uchar* AsBytes(const std::vector<QRgb>& pixels) { return reinterpret_cast<const uchar*>(pixels.data()); }

// A region lists its rectangles in bands from top to bottom: those of the bands that the area touches.
std::span<const QRect> FindBands(const QRegion& region, const QRect& area)
{
    const auto first = std::ranges::lower_bound(region, area.top(), {}, &QRect::bottom);
    return {first, std::ranges::upper_bound(first, region.end(), area.bottom(), {}, &QRect::top)};
}

// Where in a row of dashes a line is.
class Dashes
{
public:
    // Lengths are drawn and left out in turn, starting with a drawn one, and must add up to more
    // than 0. With 3 and 1, place 6 is 2 within the pattern: one more pixel is drawn, then one is
    // left out. No lengths at all make a solid line.
    Dashes(std::span<const int> lengths, std::int64_t at) : lengths_(lengths)
    {
        if (lengths.empty()) return;
        std::int64_t whole = 0;
        for (const int length : lengths)
            whole += length;
        at %= whole;
        while (at >= lengths_[place_])
            at -= lengths_[place_++];
        left_ = lengths_[place_] - static_cast<int>(at);
    }

    bool IsOn() const { return place_ % 2 == 0; }
    void Step()
    {
        if (lengths_.empty() || --left_ > 0) return;
        place_ = (place_ + 1) % lengths_.size();
        left_ = lengths_[place_];
    }

private:
    std::span<const int> lengths_;
    std::size_t place_ = 0;
    int left_ = 0;
};
} // namespace

// Both images only point into pixels_, which therefore must be built first and never change its
// size. target_ is there to be painted on, picture_ has the memory as const and is for reading. A
// side below 1 becomes 1, since an image without pixels could not be painted on.
Surface::Surface(CSize size, QRgb color)
    : width_(static_cast<std::size_t>(std::max(size.cx, 1))),
      pixels_(width_ * static_cast<std::size_t>(std::max(size.cy, 1)), color),
      target_(reinterpret_cast<uchar*>(pixels_.data()), std::max(size.cx, 1), std::max(size.cy, 1),
              static_cast<qsizetype>(width_ * sizeof(QRgb)), QImage::Format_RGB32),
      picture_(AsBytes(pixels_), target_.width(), target_.height(), target_.bytesPerLine(), QImage::Format_RGB32)
{
}

Surface::~Surface() = default;

// Piece by piece: what surrounds two corners of a window is all of it.
void Surface::Change(const QRect& area, const QRegion& clip)
{
    for (const QRect& allowed : FindBands(clip, area)) {
        const QRect part = area & allowed;
        const auto holdsIt = [&part](const QRect& known) { return known.contains(part); };
        if (part.isEmpty() || std::ranges::any_of(changes_, holdsIt)) continue;
        if (changes_.size() < kMostChanges) changes_.push_back(part);
        else changes_.back() |= part;
    }
}

void Surface::Fill(const QRect& rect, const Ink& ink, const QRegion& clip)
{
    Change(rect, clip);
    for (const QRect& allowed : FindBands(clip, rect)) {
        const QRect part = rect & allowed;
        if (part.isEmpty()) continue;
        const auto width = static_cast<std::size_t>(part.width());
        QRgb* const first = GetRow(part.top()) + part.left();
        for (int y = part.top(); y <= part.bottom(); ++y) {
            QRgb* const row = GetRow(y) + part.left();
            // Where the result depends on what is there, each pixel is worked out. Otherwise one
            // row is filled and copied to those below.
            if (ink.keep) std::transform(row, row + width, row, [&ink](QRgb pixel) { return ink.On(pixel); });
            else if (row == first) std::fill_n(row, width, ink.flip);
            else std::memcpy(row, first, width * sizeof(QRgb));
        }
    }
}

// The last point is not drawn, so lines joined end to end draw no joint twice. Returns the number
// of steps along the longer axis, whatever the clip hides.
int Surface::DrawLine(CPoint from, CPoint to, const Ink& ink, std::span<const int> dashes, int begun,
                      const QRegion& clip)
{
    const std::int64_t dx = std::abs(std::int64_t{to.x} - from.x), dy = std::abs(std::int64_t{to.y} - from.y);
    const bool steep = dy > dx;
    const std::int64_t length = std::max(dx, dy), rise = std::min(dx, dy);
    if (length == 0) return 0;

    const int stepX = to.x < from.x ? -1 : 1, stepY = to.y < from.y ? -1 : 1;
    if (rise == 0 && dashes.empty()) {
        // From 5 to 10 this covers 5 to 9, and from 10 to 5 it covers 10 to 6: the end is left out
        // either way.
        const QPoint corner(std::min(from.x, to.x + (dx ? 1 : 0)), std::min(from.y, to.y + (dy ? 1 : 0)));
        Fill({corner, QSize(steep ? 1 : static_cast<int>(dx), steep ? static_cast<int>(dy) : 1)}, ink, clip);
        return static_cast<int>(length);
    }
    Change(QRect(ToToolkit(from), ToToolkit(to)).normalized(), clip);
    const int start = steep ? from.y : from.x, step = steep ? stepY : stepX;
    for (const QRect& allowed : clip) {
        // Only the steps within the rectangle are taken: the ends may lie far outside.
        const int low = steep ? allowed.top() : allowed.left(), high = steep ? allowed.bottom() : allowed.right();
        const std::int64_t first =
            std::max<std::int64_t>(0, step > 0 ? std::int64_t{low} - start : start - std::int64_t{high});
        const std::int64_t last =
            std::min(length - 1, step > 0 ? std::int64_t{high} - start : start - std::int64_t{low});

        // Rounds first * rise / length and keeps the remainder, just as if all steps before had
        // been taken, so the line does not break where two clip rectangles meet. With length 4 and
        // rise 2 the offsets are 0, 1, 1, 2; entering at step 2 gives 12 / 8 = 1, rest 4.
        std::int64_t across = (2 * first * rise + length) / (2 * length);
        std::int64_t rest = (2 * first * rise + length) % (2 * length);
        Dashes dash(dashes, begun + first);
        for (std::int64_t along = first; along <= last; ++along) {
            const std::int64_t x = from.x + stepX * (steep ? across : along);
            const std::int64_t y = from.y + stepY * (steep ? along : across);
            if (dash.IsOn() && x >= allowed.left() && x <= allowed.right() && y >= allowed.top() &&
                y <= allowed.bottom()) {
                QRgb& pixel = GetRow(static_cast<int>(y))[x];
                pixel = ink.On(pixel);
            }
            // Steps that the clip hides count as well, or the dashes would shift.
            dash.Step();
            rest += 2 * rise;
            if (rest >= 2 * length) {
                rest -= 2 * length;
                ++across;
            }
        }
    }
    return static_cast<int>(length);
}

void Surface::Copy(const QRect& to, const Surface& source, QPoint from, const QRegion& clip)
{
    const QPoint shift = from - to.topLeft();
    // Only those target pixels for which the source has one.
    const QRect known = to & source.GetRect().translated(-shift);
    // Pixels that move within a surface must not be written over before they are read.
    const bool backwards = &source == this && shift.y() < 0;
    const QRegion region = clip & known;
    Change(known, clip);
    // With several rectangles no order is sure to suit: one may write what another has yet to
    // read. So they read from a copy, whose first pixel belongs to the top left of known.
    if (&source == this && region.rectCount() > 1) {
        const QImage moved = picture_.copy(known.translated(shift));
        for (const QRect& part : region) {
            for (int y = part.top(); y <= part.bottom(); ++y) {
                const auto* const row = reinterpret_cast<const QRgb*>(moved.constScanLine(y - known.top()));
                std::copy_n(row + part.left() - known.left(), part.width(), GetRow(y) + part.left());
            }
        }
        return;
    }
    for (const QRect& part : region) {
        for (int i = 0; i < part.height(); ++i) {
            const int y = backwards ? part.bottom() - i : part.top() + i;
            std::memmove(GetRow(y) + part.left(),
                         source.GetRow(y + shift.y()) + part.left() + shift.x(),
                         static_cast<std::size_t>(part.width()) * sizeof(QRgb));
        }
    }
}

QPainter& Surface::GetPainter(const QRect& area, const QRegion& clip)
{
    // The area is only noted, not enforced: what is painted beyond it, but within the clip, is not
    // recorded.
    Change(area, clip);
    if (!painter_.isActive()) painter_.begin(&target_);
    else if (painterClip_ == clip) return painter_;
    painterClip_ = clip;
    painter_.setClipRegion(clip);
    return painter_;
}

std::shared_ptr<Surface> MakeSurface(QSize points, double pixelsPerPoint, QRgb color)
{
    // Rounded up, so that the last points keep their pixels: 101 points at 1.5 make 152.
    const auto toPixels = [pixelsPerPoint](int length) { return static_cast<int>(std::ceil(length * pixelsPerPoint)); };
    return std::make_shared<Surface>(CSize{toPixels(points.width()), toPixels(points.height())}, color);
}
