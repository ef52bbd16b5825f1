/*
 * Places and draws the labels, ticks and grid lines of three kinds of axis. Each starts from the
 * area given to SetArea, which SetRect narrows to the strip beside the plot, so SetArea has to
 * come first. The layout methods then set the range and fill the labels, on which all drawing
 * relies. Category and value axes also move an edge of the plot they are handed, so whatever
 * depends on that rectangle must be laid out or set again afterwards.
 */
#include "chart/plots/Axes.h"

#include "chart/ValueScale.h"
#include "kyGraphic/DrawFunc.h"
#include "resources/texts/Symbols.h"
#include "ui/DC.h"

#include <cmath>

namespace plot
{
namespace
{
constexpr int kGap = 4; // between the values and the plot
constexpr const char* kWideCharacter = "國";

CString Write(double value) { return Format("%.0f", value); }
bool Overlap(const CRect& a, const CRect& b) { return !Intersect(a, b).IsEmpty(); }
} // namespace

// Keeps the bottom that is already there, so it can be called again when the plot changes.
void CChartAxis::SetRect(const CRect& plot) { rect_ = {plot.left, plot.bottom, plot.right, rect_.bottom}; }

int CChartAxis::MapValue(double value) const
{
    // An empty range would divide by zero; all its values go to the left edge.
    if (range_.high <= range_.low) return rect_.left;
    return rect_.left + int((value - range_.low) / (range_.high - range_.low) * rect_.Width());
}

std::vector<CRect> CChartAxis::GetLabelRects() const
{
    std::vector<CRect> rects(labels_.size());
    std::ranges::transform(labels_, rects.begin(), &Label::rect);
    return rects;
}

std::vector<CString> CChartAxis::GetLabelTexts() const
{
    std::vector<CString> texts(labels_.size());
    std::ranges::transform(labels_, texts.begin(), &Label::text);
    return texts;
}

void CChartAxis::DrawTexts(CDC& dc, COLORREF color, unsigned align) const
{
    const CColorText ink(dc, color);
    const CBkMode transparent(dc, TRANSPARENT);
    for (const Label& label : labels_)
        dc.DrawText(label.text, label.rect, align | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}

// --- Time

void CTimeAxis::LayoutValues(const CFont& font, std::span<const double> values)
{
    const Range range = FindRange(values);
    // Without two different values the axis keeps its former range and labels, so a caller that
    // reuses one must reset it first, as the chart does.
    if (range.high <= range.low) return;
    range_ = range;
    labels_.clear();
    const int digit = GetTextExtent(font, "9").cx;
    // The second term bounds the loop to about a thousand rounds. A span of 5,000,000 would get
    // steps of 2000, but is raised to 5000.
    const double step = std::max(ChooseTickStep(range.low, range.high), GetRoundStep((range.high - range.low) / 1000));
    // The first label is the first whole number in the range, the later ones are multiples of the
    // step: from 3 with step 5 come 3, 5, 10, 15.
    for (double value = std::ceil(range.low); value <= range.high;
         value = RoundToStep(value + step, step, Round::Down)) {
        const CString text = Write(value);
        // The middle of the first digit, not of the whole text, stands at the tick.
        const int left = MapValue(value) - digit / 2;
        const int right = left + GetTextExtent(font, text).cx;
        // The two digits added on the right are the least gap to the next label.
        const Label label{text, {left, rect_.top, right + 2 * digit, rect_.bottom}, value};
        if (right > rect_.right + 2 * digit) break;
        if (labels_.empty() || left >= labels_.back().rect.right) labels_.push_back(label);
        else if (value == range.high && labels_.size() >= 2) labels_.back() = label;
    }
}

void CTimeAxis::DrawLabels(CDC& dc, COLORREF color) const
{
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, color});
    // Half of the height that the text leaves free, so that the tick ends above the digits: (30 -
    // 16) / 2 = 7.
    const int length = std::max((rect_.Height() - dc.GetTextExtent("9").cy) / 2, 2);
    for (const Label& label : labels_)
        dc.Polyline({{MapValue(label.value), rect_.top}, {MapValue(label.value), rect_.top + length}});
    DrawTexts(dc, color, DT_LEFT);
}

void CTimeAxis::DrawGrid(CDC& dc, const CRect& plot, COLORREF color) const
{
    for (const Label& label : labels_) {
        const int x = MapValue(label.value);
        CDrawFunc::DrawArtLine(dc, {x, plot.top}, {x, plot.bottom}, CDrawFunc::kDotted, color);
    }
}

// --- Categories

