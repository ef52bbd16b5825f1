/*
 * Draws one column per sector from the list and settings of the pane, and answers the mouse over
 * it. ReadValues copies the compared figures into values_, and Layout turns them into scale_,
 * plot_ and labels_; painting, hit tests and tips work from these, so they hold only after Layout
 * has run for the current values and size. An index into values_ or labels_ is also the row in the
 * list of the pane. FollowSettings lays everything out anew, while Recompute does so only when the
 * scale or the number of sectors has changed.
 */
#include "market/sectors/SectorBarChartWnd.h"

#include "draw/ColorSet.h"
#include "draw/TextBlocks.h"
#include "kyGraphic/DrawFunc.h"
#include "market/sectors/SectorPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Market.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

#include <cmath>

namespace
{
using Data = CSectorModeData;

constexpr int kMostSectors = 100;
constexpr int kBarGap = 6;
constexpr int kSmaller = -1;
} // namespace

CSectorBarChartWnd::CSectorBarChartWnd(CSectorPaneWnd& pane) : pane_(pane) {}
// Destroyed here, while the members and overrides of this class still exist; from the base
// destructor no message could reach them.
CSectorBarChartWnd::~CSectorBarChartWnd() { DestroyWindow(); }

// --- Values and places

std::vector<double> CSectorBarChartWnd::ReadValues() const
{
    const CSectorList& list = pane_.GetList();
    std::vector<double> values;
    // Rows past the first hundred get no column. No row before that is skipped, which keeps index
    // and row equal.
    for (int row = 0; row < std::min(list.GetCount(), kMostSectors); ++row)
        values.push_back(list.GetRow(row).GetCompared(pane_.GetSectorModeData().type));
    return values;
}

void CSectorBarChartWnd::FollowSettings()
{
    values_ = ReadValues();
    Layout();
}

void CSectorBarChartWnd::Recompute()
{
    // The new values must be in place before CalcScale, which reads values_.
    const std::vector<double> before = std::exchange(values_, ReadValues());
    const ValueScale scale = CalcScale();
    // Only low and high are compared: CalcScale does not set top and bottom, which Layout adds
    // later from the plot.
    if (before.size() != values_.size() || scale.low != scale_.low || scale.high != scale_.high) return Layout();
    for (int row = 0; row < std::ssize(values_); ++row) {
        // The whole room of the column is redrawn, since the old bar may have been longer than the
        // new one.
        if (before[static_cast<std::size_t>(row)] != values_[static_cast<std::size_t>(row)])
            InvalidateRect(GetBarArea(row));
    }
}

// Shares begin at 0; changes and differences have as much room above it as below.
ValueScale CSectorBarChartWnd::CalcScale() const
{
    double most = 0;
    for (const double value : values_)
        most = std::max(most, std::abs(value));
    if (pane_.GetSectorModeData().type == Data::kTurnoverShare) return {.low = 0, .high = 100};
    // Rounded up to a whole number and at least 1, so the scale has a height even when all values
    // are 0 or there are none. With 2.3 and -4.1 the reach is 5 and the scale runs from -5 to 5.
    const double reach = std::max(std::ceil(most), 1.0);
    return {.low = -reach, .high = reach};
}

void CSectorBarChartWnd::OnSize(CSize) { Layout(); }

int CSectorBarChartWnd::CountLines() const
{
    // Counts how many lines of text the window could hold; the lower bound of 1 keeps a font
    // height of 0 from dividing. The grid lines are odd in number, so one falls on the 0 in the
    // middle of a symmetric scale. Below six rows the result is 0, and Layout then makes no chart.
    const int rows = GetClientRect().bottom / std::max(pane_.GetFontRef(FontKind::Text).GetHeight(), 1);
    return rows >= 22 ? 11 : rows >= 10 ? 5 : rows >= 6 ? 3 : 0;
}

CString CSectorBarChartWnd::WriteValue(double value) const
{
    // These decimals are enough for each grid line: shares step by 10, 25 or 50, and a whole reach
    // is divided by 5, 2 or 1, as in 2.5 for a reach of 5 with five lines.
    return Format(pane_.GetSectorModeData().type == Data::kTurnoverShare ? "%.0f" : "%.1f", value);
}

