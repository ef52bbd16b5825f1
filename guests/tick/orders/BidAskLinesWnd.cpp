/*
 * Loads, lays out and paints a chart of bid and ask lines over bars of their difference, and
 * answers the inspector about its points. Notifications and symbol changes mark the entries stale
 * or leave them to grow; ShowNews then rebuilds or extends them through the derived class and
 * calls LayoutChart. That step sets the scales and rectangles which painting, hit tests and the
 * inspector all read, so it must run after every change of entries or size. Derived classes supply
 * the lines, the data, the horizontal places and the time axis.
 */
#include "tick/orders/BidAskLinesWnd.h"

#include "RvProxy/Notify.h"
#include "core/ClockTime.h"
#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"
#include "resources/texts/Tick.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int kSmaller = -1;
constexpr int kMargin = 3;
constexpr double kTenThousand = 10'000;
} // namespace

CBidAskLinesWnd::CBidAskLinesWnd()
{
    On(CScopeButtons::kWholeMarket, [this] { SetScope(MarketScope::Whole); });
    On(CScopeButtons::kNoWarrants, [this] { SetScope(MarketScope::NoWarrants); });
}

bool CBidAskLinesWnd::OnCreate()
{
    // The base window must exist before the buttons are made on it, and a failure of either ends
    // the creation. The colours follow last because they are handed on to the buttons.
    if (!CTickChildWnd::OnCreate() || !scopes_.Create(*this)) return false;
    OnColorSetChanged();
    return true;
}

void CBidAskLinesWnd::OnColorSetChanged()
{
    scopes_.ColorSetChange(GetColorSet().GetKind());
    Invalidate();
}

// --- What counts

bool CBidAskLinesWnd::HasScopes(const CStockKey& key) const
{
    // Both conditions count: a market index for which the derived class has no lines gets no scope
    // buttons either.
    return key.GetSymbolType() == kTypeMarketIndex && !GetLines(key).empty();
}

// Gives the scope in force, which is the whole market if there is no symbol, no settings, or no
// choice for this symbol. Any stored number other than that of Whole reads as NoWarrants.
MarketScope CBidAskLinesWnd::GetScope() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    CTickModeData* const settings = GetPaneModeData();
    const bool isWhole =
        !key || !settings || !HasScopes(*key) || MarketScope{GetScopeSetting(*settings)} == MarketScope::Whole;
    return isWhole ? MarketScope::Whole : MarketScope::NoWarrants;
}

void CBidAskLinesWnd::SetScope(MarketScope scope)
{
    if (!GetPaneModeData() || scope == GetScope()) return;
    // The setting is written through the reference the derived class returns. It must be stored
    // before OnSymbolChanged, which subscribes and loads again under the new scope.
    GetScopeSetting(*GetPaneModeData()) = static_cast<int>(scope);
    SetOwnerModified();
    OnSymbolChanged();
}

// Rounds up to the next multiple of the leading power of ten, and always goes past the value
// itself: 4,321 gives 5,000, and 5,000 gives 6,000. Ends under 10 are doubled until they reach it,
// so 3 becomes 4, 8 and then 16, and 0 also ends at 16. The scale thus never has a height of zero.
double CBidAskLinesWnd::GetScaleEnd(double most)
{
    constexpr double kLeast = 10;
    const double power = most >= 1 ? std::pow(10, std::floor(std::log10(most))) : 1;
    double end = power * std::floor((std::max(most, 0.0) + power) / power);
    while (end < kLeast)
        end *= 2;
    return end;
}

// --- What it is told

void CBidAskLinesWnd::OnShowView(bool shown)
{
    if (shown) OnSymbolChanged();
    else ShowToolValue({});
}

void CBidAskLinesWnd::OnSymbolChanged()
{
    // Set before ShowNews, so that the entries of the former symbol go even if the new one has no
    // lines or no data yet.
    isStale_ = true;
    if (CStockKey* const key = GetCurrentStockAttr(); key && !GetLines(*key).empty()) Subscribe(*key);
    SetAtLatest(true);
    ShowNews();
}

void CBidAskLinesWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    const CStockKey* const key = GetCurrentStockAttr();
    // A change of history is matched by the symbol itself, because it may come without being
    // marked as concerning this window.
    const bool isHistory = notify.code == RvCode::TADataChange && key && key->IsMyID(notify.GetSymbol());
    if (!concernsSymbol && !isHistory) return;
    if (notify.code == RvCode::Sunrise) return OnSymbolChanged();
    // A tick lets the kept entries stand and be extended. Any other news makes the next ShowNews
    // load them from the start.
    if (notify.code != RvCode::SymbolTick) isStale_ = true;
    InvalidateSoon();
}

