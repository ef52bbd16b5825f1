#include "tick/intraday/MarkPlaces.h"

namespace
{
bool Overlap(const CRect& a, const CRect& b) { return !Intersect(a, b).IsEmpty(); }
CRect MoveBelow(const CRect& rect, const CRect& other) { return rect.Offset({0, other.bottom - rect.top}); }

CRect Evade(const CRect& plot, CRect side, CRect otherSide, const CRect& high, const CRect& low)
{
    const bool hasOtherSide = LiesIn(otherSide, plot);
    if (Overlap(side, high)) {
        if (hasOtherSide && !Overlap(otherSide, low)) return otherSide;
        side = MoveBelow(side, high);
        return !hasOtherSide && Overlap(side, low) ? MoveBelow(side, low) : side;
    }
    if (!Overlap(side, low)) return side;
    if (hasOtherSide) return Overlap(otherSide, high) ? MoveBelow(otherSide, high) : otherSide;
    side = side.Offset({0, low.top - side.bottom});
    return Overlap(side, high) ? MoveBelow(side, low) : side;
}

enum class Across { Left, Right };

DealPlaces Stack(const CRect& plot, const DealGroup& group, Across across, bool isAbove)
{
    const auto [at, half, height] = std::tuple(group.at, group.arrowWidth / 2, group.boxes.front().cy);
    const int step = isAbove ? -height : height;
    DealPlaces places{isAbove, CRect{-half, 0, half, height}.Offset({at.x, isAbove ? at.y - height : at.y})};
    CPoint corner{across == Across::Left ? at.x + half - group.boxes.front().cx : at.x - half, places.arrow.top};
    for (const CSize size : group.boxes) {
        corner.y += step;
        const CRect box = CRect{0, 0, size.cx, height}.Offset(corner);
        if (!LiesIn(box, plot.Inflate(-1, -1))) break;
        places.boxes.push_back(box);
    }
    return places;
}
} // namespace

std::optional<CRect> PlaceMaxVolLabel(const CRect& plot, CPoint top, CSize size, const std::array<CRect, 2>& priceMarks)
{
    const int y = std::max(std::min(top.y - size.cy / 2, plot.bottom - 1 - size.cy), plot.top + 1);
    CRect side = CRect{0, 0, size.cx, size.cy}.Offset({top.x + 1, y});
    CRect otherSide = side.Offset({-size.cx - 1, 0});
    if (side.right > plot.right) std::swap(side, otherSide);
    const CRect place = Evade(plot, side, otherSide, priceMarks[0], priceMarks[1]);
    return LiesIn(place, plot) ? std::optional(place) : std::nullopt;
}

DealPlaces PlaceDealMarks(const CRect& plot, const DealGroup& group)
{
    DealPlaces best;
    for (const bool isAbove : {!group.isBuy, group.isBuy}) {
        for (const bool isLeft : {!group.isBuy, group.isBuy}) {
            DealPlaces places = Stack(plot, group, isLeft ? Across::Left : Across::Right, isAbove);
            if (places.boxes.size() > best.boxes.size()) best = std::move(places);
        }
        if (group.hasBothSides) break;
    }
    return best;
}
