/*
 * Draws one metric of the chosen runs over the index levels, with a cross and a read-out at the
 * mouse. Show stores the choice and fits the value scale to it; OnPaint then draws everything anew
 * from the model. After the model changes Show must be called again, or reach_ still belongs to
 * the old figures. ToX, ToY and GetPointAt convert between points, values and pixels and must be
 * given, or use, the same plot rectangle. The arrow keys go through OnMouseMove, so keyboard and
 * mouse share mouse_.
 */
#include "trade/strategies/analysis/PayOffChart.h"

#include "resources/texts/Strategies.h"
#include "trade/strategies/analysis/MetricNames.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
constexpr COLORREF kGround = RGB(255, 255, 255), kMargin = RGB(245, 249, 255), kText = RGB(0, 21, 110);
constexpr COLORREF kZero = RGB(112, 112, 112), kGrid = RGB(194, 194, 194);
constexpr unsigned kOneLine = DT_SINGLELINE | DT_NOPREFIX;
constexpr int kPen = 2; // of the whole

void DrawLine(CDC& dc, const CPen& pen, CPoint from, CPoint to)
{
    CDCPenSelector selected(dc, pen);
    dc.MoveTo(from);
    dc.LineTo(to);
}
} // namespace

CPayOffChart::~CPayOffChart() { DestroyWindow(); }

void CPayOffChart::Show(Metric metric, std::optional<int> run)
{
    metric_ = metric;
    run_ = run;
    // Never 0, since ToY divides by it; without figures it is 1.
    reach_ = model_.GetStat() ? model_.GetReach(metric, GetRuns()) : 1;
    Invalidate();
}

// --- Places

CRect CPayOffChart::GetPlotRect() const
{
    const CSize value = GetTextExtent(GetFont(), "-99999.9999"), level = GetTextExtent(GetFont(), "99999");
    const CSize size = GetClientRect().Size();
    const int halfLevel = level.cx / 2 + 2; // the last one stands below the right edge
    // The left and bottom margins hold the value and level texts. In a tiny window the plot
    // shrinks to nothing, but its width and height do not become negative.
    return {value.cx, level.cy, std::max(size.cx - halfLevel, value.cx), std::max(size.cy - 2 * level.cy, level.cy)};
}

int CPayOffChart::ToX(const CRect& plot, int point) const
{
    // The first point lies on the left edge and the last on the right: of 5 points over 200
    // pixels, point 3 is 150 pixels in. The product is taken in 64 bits so that it cannot
    // overflow, and a single point does not divide by zero.
    return plot.left + static_cast<int>(1LL * point * plot.Width() / std::max(model_.GetPointCount() - 1, 1));
}

int CPayOffChart::ToY(const CRect& plot, double value) const
{
    // Zero is in the middle and reach_ at the top. With a height of 200 and a reach of 50, the
    // value 25 stands 50 pixels above the middle.
    return plot.CenterPoint().y - static_cast<int>(std::lround(plot.Height() * value / (2 * reach_)));
}

std::optional<int> CPayOffChart::GetPointAt(CPoint at) const
{
    const CRect plot = GetPlotRect();
    if (!plot.Contains(at) || model_.GetPointCount() == 0) return std::nullopt;
    // The way back from ToX, rounded down: with 5 points over 200 pixels, 149 pixels in is still
    // point 2 and 150 is point 3. With more points than pixels some points cannot be reached.
    return static_cast<int>(1LL * (at.x - plot.left) * (model_.GetPointCount() - 1) / std::max(plot.Width(), 1));
}

// The whole is drawn last, on top of its legs.
std::vector<int> CPayOffChart::GetRuns() const
{
    if (run_) return {*run_};
    std::vector<int> runs;
    for (int run = 0; run <= model_.GetWhole(); ++run)
        runs.push_back(run);
    return runs;
}

// --- Drawing