void CBidAskLinesWnd::ShowNews()
{
    const CStockKey* const key = GetCurrentStockAttr();
    // Taking and clearing the flag in one step means one rebuild for each time the entries were
    // marked.
    const bool isStale = std::exchange(isStale_, false);
    if (isStale) {
        // The derived class drops its own state before the list is emptied, so that the following
        // LoadEntries begins anew and not where it had stopped.
        ForgetEntries();
        entries_.clear();
    }
    const bool isNew = key && !GetLines(*key).empty() && LoadEntries(*key, entries_);
    // Stale entries need a new layout even if nothing was loaded, or the old chart would remain on
    // the screen. Without either there is nothing to redraw.
    if (!isNew && !isStale) return;
    LayoutChart();
    // The inspector follows new bars only while it stands at the latest one; a bar the user has
    // gone back to stays chosen.
    if (IsAtLatest() && IsInspecting()) InspectNewestBar();
}

// --- Places

int CBidAskLinesWnd::CalcLabelWidth() const
{
    // Four digits are the least width, and longer scale ends widen it. It reads scales_, so
    // LayoutChart must set their values before it asks for this width.
    int width = GetTextWidth(FontKind::Digits, "0000", kSmaller);
    for (const ValueScale& scale : scales_) {
        for (const double end : {scale.low, scale.high})
            width = std::max(width, GetTextWidth(FontKind::Digits, WriteValue(end), kSmaller));
    }
    return width + 2 * kMargin;
}

void CBidAskLinesWnd::LayoutChart()
{
    constexpr int kGap = 4;
    const CStockKey* const key = GetCurrentStockAttr();
    const CRect client = GetClientRect().Inflate(-1, -1);
    const int rowHeight = GetRowHeight(), labelHeight = GetFontHeight(FontKind::Digits, kSmaller) + 2;
    const bool hasScopes = key && HasScopes(*key);

    scopes_.Place(*this, client.top, GetScope(), hasScopes);

    // Only shown entries count, and the larger side rules both ends, which keeps zero in the
    // middle. Differences of -4,321 and 1,200 give a scale from -5,000 to 5,000.
    double most = 0;
    for (int entry = GetFirstShown(); entry < std::ssize(entries_); ++entry)
        most = std::max(most, std::abs(entries_[entry].GetDifference()));
    const double end = GetScaleEnd(most);
    // The line scale is asked of the derived class only when there are entries. Both scales are
    // made new here, and their pixel ends are filled in once the plots are known.
    scales_ = {entries_.empty() ? ValueScale() : GetLineScale(), ValueScale{.low = -end, .high = end}};

    legend_ = {client.left, client.top + (hasScopes ? rowHeight + kGap : 0), client.right, 0};
    legend_.bottom = legend_.top + rowHeight;
    timeRow_ = {client.left, client.bottom - labelHeight, client.right, client.bottom};
    // The bottom is held at or below the top, so a very low window gives a chart of no height
    // instead of a negative one.
    const CRect chart{client.left + CalcLabelWidth(),
                      legend_.bottom + kMargin,
                      client.right - kMargin,
                      std::max(timeRow_.top - kMargin, legend_.bottom + kMargin)};
    // The lower plot takes its share from the bottom: of 200 pixels a share of 0.25 leaves 50 to
    // the differences and 150 to the lines.
    const int split = chart.bottom - static_cast<int>(chart.Height() * GetDifferenceShare());
    plots_ = {CRect{chart.left, chart.top, chart.right, split}, CRect{chart.left, split, chart.right, chart.bottom}};
    for (int subChart = 0; subChart < kSubCharts; ++subChart) {
        scales_[subChart].top = plots_[subChart].top + 1;
        scales_[subChart].bottom = plots_[subChart].bottom - 2;
    }
    Invalidate();
}

// --- Texts

// A market counts in ten thousands.
CString CBidAskLinesWnd::WriteValue(double value) const
{
    const CStockKey* const key = GetCurrentStockAttr();
    const bool isMarket = key && key->GetSymbolType() == kTypeMarketIndex;
    // Rounds to a whole number without a decimal part: a market value of 1,234,567 is written as
    // 123.
    return Format("%.0f", isMarket ? value / kTenThousand : value);
}

CString CBidAskLinesWnd::GetUnit() const
{
    // Needs a current symbol. Both ways here, through GetToolExtent and through OnPaintDraw, have
    // checked for one before.
    switch (GetCurrentStockAttr()->GetSymbolType()) {
    case kTypeMarketIndex: return text::TenThousandLots;
    case kTypeFuture:
    case kTypeOption: return text::ContractUnit;
    default: return text::LotUnit;
    }
}

