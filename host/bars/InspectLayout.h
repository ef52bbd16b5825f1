// How the inspector bar arranges its rows, and where it stands.
#pragma once

#include "bars/InspectRow.h"
#include "core/Geometry.h"

#include <span>

class CFont;

inline constexpr int kInspectMargin = 2;

struct InspectLayout {
    struct Column {
        int label = 0; // widths
        int value = 0;
    };
    std::vector<Column> columns;
    int rowsPerColumn = 0;
    int lineHeight = 0; // and the gap between label and value
    CSize size;

    bool Holds(const InspectLayout& needed) const; // the same rows, and no column is too narrow
};

InspectLayout LayOutInspectRows(std::span<const InspectRow> rows, const CFont& font, int columns);
// All that fit into this room, from the one with the fewest columns on.
std::vector<InspectLayout> FindInspectLayouts(std::span<const InspectRow> rows, const CFont& font, CSize room);

// On the screen.
struct InspectSurroundings {
    CRect owner;
    CRect area; // what of the owner may be covered
    CRect frame;
    CRect workArea;
    int cursorX = 0;
};
// Beside the owner if there is room, or else in a corner that is away from the cursor.
CPoint PlaceInspectBar(CSize size, const InspectSurroundings& around);
bool IsNearInspectBar(const CRect& bar, int x);