// Names without room take two rows, are then cut to two characters and to one, and at last left out.
void CSectorBarChartWnd::Layout()
{
    constexpr int kGap = 6, kWhole = 1000;
    const CRect client = GetClientRect();
    const CFontRef &words = pane_.GetFontRef(FontKind::Text), &digits = pane_.GetFontRef(FontKind::Digits, kSmaller);
    // The scale comes first because its ends decide the width of the axis labels. The plot and
    // labels are emptied before the early return below, so that GetBarArea and FindLabel find
    // nothing in a window too small for a chart.
    scale_ = CalcScale();
    plot_ = {};
    labels_.clear();
    Invalidate();
    // A pane out of sight gives up its sectors, and is still moved.
    if (CountLines() == 0 || values_.empty() || std::ssize(values_) > pane_.GetList().GetCount()) return;
    // Both ends are measured, as either can be the wider: the minus sign counts at the low end,
    // the 100 of shares at the high one.
    const int labelWidth =
        std::max(digits.GetTextExtent(WriteValue(scale_.low)).cx, digits.GetTextExtent(WriteValue(scale_.high)).cx);
    const int row = words.GetHeight() + kGap;
    // From the left: a column for the caption, a gap, the axis labels and two more gaps. Half a
    // line is kept above, because the topmost axis label is centred on its grid line.
    CRect plot{words.GetTextExtent("國").cx + kGap + labelWidth + 2 * kGap,
               words.GetHeight() / 2 + kGap,
               client.right - kGap,
               client.bottom - row};
    // Tries one way of labelling and returns false at the first name that does not fit. plot_ has
    // to be set before the loop, since GetBarArea derives the columns from it, and labels_ is
    // cleared for what a failed try left behind.
    const auto place = [&](int length, int rows) {
        plot.bottom = client.bottom - rows * row;
        plot_ = plot;
        labels_.clear();
        std::array<int, 2> taken{0, 0};
        for (int each = 0; each < std::ssize(values_); ++each) {
            const CString text = MbCut(pane_.GetList().GetRow(each).name, length);
            const CRect area = GetBarArea(each);
            const int width = words.GetTextExtent(text).cx, left = (area.left + area.right - width) / 2;
            // With two rows the names alternate, even ones above and odd ones below, so a name has
            // to clear only the one two columns before it.
            const int line = rows > 1 ? each % 2 : 0, top = plot.bottom + line * row;
            int& end = taken[static_cast<std::size_t>(line)];
            if (left < end || left + width > client.right) return false;
            end = left + width + 2;
            labels_.push_back({text, {left, top, left + width + 1, top + row}});
        }
        return true;
    };
    // The first try that succeeds ends the chain. If all fail, the half-filled list is dropped,
    // but the plot keeps the height it has above two rows.
    if (!place(kWhole, 1) && !place(kWhole, 2) && !place(4, 2) && !place(2, 2)) labels_.clear();
    // Set last, since the bottom of the plot depends on the try that was taken.
    scale_.top = plot_.top + 1;
    scale_.bottom = plot_.bottom - 1;
}

CRect CSectorBarChartWnd::GetBarArea(int row) const
{
    const int count = static_cast<int>(values_.size());
    if (row < 0 || row >= count || plot_.IsEmpty()) return {};
    const int width = std::max((plot_.Width() - kBarGap * count) / count, 1);
    // Multiplying before dividing spreads the remainder over the columns. In a plot 306 wide with
    // 10 sectors a column is 24 wide, and the first two begin 3 and 33 from its left edge.
    const int left = plot_.left + kBarGap / 2 + row * (plot_.Width() - kBarGap / 2) / count;
    return {left, plot_.top, left + width, plot_.bottom};
}