CString CBidAskLinesWnd::FormatValue(int, double value) const { return WriteValue(value); }

std::vector<InspectRow> CBidAskLinesWnd::GetToolExtent(int, const ChartPoint& point) const
{
    const CStockKey* const key = GetCurrentStockAttr();
    // Bars count from the first shown entry: if that is entry 20, bar 3 is entry 23. A point
    // outside the list gives no rows.
    const int index = GetFirstShown() + point.bar;
    if (!key || index < 0 || index >= std::ssize(entries_)) return {};
    const BidAskEntry& entry = entries_[index];
    std::vector<InspectRow> rows = {{text::InspectName, key->GetName(), GetColor(color::Text)},
                                    {text::TimeColumn, FormatEntryTime(entry), GetColor(color::Text)}};
    for (const Line& line : GetLines(*key))
        rows.push_back({line.name, WriteValue(entry.*line.value) + GetUnit(), GetColor(line.ink)});
    rows.push_back({text::BidsLessAsks,
                    WriteValue(entry.GetDifference()) + GetUnit(),
                    GetSignColor(GetColorSet(), entry.GetDifference())});
    return rows;
}

CString CBidAskLinesWnd::FormatChartPoint(int subChart, const ChartPoint& point) const
{
    CString status;
    // The first two rows, name and time, give their values alone; later rows are written as label,
    // colon and value. The order of rows in GetToolExtent therefore matters here.
    for (int row = 0; const InspectRow& each : GetToolExtent(subChart, point))
        status += row++ < 2 ? (status.empty() ? "" : " ") + each.value : " " + each.label + ":" + each.value;
    return status;
}

// --- The inspector

CString CBidAskLinesWnd::GetSubChartName(int subChart) const { return std::to_string(subChart); }

std::optional<SubChartInfo> CBidAskLinesWnd::GetSubChartInfo(int subChart) const
{
    if (subChart < 0 || subChart >= kSubCharts || plots_[subChart].IsEmpty() || entries_.empty()) return {};
    // The newest entry decides the period: a time above 0 means entries within a day, 0 means one
    // entry for each day.
    return SubChartInfo{plots_[subChart], plots_[subChart], entries_.back().time > 0 ? int{kTick} : int{kDay}};
}

std::optional<ChartPoint> CBidAskLinesWnd::AnchorOfBar(int subChart, int bar) const
{
    // GetSubChartInfo also refuses an empty list and a plot without area, so the entry read below
    // exists.
    if (!GetSubChartInfo(subChart) || bar < 0 || bar >= GetBarCount()) return {};
    const BidAskEntry& at = entries_[GetFirstShown() + bar];
    return ChartPoint{.bar = bar,
                      .price = subChart == kLines ? at.bids : at.GetDifference(),
                      .date = at.date,
                      .barField = ToClock(at.time),
                      .time = at.time};
}

void CBidAskLinesWnd::OnInspectMode(bool on)
{
    if (!on) return ShowToolValue({});
    if (entries_.empty()) return;
    CancelToolAction();
    BindTool();
    InspectNewestBar();
}

void CBidAskLinesWnd::OnLButtonDown(Keys keys, CPoint at)
{
    // The pane learns which child is active before the base class handles the press.
    if (CTickPaneWnd* const pane = GetEnclosingTickPane()) pane->SetActiveChild(*this);
    CTickChildWnd::OnLButtonDown(keys, at);
}

void CBidAskLinesWnd::OnLButtonDblClk(Keys, CPoint at)
{
    if (GetChartRect().Contains(at)) SwitchInspector();
}

// --- Painting

void CBidAskLinesWnd::OnPaintDraw(CDC& dc)
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key || DrawDataNotice(dc, *key)) return;
    const std::vector<Line> lines = GetLines(*key);
    if (lines.empty()) return DrawNotice(dc, CString(text::ProductLacks) + GetViewName(GetViewKind()));

    DrawLegend(dc, lines);
    const CRect chart{plots_[kLines].left, plots_[kLines].top, plots_[kLines].right, plots_[kDifferences].bottom};
    // A chart lower or narrower than four time rows is left out and only the legend remains: with
    // a row of 14 pixels the limit is 56.
    if (chart.Height() < 4 * timeRow_.Height() || chart.Width() < 4 * timeRow_.Height()) return;
    dc.FillSolidRect(chart, GetColor(color::ChartGround));
    if (!entries_.empty()) {
        // Later steps paint over earlier ones: axes and grid first, then bars, lines and frames,
        // and the active tool on top.
        DrawTimeAxis(dc, chart);
        for (int subChart = 0; subChart < kSubCharts; ++subChart)
            DrawValueAxis(dc, subChart);
        DrawDifferences(dc);
        for (const Line& line : lines)
            DrawLine(dc, line);
    }
    for (const CRect& plot : plots_)
        CDrawFunc::DrawChartBorder(dc, plot, GetColor(color::ChartFrame));
    DrawActiveTool(dc);
}