bool CCategoryAxis::PlaceLabels(const CFont& font, std::span<const CString> texts, Rows rows)
{
    const CSize wide = GetTextExtent(font, kWideCharacter);
    labels_.clear();
    for (int index = 0; const CString& text : texts) {
        const int width = GetTextExtent(font, text).cx + wide.cx / 2;
        // Column number index fills the range from 2 * index + 1 to 2 * index + 2, so this is its
        // middle: 1.5, 3.5, 5.5.
        const int left = MapValue(2 * index + 1.5) - width / 2;
        // For a character 16 high, a single row starts 8 below the top of the axis, and two rows
        // start at 4 and 24.
        const int down = rows == Rows::One ? wide.cy / 2 : wide.cy / 4 + index % 2 * (wide.cy + wide.cy / 4);
        labels_.push_back({text, CRect{left, down, left + width, down + wide.cy}.Offset({0, rect_.top})});
        ++index;
    }
    for (std::size_t index = 1; index < labels_.size(); ++index) {
        const CRect& own = labels_[index].rect;
        // With two rows, the neighbour in the same row is the label two before.
        if (Overlap(own, labels_[index - 1].rect) || (index >= 2 && Overlap(own, labels_[index - 2].rect)))
            return false;
    }
    // Two or more labels must also not stick out on the left; a single one is accepted wherever it
    // falls.
    return labels_.size() < 2 || labels_.front().rect.left >= rect_.left;
}

// A gap as wide as a column stands before each one and after the last.
void CCategoryAxis::LayoutLabels(const CFont& font, std::span<const CString> texts, CRect& plot)
{
    // Three texts give 0 to 7: three columns and four gaps, the same slots as in the series that
    // the chart builds.
    range_ = {0, 2.0 * double(texts.size()) + 1};
    if (PlaceLabels(font, texts, Rows::One)) return;
    // Two rows need three lines of height, which the plot gives up. The top must move before
    // labels are placed again, since their rectangles are offset by it.
    rect_.top = plot.bottom = rect_.bottom - 3 * GetTextExtent(font, kWideCharacter).cy;
    if (PlaceLabels(font, texts, Rows::Two)) return;
    std::vector<CString> cut;
    for (const CString& text : texts)
        cut.push_back(MbCut(text, 2));
    // Only the labels go; the range stays, so MapValue still works.
    if (!PlaceLabels(font, cut, Rows::Two)) labels_.clear();
}

void CCategoryAxis::DrawLabels(CDC& dc, COLORREF color) const { DrawTexts(dc, color, DT_CENTER); }

// --- Values

void CValueAxis::SetRect(const CRect& plot)
{
    rect_ = {rect_.left, plot.top, plot.left, plot.bottom};
    // The rows of the labels depend on the height of the axis, so they are chosen anew from the
    // stored ticks.
    FixLabels();
}

int CValueAxis::MapValue(double value) const
{
    return ValueScale{range_.low, range_.high, rect_.top, rect_.bottom}.ToY(value);
}

void CValueAxis::LayoutValues(const CFont& font, std::span<const double> values, CRect& plot)
{
    constexpr double kStep = 5;
    constexpr int kCount = 5;
    // For -20 and 30 this gives -20, -10, 0, 15 and 30.
    ticks_ = MakeNiceTicks(values, kStep, kCount);
    lineHeight_ = GetTextExtent(font, "9").cy;
    int width = ticks_.empty() ? GetTextExtent(font, CString(text::NotAvailable)).cx : 0;
    for (const double tick : ticks_)
        width = std::max(width, GetTextExtent(font, Write(tick)).cx);
    if (!ticks_.empty()) range_ = FindRange(values);
    // The plot begins right of the widest label, so its left edge is known only now.
    plot.left = rect_.left + width + kGap;
    SetRect(plot);
}

// Where two are too close, 0 and the highest one win.
void CValueAxis::FixLabels()
{
    labels_.clear();
    for (const double tick : ticks_) {
        // The ticks are rounded outwards and may lie beyond the range, which is that of the bare
        // values.
        if (tick < range_.low || tick > range_.high) continue;
        const int top = MapValue(tick) - lineHeight_ / 2;
        const Label label{Write(tick), {rect_.left - kGap, top, rect_.right - kGap, top + lineHeight_}, tick};
        if (labels_.empty() || !Overlap(label.rect, labels_.back().rect)) labels_.push_back(label);
        else if (tick == 0 || (tick == ticks_.back() && labels_.size() >= 2)) labels_.back() = label;
    }
}

void CValueAxis::DrawLabels(CDC& dc, COLORREF color) const
{
    if (range_.low >= range_.high) return;
    DrawTexts(dc, color, DT_RIGHT);
    const CColorText ink(dc, color);
    const CBkMode transparent(dc, TRANSPARENT);
    if (labels_.empty())
        dc.DrawText(
            CString(text::NotAvailable), rect_.Offset({-kGap, 0}), DT_RIGHT | DT_VCENTER | DT_SINGLELINE | DT_NOCLIP);
}

void CValueAxis::DrawGrid(CDC& dc, const CRect& plot, COLORREF color) const
{
    const auto draw = [&](int y) {
        CDrawFunc::DrawArtLine(dc, {plot.left, y}, {plot.right, y}, CDrawFunc::kDotted, color);
    };
    for (const Label& label : labels_)
        draw(MapValue(label.value));
    if (labels_.empty()) draw(plot.CenterPoint().y);
}
} // namespace plot
