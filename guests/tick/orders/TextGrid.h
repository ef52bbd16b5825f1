// A small table of texts: a column of labels at the left, and columns as alike as there is room for.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

#include <vector>

class CDC;
class CTickChildWnd;
struct CRect;

struct GridText {
    CString text;
    COLORREF ink;
};
struct GridRow {
    enum class Kind { Values, Titles };

    Kind kind = Kind::Values;
    GridText label;
    int indent = 0; // characters
    std::vector<GridText> cells;
};
// Rows without room are left out.
void DrawTextGrid(CDC& dc, const CTickChildWnd& view, const CRect& area, const std::vector<GridRow>& rows);