CRect CSectorBarChartWnd::GetBar(int row) const
{
    const double value = values_[static_cast<std::size_t>(row)];
    // A quarter is taken off each side, so a room 24 wide holds a bar of 12.
    const CRect area = GetBarArea(row).Inflate(-GetBarArea(row).Width() / 4, 0);
    const int zero = scale_.ToY(0), end = scale_.ToY(value);
    if (value == 0) return {area.left, zero, area.right, zero};
    // A value other than 0 keeps at least one pixel. With zero at y 100, an end at 60 gives 60 to
    // 100, an end at 130 gives 99 to 130, and an end at 100 still gives 99 to 100.
    return {area.left, std::min(end, zero - 1), area.right, std::max(end, zero)};
}

// --- Painting

void CSectorBarChartWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    // OnEraseBkgnd does nothing, so the entire window is filled here, also when there is no plot.
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::Ground));
    if (plot_.Width() <= 5 || plot_.Height() <= 5) return;
    dc.FillSolidRect(plot_, colors.GetColor(color::ChartGround));
    DrawCaption(dc);
    DrawValueAxis(dc);
    const bool isShare = pane_.GetSectorModeData().type == Data::kTurnoverShare;
    for (int row = 0; row < std::ssize(values_); ++row) {
        // A value of 0 would take the colour of a fall, but its bar is empty and is not drawn.
        const color::Slot slot = isShare                                      ? color::Volume
                                 : values_[static_cast<std::size_t>(row)] > 0 ? color::Rise
                                                                              : color::Fall;
        if (const CRect bar = GetBar(row); !bar.IsEmpty()) dc.FillSolidRect(bar, colors.GetColor(slot));
    }
    CDrawFunc::DrawChartBorder(dc, plot_, colors.GetColor(color::ChartFrame));
    DrawLabels(dc);
}

// From top to bottom, as far as it has room.
void CSectorBarChartWnd::DrawCaption(CDC& dc) const
{
    constexpr int kLeft = 5;
    const CFontRef& font = pane_.GetFontRef(FontKind::Text, kSmaller);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetOwnerColorSet(*this).GetColor(color::Text));
    // Types count from 1 and their captions have consecutive ids, so type 1 takes the first.
    const CString caption = CString(TextId{text::SectorRatioChart.value + pane_.GetSectorModeData().type - 1}) + "%";
    const std::vector<CString> characters = SplitIntoCharacters(caption);
    // One share more than there are characters leaves space at the end: 9 characters in 200 pixels
    // get 20 each. If a share is lower than the font, the whole caption is left out.
    const int pitch = (GetClientRect().bottom - plot_.top) / (static_cast<int>(characters.size()) + 1);
    if (pitch < font.GetHeight()) return;
    for (int top = plot_.top; const CString& character : characters) {
        dc.DrawText(character,
                    {kLeft, top, kLeft + font.GetTextExtent("國").cx, top + pitch},
                    DT_CENTER | DT_SINGLELINE | DT_NOPREFIX);
        top += pitch;
    }
}

void CSectorBarChartWnd::DrawValueAxis(CDC& dc) const
{
    constexpr int kTick = 6;
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CFontRef& font = pane_.GetFontRef(FontKind::Digits, kSmaller);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, colors.GetColor(color::Text));
    const int lines = CountLines();
    for (int line = 0; line < lines; ++line) {
        // Runs from low to high inclusive: five lines from -5 to 5 give -5, -2.5, 0, 2.5 and 5.
        // The divisor is never 0, as CountLines returns 0 or at least 3.
        const double value = scale_.low + (scale_.high - scale_.low) * line / (lines - 1);
        const int y = scale_.ToY(value), top = y - font.GetHeight() / 2;
        dc.DrawText(WriteValue(value),
                    {0, top, plot_.left - kTick, top + font.GetHeight()},
                    DT_RIGHT | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        CDrawFunc::DrawArtLine(dc,
                               {plot_.left + 1, y},
                               {plot_.right - 1, y},
                               CDrawFunc::kDotted,
                               colors.GetColor(color::ChartGrid),
                               colors.GetColor(color::ChartGround));
        dc.FillSolidRect({plot_.left - kTick / 2, y, plot_.left, y + 1}, colors.GetColor(color::Text));
    }
    // Drawn after the grid, so that the solid line covers the dotted one at 0.
    const int zero = scale_.ToY(0);
    dc.FillSolidRect({plot_.left, zero, plot_.right, zero + 1}, colors.GetColor(color::Text));
}

