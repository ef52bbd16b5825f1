// How the chart of a market's bids and asks is drawn, and what it tells in words.
#include "market/bidask/BidAskChart.h"

#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "market/bidask/BidAskPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Market.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
constexpr int kSmaller = -1;
// By the same index as the curves: bids, asks, and the trades or the difference.
constexpr color::Slot kCurveColors[] = {color::Rise, color::Fall, color::PlainLine};

bool CountsOrders(int type) { return type == kPeriodOrders || type == kDayOrders; }

// By statistic; those without a name are not drawn.
std::array<std::optional<TextId>, 3> GetCurveNames(int type)
{
    // The position is the index into curves_.values; waiting has no third curve, a gap has nothing
    // but the third, and the averages fall under default.
    switch (type) {
    case kPeriodLots:
    case kDayLots: return {text::BidLots, text::AskLots, text::TradedLots};
    case kPeriodOrders:
    case kDayOrders: return {text::BidOrderCount, text::AskOrderCount, text::BidAskTradeCount};
    case kPeriodWaiting: return {text::WaitingBids, text::WaitingAsks, std::nullopt};
    case kDayWaiting: return {text::TotalWaitingBids, text::TotalWaitingAsks, std::nullopt};
    case kPeriodGap: return {std::nullopt, std::nullopt, text::BidsMinusAsks};
    case kDayGap: return {std::nullopt, std::nullopt, text::TotalBidsMinusAsks};
    default: return {text::BidAverage, text::AskAverage, text::TradeAverage};
    }
}
} // namespace

COLORREF CBidAskChart::GetColor(color::Slot slot) const { return GetOwnerColorSet(*this).GetColor(slot); }

// --- Texts

CString CBidAskChart::WriteValue(double value, int decimals) const
{
    const bool isWhole = pane_.CountsSingly() && !IsAverage(pane_.GetBidAskModeData().type);
    // Builds the pattern first: %% becomes one percent sign, so 1 decimal gives %.1f.
    const CString pattern = Format("%%.%df", isWhole ? 0 : decimals);
    const CString text = Format(pattern, value);
    // Drops the sign from a value that rounds to zero: -0.04 with one decimal prints as -0.0 and
    // is shown as 0.0.
    return text.find_first_not_of("-0.") == CString::npos && text.starts_with('-') ? text.substr(1) : text;
}

// Single classes of issues are smaller than the market.
int CBidAskChart::GetDecimals() const
{
    const CBidAskRows::Choice& choice = pane_.GetRows().GetChoice();
    return choice.HasCategory(0) || choice.HasCategory(1) ? 2 : 3;
}

CString CBidAskChart::GetUnit() const
{
    const int type = pane_.GetBidAskModeData().type;
    // Averages come first because their unit does not depend on how the market counts.
    if (IsAverage(type)) return text::UnitLotsPerOrder;
    if (pane_.CountsSingly()) return CountsOrders(type) ? text::UnitOrders : text::UnitLots;
    return CountsOrders(type) ? text::UnitTenThousandOrders : text::UnitTenThousandLots;
}

CString CBidAskChart::FormatValue(int, double value) const { return WriteValue(value, 1); }

std::vector<InspectRow> CBidAskChart::GetToolExtent(int subChart, const ChartPoint& point) const
{
    const std::vector<BidAskRow>& rows = pane_.GetRows().GetRows();
    if (rows.empty() || !pane_.GetStockKey()) return {};
    // A bar outside the rows takes the nearest end. The check for empty rows above has to stay,
    // since clamp needs a lower bound that is not above the upper one, and no rows would make that
    // -1.
    const auto row = static_cast<std::size_t>(std::clamp<std::int64_t>(point.bar, 0, std::ssize(rows) - 1));
    const COLORREF plain = GetColor(color::Text);
    std::vector<InspectRow> lines = {{text::BidAskTime, FormatTime(rows[row].time), plain},
                                     {text::InspectName, pane_.GetStockKey()->GetName(), plain},
                                     {GetUnit(), "", plain}};
    const int type = pane_.GetBidAskModeData().type;
    const auto names = GetCurveNames(type);
    // The averages are written in the colors of their curves; the other statistics have separate
    // text colors for bids and asks.
    const color::Slot slots[] = {IsAverage(type) ? color::Rise : color::ChartRise,
                                 IsAverage(type) ? color::Fall : color::ChartFall,
                                 color::PlainLine};
    for (std::size_t line = 0; line < names.size(); ++line) {
        if (names[line])
            lines.push_back(
                {*names[line], WriteValue(curves_.values[line][row], GetDecimals()), GetColor(slots[line])});
    }
    // Comes from the point itself, not from a curve, so it can differ from the lines above.
    lines.push_back({text::InspectCursor, FormatValue(subChart, point.price), plain});
    return lines;
}