void CBidAskLinesWnd::DrawLegend(CDC& dc, const std::vector<Line>& lines) const
{
    const CFontRef& words = GetModeFont(FontKind::Text, kSmaller);
    int left = legend_.left + kMargin;
    const auto draw = [&](const CString& text, COLORREF ink) {
        DrawCellText(dc, words, text, {left, legend_.top, legend_.right, legend_.bottom}, ink);
        // The next text begins 9 pixels behind the end of this one, so the legend adapts to the
        // length of its words.
        left += words.GetTextExtent(text).cx + 3 * kMargin;
    };
    for (const Line& line : lines)
        draw("-" + CString(line.name), GetColor(line.ink));
    draw("-" + CString(text::BidsLessAsks), GetColor(color::Text));
    draw(CString(text::UnitLabel) + ":" + GetUnit(), GetColor(color::Text));
}

void CBidAskLinesWnd::DrawTimeGrid(CDC& dc, const CRect& chart, int x) const
{
    CDrawFunc::DrawArtLine(dc,
                           {x, chart.top + 1},
                           {x, chart.bottom - 1},
                           CDrawFunc::kDotted,
                           GetColor(color::ChartGrid),
                           GetColor(color::ChartGround));
}

void CBidAskLinesWnd::DrawValueAxis(CDC& dc, int subChart) const
{
    const CRect& plot = plots_[subChart];
    const ValueScale& scale = scales_[subChart];
    const CFontRef& digits = GetModeFont(FontKind::Digits, kSmaller);
    const int height = digits.GetHeight() + 1;
    const bool isMarket = GetCurrentStockAttr()->GetSymbolType() == kTypeMarketIndex;
    // The values are asked for with a spacing of one and a half label heights. A market uses units
    // of ten thousand to match the division in WriteValue.
    for (const double value : scale.GetRoundValues(3 * height / 2, isMarket ? kTenThousand : 1)) {
        const int y = scale.ToY(value);
        // A grid line that would fall on the frame is left out, though its label may still be
        // drawn.
        if (y > plot.top + 1 && y < plot.bottom - 2)
            CDrawFunc::DrawArtLine(dc,
                                   {plot.left + 1, y},
                                   {plot.right, y},
                                   CDrawFunc::kDotted,
                                   GetColor(color::ChartGrid),
                                   GetColor(color::ChartGround));
        // The ends of the two plots would stand upon each other.
        if (subChart == kDifferences && y - plot.top < height) continue;
        const CRect label{GetClientRect().left, y - height / 2, plot.left - kMargin, y - height / 2 + height};
        DrawCellText(dc, digits, WriteValue(value), label, GetColor(color::Text), DT_RIGHT);
    }
}

void CBidAskLinesWnd::DrawLine(CDC& dc, const Line& line) const
{
    const CRect& plot = plots_[kLines];
    const int width = GetPaneModeData() ? GetPaneModeData()->lineWidth : 1;
    std::vector<CPoint> points;
    for (int entry = GetFirstShown(); entry < std::ssize(entries_); ++entry)
        points.push_back({EntryToX(plot, entry), scales_[kLines].ToY(entries_[entry].*line.value)});
    // One point alone makes no line, so a second at the left edge turns the first entry into a
    // level stroke.
    if (points.size() == 1) points.insert(points.begin(), CPoint{plot.left + 1, points.front().y});
    const CPen before = dc.SelectObject(CPen{PS_SOLID, width, GetColor(line.color)});
    dc.Polyline(points);
    dc.SelectObject(before);
}

void CBidAskLinesWnd::DrawDifferences(CDC& dc) const
{
    const ValueScale& scale = scales_[kDifferences];
    const int zero = scale.ToY(0), half = GetBarWidth() / 2;
    for (int entry = GetFirstShown(); entry < std::ssize(entries_); ++entry) {
        const double difference = entries_[entry].GetDifference();
        const int y = scale.ToY(difference), x = EntryToX(plots_[kDifferences], entry) - half;
        // A difference too small to move a pixel from the zero line gets no bar. This also removes
        // zero itself, so what remains is either a rise or a fall.
        if (y == zero) continue;
        dc.FillSolidRect({x, std::min(y, zero), x + GetBarWidth(), std::max(y, zero)},
                         GetColor(difference > 0 ? color::ChartRise : color::ChartFall));
    }
}