void CSectorBarChartWnd::DrawLabels(CDC& dc) const
{
    const CDCFontSelector selected(dc, pane_.GetFontRef(FontKind::Text).GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    for (int row = 0; row < std::ssize(labels_); ++row) {
        const Label& label = labels_[static_cast<std::size_t>(row)];
        const COLORREF color = pane_.GetNameColor(pane_.GetList().GetRow(row).symbol);
        const CColorText ink(dc, color);
        const CRect text = dc.DrawText(label.text, label.rect, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        // Underlines the rectangle DrawText returned, not the one reserved for the label.
        if (row == hovered_) dc.FillSolidRect({text.left, text.bottom, text.right, text.bottom + 1}, color);
    }
}

// --- The mouse

int CSectorBarChartWnd::FindLabel(CPoint at) const
{
    const auto label = std::ranges::find_if(labels_, [at](const Label& each) { return each.rect.Contains(at); });
    return label == labels_.end() ? -1 : static_cast<int>(label - labels_.begin());
}

int CSectorBarChartWnd::FindBar(CPoint at) const
{
    // Tests the bar as drawn, not its whole room, so a sector at 0 can be found only by its label.
    for (int row = 0; row < std::ssize(values_); ++row) {
        if (GetBar(row).Contains(at)) return row;
    }
    return FindLabel(at);
}

void CSectorBarChartWnd::SetHovered(int row)
{
    // The hover mark appears only under labels, so the strip below the plot is enough to redraw.
    if (std::exchange(hovered_, row) != row)
        InvalidateRect({0, plot_.bottom, GetClientRect().right, GetClientRect().bottom});
}

void CSectorBarChartWnd::OnMouseMove(Keys, CPoint at) { SetHovered(FindLabel(at)); }

bool CSectorBarChartWnd::OnSetCursor(CPoint at)
{
    SetCursor(FindBar(at) >= 0 ? Cursor::Hand : Cursor::Arrow);
    return true;
}

void CSectorBarChartWnd::OnLButtonDown(Keys, CPoint at)
{
    const int row = FindBar(at);
    // A press beside the bars and labels still activates the frame, and passes on an empty symbol.
    const CString symbol = row >= 0 ? pane_.GetList().GetRow(row).symbol : CString();
    pane_.ActivateFrame();
    pane_.SelectSector(symbol);
}

std::function<void()> CSectorBarChartWnd::MakeDoubleClick(CPoint at)
{
    const int row = FindLabel(at);
    if (row < 0) return {};
    // The symbol is captured instead of the row, so a new order of the table before the call
    // cannot lead to another sector.
    return [this, symbol = CString(pane_.GetList().GetRow(row).symbol)] {
        pane_.LinkSymbol({.symbol = symbol, .opens = true});
    };
}

void CSectorBarChartWnd::OnContextMenu(CPoint onScreen)
{
    const int row = FindLabel(ScreenToClient(onScreen));
    // Only labels have the symbol menu; columns and empty ground go to the base class.
    if (row < 0) return CWnd::OnContextMenu(onScreen);
    const CRect label = labels_[static_cast<std::size_t>(row)].rect;
    pane_.ShowSymbolMenu(CString(pane_.GetList().GetRow(row).symbol), ClientToScreen({label.left, label.bottom}));
}

std::optional<ToolTip> CSectorBarChartWnd::OnToolHitTest(CPoint at)
{
    constexpr TextId kNames[] = {text::SectorRatio, text::SectorShare, text::SectorShareGap};
    for (int row = 0; row < std::ssize(values_); ++row) {
        // Unlike the click, the tip answers in the whole room of a column, so even a bar of no
        // height can be read.
        if (!GetBarArea(row).Contains(at)) continue;
        const Data& settings = pane_.GetSectorModeData();
        const CString title = settings.nationalIndex ? text::NationalIndexName : text::SectorName;
        return ToolTip{GetBarArea(row),
                       title + "：" + pane_.GetList().GetRow(row).name + "\n" + CString(kNames[settings.type - 1]) +
                           "：" + Format("%.2f%%", values_[static_cast<std::size_t>(row)])};
    }
    return {};
}
