// A cell of the pane's tables, however its text came about.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Text.h"
#include "draw/Marks.h"

#include <optional>

class CColorSet;
class CDC;
class CFontRef;

struct NowLook {
    COLORREF ink;
    std::optional<COLORREF> ground; // of a price at a limit
};
// All in the symbol's decimals; without a reference or a limit that one is 0 or missing.
NowLook GetPriceLook(const CColorSet& colors, int price, int reference, int limitUp, int limitDown);
COLORREF GetMoveColor(const CColorSet& colors, double value);

struct NowCell {
    CString text;
    NowLook look;
    Direction mark = Direction::Even; // a triangle before the text
    bool isText = false;              // at the left, and cut where it has no room; a number is whole or "..."
    bool isUnderlined = false;
};
inline constexpr int kNowCellMargin = 3;
int MeasureNowCell(const CFontRef& font, const CString& text, bool hasMark);
void DrawNowCell(CDC& dc, const CFontRef& font, const CRect& cell, const NowCell& content);