CString CBidAskChart::FormatChartPoint(int, const ChartPoint& point) const
{
    const std::vector<BidAskRow>& rows = pane_.GetRows().GetRows();
    // Unlike in GetToolExtent, a bar outside the rows gives an empty text here instead of the
    // nearest row.
    if (point.bar < 0 || point.bar >= std::ssize(rows) || !pane_.GetStockKey()) return {};
    const auto row = static_cast<std::size_t>(point.bar);
    const bool isWhole = pane_.CountsSingly() && !IsAverage(pane_.GetBidAskModeData().type);
    // Both patterns get the same five arguments, so they must take the name, the time and three
    // values in this order.
    return Format(isWhole ? text::BidAskStatusWhole : text::BidAskStatus,
                  pane_.GetStockKey()->GetName(),
                  FormatTime(rows[row].time),
                  curves_.values[0][row],
                  curves_.values[1][row],
                  curves_.values[2][row]);
}

// --- Painting

void CBidAskChart::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetColor(color::Ground));
    const CRect chart = Unite(plots_[kMain].area, plots_[kOpening].area);
    // Without room both plots are empty, and nothing but the ground is drawn.
    if (chart.IsEmpty()) return;
    dc.FillSolidRect(chart, GetColor(color::ChartGround));
    DrawTimeAxis(dc);
    DrawValueGrid(dc);
    if (curves_.opening) DrawOpeningBand(dc);
    CDrawFunc::DrawChartBorder(dc, chart, GetColor(color::ChartFrame));
    {
        // Keeps the curves inside the chart; the braces end the clipping before the tool is drawn
        // on top.
        const CDCClipSelector inside(dc, chart);
        for (std::size_t line = 0; line < curves_.values.size(); ++line) {
            if (curves_.isShown[line]) DrawCurve(dc, line);
        }
    }
    DrawActiveTool(dc);
}

void CBidAskChart::DrawTimeAxis(CDC& dc) const
{
    const CFontRef& font = pane_.GetFontRef(FontKind::Digits, kSmaller);
    const CRect& plot = plots_[kMain].area;
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetColor(color::ChartLabel));
    // Where the next label may begin; it is kept across sessions, so that labels of neighbouring
    // sessions do not overlap either.
    int taken = 0;
    for (const SessionHours& session : axis_.GetSessions()) {
        // Full hours within the session, rounded up at the start and down at the end: 8:45 to
        // 13:30 is 31500 to 48600 seconds and gives the hours 9 to 13.
        for (int hour = (session.start + 3599) / 3600; hour <= session.end / 3600; ++hour) {
            const int x = axis_.TimeToX(plot.Inflate(-1, 0), hour * 3600);
            // No line on the left edge, where the frame is.
            if (x > plot.left + 1)
                CDrawFunc::DrawArtLine(dc,
                                       {x, plot.top + 1},
                                       {x, plot.bottom - 1},
                                       CDrawFunc::kDotted,
                                       GetColor(color::ChartGrid),
                                       GetColor(color::ChartGround));
            const CString text = Format("%d:00", hour);
            const int width = font.GetTextExtent(text).cx, left = std::clamp(x - width / 2, 0, timeRow_.right - width);
            // Comes after the grid line, so an hour without room for its label still has its line.
            if (left < taken) continue;
            taken = left + width + font.GetDigitWidth();
            dc.DrawText(text,
                        {left, timeRow_.top, left + width + 1, timeRow_.bottom},
                        DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        }
    }
}

