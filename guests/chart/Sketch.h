// A chart as a list of figures in pixels. A chart that follows the market makes its sketch anew with all its data, and
// repaints only where this one differs from the last: so what grew on the screen is what a full paint would show.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Text.h"
#include "ui/Font.h"

#include <optional>
#include <vector>

class CDC;

// One subject of a chart: a line, an axis, some marks. Its texts lie above its figures.
class CSketchLayer
{
public:
    struct Label {
        CString text;
        CRect rect; // it stands in the middle
        CFont font;
        COLORREF color;
        std::optional<COLORREF> ground;
        std::optional<COLORREF> shade; // a box that sets it off from the lines behind it
    };

    void AddLine(CPoint from, CPoint to, COLORREF color, int width = 1);                   // with both ends
    void AddPattern(CPoint from, CPoint to, int pattern, COLORREF color, COLORREF ground); // level or upright
    void AddFill(const CRect& rect, COLORREF color);
    void AddFrame(const CRect& rect, COLORREF color);
    void AddArrow(const CRect& rect, COLORREF color, bool up);
    void AddLabel(Label label) { labels_.push_back(std::move(label)); }

    bool Touches(const CRect& rect) const; // one of its lines
    const std::vector<Label>& GetLabels() const { return labels_; }

private:
    friend class CSketch;
    enum class Kind { Line, Pattern, Fill };
    struct Figure {
        Kind kind = Kind::Line;
        CPoint from;
        CPoint to;
        COLORREF color;
        COLORREF ground;
        int detail = 0; // a line's width, or the bits of a pattern
        friend bool operator==(const Figure&, const Figure&) = default;
    };
    static CRect GetBounds(const Figure& figure);
    void Draw(CDC& dc, const CRect& clip) const;

    std::vector<Figure> figures_;
    std::vector<Label> labels_;
    bool isPrinted_ = true;
};

class CSketch
{
public:
    enum class Shown { Always, OnScreen };
    // Above all that were added before. The layer is good until the next one is added.
    CSketchLayer& AddLayer(Shown shown = Shown::Always);
    int GetLayerCount() const { return count_; }
    const CSketchLayer& GetLayer(int index) const { return layers_[index]; }
    void Clear() { count_ = 0; } // and keeps its memory

    void Draw(CDC& dc) const;
    std::vector<CRect> FindChanges(const CSketch& before) const; // fonts are not compared

private:
    std::vector<CSketchLayer> layers_;
    int count_ = 0;
};

bool SegmentHitsRect(CPoint from, CPoint to, const CRect& rect); // its right and bottom edge included