void CPayOffChart::OnPaint()
{
    CPaintDC dc(*this);
    const CRect plot = GetPlotRect();
    dc.FillSolidRect(GetClientRect(), kMargin);
    dc.FillSolidRect(plot, kGround);
    dc.SelectObject(GetFont());
    CBkMode clear(dc, TRANSPARENT);
    CColorText color(dc, kText);
    if (!model_.GetStat()) {
        const TextId reason = model_.GetLegs().empty() ? text::AnalysisNoLegs : text::AnalysisNoData;
        dc.DrawText(CString(reason), plot, kOneLine | DT_CENTER | DT_VCENTER);
        return;
    }
    DrawScale(dc, plot);
    DrawLevels(dc, plot);
    {
        // The inner block ends the clipping before the read-out, whose box may reach beyond the
        // plot.
        CDCClipSelector inside(dc, plot.Inflate(0, kPen)); // its highest value lies on the edge
        for (const int run : GetRuns())
            DrawRun(dc, plot, run);
    }
    // GetPointAt gives none in the margins. DrawReadOut reads mouse_ without a test, so it is
    // called only when there is a place.
    if (const std::optional<int> point = mouse_ ? GetPointAt(*mouse_) : std::nullopt) DrawReadOut(dc, plot, *point);
}

void CPayOffChart::DrawScale(CDC& dc, const CRect& plot) const
{
    constexpr int kMostSteps = 20, kGap = 4;
    const int height = GetTextExtent(GetFont(), "0").cy;
    // Steps on each side of zero, as many as the texts leave room for. A plot 300 high with texts
    // of 12 gives 150 / 16, so 9. At least 1 is needed for the division below.
    const int steps = std::clamp(plot.Height() / 2 / (height + kGap), 1, kMostSteps / 2);
    for (int step = -steps; step <= steps; ++step) {
        const double value = reach_ * step / steps;
        const int y = ToY(plot, value);
        DrawLine(dc, CPen{PS_DOT, 1, step == 0 ? kZero : kGrid}, {plot.left, y}, {plot.right, y});
        dc.DrawText(Format(metric_ == Metric::PayOff ? "%.2f" : "%.4f", value),
                    {0, y - height / 2, plot.left - kGap, y + height},
                    kOneLine | DT_RIGHT);
    }
    DrawLine(dc, CPen{PS_SOLID, 1, kGrid}, plot.TopLeft(), {plot.left, plot.bottom});
    DrawLine(dc, CPen{PS_SOLID, 1, kGrid}, {plot.left, plot.bottom}, {plot.right, plot.bottom});
}

void CPayOffChart::DrawLevels(CDC& dc, const CRect& plot) const
{
    constexpr int kRound = 100, kTick = 3, kGap = 10;
    const auto [lowest, highest, payOff, greeks] = model_.GetSeries();
    const int width = GetTextExtent(GetFont(), "99999").cx;
    int step = kRound;
    // Widens the step until two level texts fit side by side: 100, 200, 400, 700, 1100 and so on,
    // which stay whole hundreds. It also stops once the step covers the whole range, so a narrow
    // window cannot keep it going.
    for (int further = 2 * kRound; ToX(plot, step) - plot.left < width + kGap && step < highest - lowest;
         further += kRound)
        step = step + further - kRound;
    // Starts at the first whole hundred that is not below the lowest level: 17050 gives 17100,
    // while 17000 stays.
    for (int level = (lowest + kRound - 1) / kRound * kRound; level <= highest; level += step) {
        const int x = ToX(plot, level - lowest);
        DrawLine(dc, CPen{PS_SOLID, 1, kGrid}, {x, plot.bottom}, {x, plot.bottom + kTick});
        dc.DrawText(std::to_string(level),
                    {x - width, plot.bottom + kTick, x + width, GetClientRect().bottom},
                    kOneLine | DT_CENTER);
    }
    // The dotted line marks the present index, or the nearer edge if the index lies outside the
    // levels.
    const int now = ToX(plot, model_.GetNearestPoint());
    DrawLine(dc, CPen{PS_DOT, 1, kZero}, {now, plot.top}, {now, plot.bottom});
}

void CPayOffChart::DrawRun(CDC& dc, const CRect& plot, int run) const
{
    std::vector<CPoint> line;
    // No more than about one point per pixel is worth drawing: 2000 points over 600 pixels take
    // every third.
    const int step = std::max(model_.GetPointCount() / std::max(plot.Width(), 1), 1);
    for (int point = 0; point < model_.GetPointCount(); point += step)
        line.push_back({ToX(plot, point), ToY(plot, model_.GetValue(metric_, run, point))});
    CDCPenSelector pen(dc, CPen{PS_SOLID, run == model_.GetWhole() ? kPen : 1, model_.GetRunColor(run)});
    dc.Polyline(line);
}