// Up to three steps, each halved where there is room.
void CBidAskChart::DrawValueGrid(CDC& dc) const
{
    constexpr int kMostSteps = 3, kMargin = 2;
    const CFontRef& font = pane_.GetFontRef(FontKind::Digits, kSmaller);
    const auto& [plot, scale] = plots_[kMain];
    int steps = std::min(plot.Height() / font.GetHeight(), kMostSteps);
    // Also guards the division by steps below.
    if (steps < 1) return;
    // With labels 12 high, a plot of 100 has 3 steps, and from 216 on, where 216 / 72 reaches 3,
    // it has 6.
    if (plot.Height() / (2 * kMostSteps * font.GetHeight()) >= kMostSteps) steps *= 2;
    const double step = (scale.high - scale.low) / steps;
    // Whole steps need no decimals; a step such as 2.5 gets one.
    const int decimals = step == std::floor(step) ? 0 : 1;
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetColor(color::Text));
    for (int line = 0; line <= steps; ++line) {
        const double value = scale.low + line * step;
        const int y = scale.ToY(value), top = std::max(y - font.GetHeight() / 2, 0);
        dc.DrawText(WriteValue(value, decimals),
                    {0, top, plot.left - kMargin, top + font.GetHeight()},
                    DT_RIGHT | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        // The bottom line falls on the frame, and so does the top one unless the opening's band
        // lies above it.
        if (line > 0 && (line < steps || curves_.opening))
            CDrawFunc::DrawArtLine(dc,
                                   {plot.left + 1, y},
                                   {plot.right - 1, y},
                                   CDrawFunc::kDotted,
                                   GetColor(color::ChartGrid),
                                   GetColor(color::ChartGround));
    }
}

// Its value, and a break in the axis between the two scales.
void CBidAskChart::DrawOpeningBand(CDC& dc) const
{
    constexpr int kMargin = 2, kStroke = 3;
    const CFontRef& font = pane_.GetFontRef(FontKind::Digits, kSmaller);
    const auto& [band, scale] = plots_[kOpening];
    const int middle = (band.top + band.bottom) / 2;
    // Two strokes, each 7 pixels wide across the left edge, with one pixel free between them.
    for (const int y : {middle - 1, middle + 1})
        dc.FillSolidRect({band.left - kStroke, y, band.left + kStroke + 1, y + 1}, GetColor(color::Text));
    // A band no higher than the digits has the break but no label.
    if (band.Height() <= font.GetHeight()) return;
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetColor(color::Text));
    const int top = std::max(band.top - font.GetHeight() / 2, 0);
    dc.DrawText(WriteValue(scale.high, 0),
                {0, top, band.left - kMargin, top + font.GetHeight()},
                DT_RIGHT | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

// What lies above the scale can only be the opening.
void CBidAskChart::DrawCurve(CDC& dc, std::size_t line) const
{
    std::vector<CPoint> points;
    const std::vector<double>& values = curves_.values[line];
    for (int row = 0; row < std::ssize(values); ++row) {
        const double value = values[static_cast<std::size_t>(row)];
        // Only the first row can go to the opening's plot, and only when the main scale cannot
        // hold it; a first value within the scale is drawn with the rest.
        const bool isAbove = row == 0 && curves_.opening && value > curves_.scale.high;
        points.push_back({BarToX(row), plots_[isAbove ? kOpening : kMain].scale.ToY(value)});
    }
    if (points.empty()) return;
    // A line needs two points, so a single row becomes a stroke 2 pixels long.
    if (points.size() == 1) points.push_back({points.front().x + 2, points.front().y});
    const CDCPenSelector pen(dc, CPen{PS_SOLID, pane_.GetBidAskModeData().lineWidth, GetColor(kCurveColors[line])});
    dc.Polyline(points);
}
