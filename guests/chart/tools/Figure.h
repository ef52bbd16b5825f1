// What a drawing is on the screen at one moment. A tool only says this; it is painted, inverted under the mouse and hit
// in the same way for all.
#pragma once

#include "chart/tools/Geometry.h"
#include "core/Color.h"
#include "core/Text.h"

class CDC;
class CFont;
struct CPen;

struct Figure {
    struct Label {
        CString text;
        CPoint topLeft;
        bool coversAxis = false; // with the ground of the context
        friend bool operator==(const Label&, const Label&) = default;
    };

    CRect room; // nothing but the labels leaves it
    std::vector<Polyline> lines;
    std::vector<Polyline> guides;       // dotted, whatever the pen
    std::optional<COLORREF> guideColor; // instead of the pen's
    Polyline area;
    CRect band; // inverted
    std::vector<Label> labels;

    bool IsEmpty() const;
    bool Contains(CPoint at) const;
    void Draw(CDC& dc, const CPen& pen, COLORREF fill, const CFont& font) const;
    void Invert(CDC& dc) const; // its lines and its band; once more takes them away

    friend bool operator==(const Figure&, const Figure&) = default;
};