// --- Under the mouse

void CPayOffChart::OnMouseMove(Keys, CPoint at)
{
    mouse_ = at;
    Invalidate();
}

void CPayOffChart::OnMouseLeave()
{
    mouse_.reset();
    Invalidate();
}

void CPayOffChart::OnKeyDown(Key key)
{
    const CRect plot = GetPlotRect();
    // Without a place yet, the keys start from the present index at half height.
    CPoint at = mouse_.value_or(CPoint{ToX(plot, model_.GetNearestPoint()), plot.CenterPoint().y});
    switch (key.code) {
    case VK_LEFT: --at.x; break;
    case VK_RIGHT: ++at.x; break;
    case VK_UP: --at.y; break;
    case VK_DOWN: ++at.y; break;
    default: return CWnd::OnKeyDown(key);
    }
    // A step out of the plot is dropped, so the cross stops at the edge.
    if (plot.Contains(at)) OnMouseMove({}, at);
}

void CPayOffChart::DrawReadOut(CDC& dc, const CRect& plot, int point) const
{
    constexpr int kGap = 6, kAway = 12;
    // ToY turned round: the value at the height of the cross, not that of a curve. At 50 pixels
    // above the middle, with a height of 200 and a reach of 50, it is 25.
    const double atMouse = (plot.CenterPoint().y - mouse_->y) * 2 * reach_ / std::max(plot.Height(), 1);
    constexpr const char* kPattern = "%.4f";
    struct Entry {
        CString name;
        CString value;
        COLORREF color;
    };
    const CString metric = GetMetricName(metric_);
    std::vector<Entry> lines{
        {text::AnalysisLevel, std::to_string(model_.GetSeries().lowest + point), kText},
        {text::AnalysisMetric, Format(kPattern, atMouse), kText},
        {metric_ == Metric::PayOff ? metric : CString(text::AnalysisGreeks) + " " + metric, "", kText}};
    std::vector<int> runs = GetRuns();
    // Drawing puts the whole last, but in the list it comes first.
    std::ranges::reverse(runs);
    for (const int run : runs)
        lines.push_back(
            {model_.GetRunName(run), Format(kPattern, model_.GetValue(metric_, run, point)), model_.GetRunColor(run)});

    CSize size;
    for (const Entry& line : lines) {
        const CSize extent = GetTextExtent(GetFont(), line.name + "　　" + line.value);
        size = {std::max(size.cx, extent.cx + 2 * kGap), size.cy + extent.cy};
    }
    DrawLine(dc, CPen{PS_DOT, 1, RGB(0, 0, 0)}, {mouse_->x, plot.top}, {mouse_->x, plot.bottom});
    DrawLine(dc, CPen{PS_DOT, 1, RGB(0, 0, 0)}, {plot.left, mouse_->y}, {plot.right, mouse_->y});
    CRect box{mouse_->x + kAway, mouse_->y + kAway, mouse_->x + kAway + size.cx, mouse_->y + kAway + size.cy + kGap};
    const CRect client = GetClientRect();
    // Past the right edge the box changes to the other side of the mouse, at the same distance.
    if (box.right > client.right) box = box.Offset({-size.cx - 2 * kAway, 0});
    // Moves up just enough to fit, but not above the top. For a client height of 300, a box from
    // 250 to 340 moves by 40; one from 100 to 450 moves by 100 only, so its first lines stay
    // visible.
    if (box.bottom > client.bottom) box = box.Offset({0, std::max(client.bottom - box.bottom, -box.top)});
    dc.FillSolidRect(box, kMargin);
    dc.FrameRect(box, CBrush{kZero});
    int top = box.top + kGap / 2;
    for (const Entry& line : lines) {
        // Name and value share this row, one at each end; the box was measured with a gap between
        // them.
        const CRect row{box.left + kGap, top, box.right - kGap, box.bottom};
        CColorText color(dc, line.color);
        dc.DrawText(line.name, row, kOneLine);
        dc.DrawText(line.value, row, kOneLine | DT_RIGHT);
        top += GetTextExtent(GetFont(), line.name).cy;
    }
}
