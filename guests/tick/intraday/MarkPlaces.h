// Where the marks of an intraday chart find room inside their plot.
#pragma once

#include "core/Geometry.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

constexpr bool LiesIn(const CRect& rect, const CRect& plot)
{
    return rect.left >= plot.left && rect.top >= plot.top && rect.right <= plot.right && rect.bottom <= plot.bottom;
}

// Beside the top of the largest bar, clear of the marks of the highest and the lowest price. None: there is no room.
std::optional<CRect> PlaceMaxVolLabel(const CRect& plot, CPoint top, CSize size,
                                      const std::array<CRect, 2>& priceMarks);

// An arrow at the point, and a box for each order or fill stacked away from it.
struct DealPlaces {
    bool isAbove = false;
    CRect arrow;
    std::vector<CRect> boxes; // of the first ones, as far as they fit
};
struct DealGroup {
    CPoint at;
    bool isBuy = true;         // buys go below and to the right, sells above and to the left, as long as there is room
    bool hasBothSides = false; // then neither may take the other's half
    int arrowWidth = 0;
    std::span<const CSize> boxes;
};
DealPlaces PlaceDealMarks(const CRect& plot, const DealGroup& group);
