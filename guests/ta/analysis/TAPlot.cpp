// The places of a plot: its charts, the bars in view, scales and dates.
#include "ta/analysis/TAPlot.h"

#include "kyKUtil/KUtil.h"
#include "resources/texts/Symbols.h"
#include "ta/analysis/TAFigures.h"

namespace
{
constexpr int kGap = 3; // between texts and lines

// From coarse to fine: which bars may carry a date.
struct DateLevel {
    // One of the three is set in each level, and the others stay 0. Begins and Write choose their
    // way by that.
    int years = 0;
    int frequency = 0;
    int minutes = 0;

    bool Begins(const CKBar& before, const CKBar& bar) const
    {
        // Whole division puts years into groups: with a step of 5, 2024 gives 404 and 2025 gives
        // 405, so the first bar of 2025 begins a group.
        if (years) return before.GetDate() / 10000 / years != bar.GetDate() / 10000 / years;
        // Bars of the same day can't begin a period, which spares the calendar comparison for most
        // short bars.
        if (frequency)
            return before.GetDate() != bar.GetDate() && !Freq::IsSamePeriod(frequency, before.GetDate(), bar.GetDate());
        const auto step = [this](const CKBar& of) {
            // Minutes since midnight in whole steps. With a step of 30, 09:59 is 599 / 30 = 19 and
            // 10:00 is 600 / 30 = 20, so a label may stand at 10:00.
            return (of.GetTime() / 10000 * 60 + of.GetTime() / 100 % 100) / minutes;
        };
        return step(before) != step(bar);
    }

    CString Write(const CKBar& bar, bool hasTimes) const
    {
        const int date = bar.GetDate();
        if (minutes) return Format("%02d:%02d", bar.GetTime() / 10000, bar.GetTime() / 100 % 100);
        // Among bars shorter than a day even a new month or year is written as month and day.
        if (hasTimes || frequency == kWeek || frequency == kDay)
            return Format("%02d/%02d", date / 100 % 100, date % 100);
        return years ? Format("%d", date / 10000) : Format("%d/%02d", date / 10000, date / 100 % 100);
    }
};
// CalcDateLabels depends on this order: coarse levels take their place first, and the minutes come
// last so that it can stop before them.
constexpr DateLevel kDateLevels[] = {{10},
                                     {5},
                                     {1},
                                     {0, kQuarter},
                                     {0, kMonth},
                                     {0, kWeek},
                                     {0, kDay},
                                     {0, 0, 180},
                                     {0, 0, 60},
                                     {0, 0, 30},
                                     {0, 0, 10},
                                     {0, 0, 5},
                                     {0, 0, 1}};

// A step of 0.05 has the negative logarithm 1.3 and needs 2 decimals, a step of 50 needs none. The
// tiny subtraction keeps a step of 0.01 from being rounded up to 3 by an inexact logarithm.
int CountDecimals(double step) { return std::clamp(static_cast<int>(std::ceil(-std::log10(step) - 1e-9)), 0, 8); }

struct Levels {
    std::vector<double> values;
    double step = 0; // the smallest between any two
};

// Round values at least so many pixels apart, and no finer than a unit.
Levels FindLevels(const CTAPlot::Area& area, int apart, double unit)
{
    // The bottom is exclusive, so this is the last row inside the body.
    const int foot = area.body.bottom - 1;
    const ValueScale linear{area.ToValue(foot), area.ToValue(area.body.top), area.body.top, foot};
    Levels levels{.step = linear.GetStep(apart, unit)};
    // A logarithmic scale is widest at its foot. Where that tells much, each level takes the step that fits there.
    const bool isBent = area.isLogarithmic && linear.high > 2 * linear.low;
    if (!isBent) levels.values = linear.GetRoundValues(apart, unit);
    for (int y = foot; isBent && y >= area.body.top;) {
        // Half of what the next stretch of pixels spans, made round. The step grows on the way up,
        // as each pixel stands for more there.
        const double here = GetRoundStep(std::max((area.ToValue(y - apart) - area.ToValue(y)) / 2, unit));
        levels.values.push_back(std::ceil(area.ToValue(y) / here) * here);
        levels.step = std::min(levels.step, here);
        // Goes on two thirds of the distance above the level just found: levels wanted 30 pixels
        // apart are at least 20 apart. Taking the smaller row keeps y moving upwards, so the loop
        // ends.
        y = std::min(area.ToY(levels.values.back()), y) - apart * 2 / 3;
    }
    return levels;
}
} // namespace

struct CTAPlot::Extremes {
    // The extremes start the wrong way round, so that the first value taken sets both and IsEmpty
    // can tell that none came.
    double low = std::numeric_limits<double>::max();
    double high = std::numeric_limits<double>::lowest();
    bool standsOnZero = false; // has columns

    bool IsEmpty() const { return low > high; }
    void Take(double value)
    {
        // The mark for a missing value is a number too and would distort the scale.
        if (value == kNoReal) return;
        low = std::min(low, value);
        high = std::max(high, value);
    }
    void Stretch(double ratio) // around their middle
    {
        // Works with ratios, so it needs prices above zero. From 80 to 125 with a ratio of 4, the
        // middle is 100, and the range becomes 50 to 200.
        if (low <= 0 || high >= low * ratio) return;
        const double middle = std::sqrt(low * high);
        high = middle * std::sqrt(ratio);
        low = middle / std::sqrt(ratio);
    }
};

TAPlotOptions TAPlotOptions::From(const CKChartModeData& settings, int frequency)
{
    const bool isAlone = settings.IsChartMaximized();
    // A maximized chart is the only one of the plot. The options not named here, such as
    // mainHeight and leastRatio, keep their defaults.
    return {.charts = isAlone ? std::vector{settings.GetSelectedChart()} : settings.GetCharts(),
            .type = settings.GetChartType(),
            .isLogarithmic = settings.GetCoord() == ChartCoord::Logarithmic,
            .barWidth = settings.GetBarWidth(),
            .blanks = settings.GetNullSize(frequency),
            .lineWidth = settings.lineWidth,
            .selected = settings.GetSelectedChart(),
            .grid = settings.showGrid,
            .highLow = settings.showHighLowPrice,
            .titleValues = settings.titleExtra,
            .startMarks = settings.averageStartMarks,
            .overlayAxisMarks = settings.overlayAxisMarks,
            .averageAxisMarks = settings.averageAxisMarks};
}

int CTAPlot::Area::ToY(double value) const
{
    // A logarithmic scale holds logarithms, not values. Zero and negative values are raised to the
    // smallest positive number first, for which the logarithm is finite.
    return scale.ToY(isLogarithmic ? std::log(std::max(value, std::numeric_limits<double>::min())) : value);
}

double CTAPlot::Area::ToValue(int y) const { return isLogarithmic ? std::exp(scale.ToValue(y)) : scale.ToValue(y); }

CString CTAPlot::Area::FormatRow(int y) const
{
    constexpr int kRows = 3;
    // A row can't tell values apart more finely than its own height, so the text is rounded to
    // about three rows. A flat scale has no step and gives an empty text.
    const double step = GetRoundStep(kRows * (ToValue(body.top) - ToValue(body.bottom)) / std::max(body.Height(), 1));
    if (step <= 0) return {};
    return Format(Format("%%.%df", CountDecimals(step)), std::round(ToValue(y) / step) * step);
}

void CTAPlot::Layout(const CRect& rect, const CModeFontSet& fonts, TAPlotOptions options)
{
    rect_ = rect;
    options_ = std::move(options);
    font_ = fonts.GetFont(FontKind::Digits, -1);
    const int line = font_.GetHeight();
    // Room for a sample text as wide as prices are expected to be, with more decimals where the
    // symbol has more than three.
    const int scale = font_.GetTextExtent(analysis_.GetUnits().decimals > 3 ? "999.99999" : "99999.99").cx;
    // The scale takes its width from the right first. In a window that is too small the charts
    // shrink to nothing instead of getting a negative width.
    const int right = std::max(rect.right - scale - 3 * kGap, rect.left);
    dateAxis_ = {rect.left, std::max(rect.bottom - line - kGap, rect.top), rect.right, rect.bottom};
    // At least one place, as the view and the scrolling count on it. The two pixels are the
    // frame's left and right lines.
    places_ = std::max((right - rect.left - 2) / options_.barWidth, 1);

    const auto weigh = [this](int chart) {
        // The news row has no weight because it gets the fixed height of a line of text.
        return chart == kMainChart ? options_.mainHeight : chart == kNewsRow ? 0 : 1;
    };
    int weights = 0;
    for (const int chart : options_.charts)
        weights += weigh(chart);
    const int newsHeight = std::ranges::count(options_.charts, kNewsRow) > 0 ? line + kGap : 0;
    int room = std::max(dateAxis_.top - rect.top - newsHeight, 0);

    areas_.clear();
    int top = rect.top;
    for (const int chart : options_.charts) {
        // Each chart takes its share of what is left, so roundings add up to nothing: 100 pixels
        // for three equal charts become 33, 33 and 34. The news row takes everything down to the
        // date axis and therefore belongs at the end of the charts.
        const int height = chart == kNewsRow ? dateAxis_.top - top : room * weigh(chart) / weights;
        room -= height;
        weights -= weigh(chart);
        // Neighbours share the line between them.
        Area& area =
            areas_.emplace_back(Area{.chart = chart, .frame = {rect.left, top - !areas_.empty(), right, top + height}});
        area.body = area.frame.Inflate(-1, -1);
        // A title gets its own line in charts higher than two lines. Otherwise its rectangle is
        // empty and the body keeps the whole height.
        area.title = {area.body.left,
                      area.body.top,
                      area.body.right,
                      area.body.top + (height > 2 * line && chart != kNewsRow ? line : 0)};
        area.body.top = area.title.bottom;
        top += height;
    }
    Refresh();
}

// --- The view

CTAObj::Change CTAPlot::Refresh(CTAObj::Change change)
{
    // The order matters. The first bar in view decides where accumulating lines start, that
    // changes their values, and the scales are then read from these values.
    PlaceView();
    analysis_.SetFirstShown(first_);
    bool hasOtherScale = false;
    for (Area& area : areas_) {
        const ValueScale before = area.scale;
        CalcScale(area);
        hasOtherScale |= area.scale != before;
    }
    // The exchange remembers the new count and hands back the one that the labels were made for.
    const bool hasNewBars = std::exchange(labelledCount_, analysis_.GetBarCount()) != analysis_.GetBarCount();
    if (change == CTAObj::Change::Reloaded || hasNewBars) CalcDateLabels();
    // A change of the newest bar alone can be repainted in its strip. If a scale has moved or
    // something older depends on that bar, the answer widens to Values, so that more than the
    // strip is painted.
    const bool movesOthers = change == CTAObj::Change::NewestBar && (hasOtherScale || HangsOnNewestBar());
    return movesOthers ? CTAObj::Change::Values : change;
}

// Something far from it does.
bool CTAPlot::HangsOnNewestBar() const
{
    const auto reachesBack = [](const CTAIndicator& overlay) {
        const int id = overlay.GetSetting().id;
        // Their drawings reach beyond the newest bar: a cloud ahead, volumes at the left edge,
        // legs back to an earlier turn.
        return id == indicator::Ichimoku || id == indicator::PriceVolumes || id == indicator::Zigzag;
    };
    if (std::ranges::any_of(analysis_.GetOverlays(), reachesBack)) return true;
    if (!options_.highLow) return false;

    // A line's end may have been the highest a moment ago.
    const KBars shown = analysis_.GetBars().subspan(first_, GetEnd() - first_);
    return options_.type == ChartType::Line ||
           std::ranges::max_element(shown, {}, &CKBar::GetHigh) == shown.end() - 1 ||
           std::ranges::min_element(shown, {}, &CKBar::GetLow) == shown.end() - 1;
}

CRect CTAPlot::GetNewestBarRect() const
{
    constexpr int kReach = 8; // of a mark or a thick line
    // Begins at the bar before the newest, because a curve's last segment starts there. To the
    // right it includes the scale.
    return {std::max(SlotToX(GetEnd() - 2) - kReach, rect_.left), rect_.top, rect_.right, dateAxis_.top};
}

void CTAPlot::PlaceView()
{
    const KBars bars = analysis_.GetBars();
    int end = GetTotal();
    if (anchor_ && !bars.empty()) {
        const auto& [bar, date, time, blanks] = *anchor_;
        // The number alone is not enough, since earlier bars may have been loaded in front or the
        // bars replaced. If date and time no longer match, the bar is looked up by them.
        const bool stays = bar < std::ssize(bars) && bars[bar].GetDate() == date && bars[bar].GetTime() == time;
        // An anchor at bar 199 with 3 blanks ends the view at 203; with 100 places the first bar
        // is 103.
        end = std::min(end, (stays ? bar : analysis_.FindBarByDate(date, time)) + 1 + blanks);
    }
    // As long as there are bars, at least the last one stays in view.
    first_ = std::clamp(end - places_, 0, std::max(analysis_.GetBarCount() - 1, 0));
    const int room = areas_.empty() ? 0 : areas_.front().frame.Width() - 2;
    // Few bars start at the left edge. Otherwise the pixels left over go to the left, so that the
    // newest place touches the right edge: 600 pixels hold 85 slots of 7, and the bars begin 5
    // pixels further in.
    left_ = rect_.left + 1 + (GetTotal() < places_ ? 0 : room - places_ * options_.barWidth);
}

void CTAPlot::ShowNewest()
{
    anchor_.reset();
    Refresh();
}

bool CTAPlot::ScrollBy(int bars)
{
    const int newest = std::max(GetTotal() - places_, 0);
    const int first = std::clamp(first_ + bars, 0, newest);
    if (first == first_ || analysis_.GetBarCount() == 0) return false;
    // The last real bar in view is the anchor, and the places after it are stored as blanks. With
    // 500 bars, 100 places and a first bar of 405, that is bar 499 with 5 blanks, from which
    // PlaceView gets 405 again.
    const int last = std::min(first + places_, analysis_.GetBarCount()) - 1;
    const CKBar& bar = analysis_.GetBars()[last];
    anchor_ = Anchor{last, bar.GetDate(), bar.GetTime(), first + places_ - 1 - last};
    // At the newest end the view is let go, so that it follows new bars.
    if (first == newest) anchor_.reset();
    Refresh();
    return true;
}

int CTAPlot::XToSlot(int x) const
{
    // A position beside the bars gives the nearest one in view. The inner maximum keeps the bounds
    // in order when there are no bars, and the answer is then first_, for which no bar exists.
    return std::clamp(first_ + (x - left_) / options_.barWidth, first_, std::max(GetEnd() - 1, first_));
}

const CTAPlot::Area* CTAPlot::FindArea(int chart) const
{
    // Null also for a chart without any height left, so callers need not draw into an empty body.
    const auto found = std::ranges::find(areas_, chart, &Area::chart);
    return found == areas_.end() || found->body.IsEmpty() ? nullptr : &*found;
}

const CTAPlot::Area* CTAPlot::FindAreaAt(CPoint at) const
{
    // Frames overlap by the line they share, and a point on it belongs to the upper chart.
    const auto found = std::ranges::find_if(
        areas_, [at](const Area& area) { return at.y >= area.frame.top && at.y < area.frame.bottom; });
    return found == areas_.end() ? nullptr : &*found;
}

// --- Scales

std::vector<const CTAIndicator*> CTAPlot::GetIndicators(const Area& area) const
{
    std::vector<const CTAIndicator*> indicators;
    if (const CTAIndicator* const own = analysis_.GetSubChart(area.chart)) indicators.push_back(own);
    for (const CTAIndicator& overlay : analysis_.GetOverlays()) {
        if (area.chart == kMainChart) indicators.push_back(&overlay);
    }
    return indicators;
}

CTAPlot::Extremes CTAPlot::FindExtremes(const Area& area) const
{
    Extremes values;
    const bool showsCloses = options_.type == ChartType::Line;
    const double unit = analysis_.GetUnits().ToPrice(1);
    for (int i = first_; area.chart == kMainChart && i < GetEnd(); ++i) {
        const CKBar& bar = analysis_.GetBars()[i];
        values.Take(unit * (showsCloses ? bar.GetClose() : bar.GetHigh()));
        values.Take(unit * (showsCloses ? bar.GetClose() : bar.GetLow()));
    }
    for (const CTAIndicator* const indicator : GetIndicators(area)) {
        for (const CTAIndicator::Line& line : indicator->GetLines()) {
            // The turns of a zigzag may lie far outside the view, so they don't widen the scale.
            if (line.style == LineStyle::Legs) continue;
            values.standsOnZero |= line.style == LineStyle::Columns || line.style == LineStyle::Volumes;
            // Includes the empty places after the last bar, into which DrawLine and DrawCloud also
            // draw.
            for (int i = first_; i < first_ + places_; ++i) {
                values.Take(indicator->GetValue(line.slot, i));
                if (line.style == LineStyle::Boxes) values.Take(indicator->GetValue(1, i));
            }
        }
    }
    return values;
}

void CTAPlot::CalcScale(Area& area) const
{
    Extremes values = FindExtremes(area);
    area.scale = {};
    area.isLogarithmic = false;
    // Without values the scale stays empty, and GetScaleLevels then returns no labels.
    if (values.IsEmpty()) return;
    const bool isMain = area.chart == kMainChart;
    // Columns start at zero, so zero has to be on the scale.
    if (values.standsOnZero) values.Take(0);
    if (values.low == values.high) {
        // A single value gets one percent of room on either side, at least a price unit in the
        // main chart and 1 elsewhere. A price of 50 gives 49.5 to 50.5.
        const double room = std::max(std::abs(values.high) / 100, isMain ? analysis_.GetUnits().ToPrice(1) : 1);
        values.low = values.standsOnZero ? 0 : values.low - room;
        values.high += room;
    }
    if (isMain && options_.leastRatio) values.Stretch(options_.leastRatio(first_, GetEnd()));

    area.isLogarithmic = isMain && options_.isLogarithmic && values.low > 0;
    // Comes after all widening, which reckons in plain values. With a low of zero or less the
    // chart stays linear.
    if (area.isLogarithmic) {
        values.low = std::log(values.low);
        values.high = std::log(values.high);
    }
    // Leaves room for the high and low labels in the main chart, but no more than an eighth of the
    // body, so that low charts keep some space for their figures.
    const int margin = std::min(isMain ? font_.GetHeight() + kGap : kGap, area.body.Height() / 8);
    // Columns that rise from zero stand directly on the lower edge without a margin.
    const bool touchesGround = values.standsOnZero && values.low == 0;
    const int marks = isMain && options_.highLow && options_.startMarks ? CTAFigures::kStartMarkHeight : 0;
    const int foot = touchesGround ? 0 : margin + std::min(marks, margin);
    area.scale = {values.low, values.high, area.body.top + margin, area.body.bottom - 1 - foot};
}

std::vector<CTAPlot::AxisLabel> CTAPlot::GetScaleLevels(const Area& area) const
{
    if (area.scale.IsEmpty()) return {};
    const bool isMain = area.chart == kMainChart;
    const int line = font_.GetHeight();
    const int least = area.isLogarithmic ? 3 * line / 2 : line;
    // Aims at six levels. With a line height of 14 and a main chart of 300 pixels, 50 is cut to
    // 35.
    const int apart = std::clamp(area.body.Height() / 6, least, isMain ? 5 * line / 2 : 2 * line);
    // A chart other than the main one gets its scale from its own indicator alone, so the
    // indicator exists once the scale is not empty.
    const int decimals = isMain ? analysis_.GetUnits().decimals : analysis_.GetSubChart(area.chart)->GetDecimals();
    const Levels levels = FindLevels(area, apart, std::pow(10.0, -decimals));

    // Prices are written as they are, large figures in a unit of their own.
    constexpr double kTenThousand = 1e4;
    constexpr double kHundredMillion = 1e8;
    const double low = area.ToValue(area.body.bottom - 1), high = area.ToValue(area.body.top);
    const double largest = isMain ? 0 : std::max(std::abs(low), std::abs(high));
    // Figures change to ten thousands from 100,000 on, not before: 250,000 is written as 25 with
    // the name of the unit. Prices keep the unit 1.
    const double unit = largest >= kHundredMillion ? kHundredMillion : largest >= 10 * kTenThousand ? kTenThousand : 1;
    const CString unitName =
        unit == 1 ? CString() : CString(unit == kTenThousand ? text::TenThousand : text::HundredMillion);
    const CString pattern = Format("%%.%df", CountDecimals(levels.step / unit)) + unitName;
    std::vector<AxisLabel> labels;
    for (const double value : levels.values) {
        // Rounding up may put the last level above the body, where it gets no label.
        if (area.ToY(value) >= area.body.top)
            labels.push_back({area.ToY(value), value == 0 ? "0" : Format(pattern, value / unit)});
    }
    return labels;
}

// Coarse dates get their place first. A finer kind is written only when there is room for most of it.
void CTAPlot::CalcDateLabels()
{
    dates_.clear();
    const KBars bars = analysis_.GetBars();
    const int gap = 2 * font_.GetDigitWidth();
    const auto add = [&](int bar, CString text) {
        const int width = font_.GetTextExtent(text).cx;
        const int left = std::max(SlotToX(bar) - width / 2, dateAxis_.left);
        const CRect rect{left, dateAxis_.top + 1, left + width, dateAxis_.bottom};
        const auto meets = [&](const DateLabel& other) {
            return !Intersect(other.rect, rect.Inflate(gap, 0)).IsEmpty();
        };
        // A label that comes too close to one already placed is left out. The earlier, coarser one
        // stays.
        if (std::ranges::none_of(dates_, meets)) dates_.push_back({SlotToX(bar), rect, std::move(text)});
    };
    for (const DateLevel& level : kDateLevels) {
        if (level.minutes && !analysis_.HasTimes()) break;
        std::vector<int> begins;
        // Each bar is compared with the one before it, so bar 0 can't begin anything.
        for (int i = std::max(first_, 1); i < GetEnd(); ++i) {
            if (level.Begins(bars[i - 1], bars[i])) begins.push_back(i);
        }
        if (begins.empty()) continue;
        const int needed = font_.GetTextExtent(level.Write(bars[begins[0]], analysis_.HasTimes())).cx + 2 * gap;
        // With 100 bars of 6 pixels there are 600 to fill. If a text and its gaps need 68, 8 dates
        // take 544 and are tried, 9 would take 612 and end the search. The first kind that has any
        // dates is tried in any case.
        if (!dates_.empty() && std::ssize(begins) * needed > (GetEnd() - first_) * options_.barWidth) break;
        for (const int bar : begins)
            add(bar, level.Write(bars[bar], analysis_.HasTimes()));
    }
    // When no level begins within the view, the first bar carries its own date, so the axis is not
    // left empty.
    if (dates_.empty() && first_ < GetEnd()) add(first_, analysis_.FormatDate(bars[first_]));
}

std::optional<int> GetPriceBefore(const CTAObj& analysis, KBars bars, int bar)
{
    const CStockKey& key = analysis.GetKey();
    const int reference = key.GetField(field::ReferencePrice);
    const bool isToday =
        CFrequencyUtility::IsDAdjustD(analysis.GetFrequency()) && bars[bar].GetDate() == key.GetTradingDate();
    // Today's bar is measured against the reference price, if there is one. Other bars take the
    // close before, and the very first bar has nothing to compare with.
    if (isToday && reference > 0) return reference;
    return bar > 0 ? std::optional(bars[bar - 1].GetClose()) : std::nullopt;
}

color::Slot GetChangeColor(int price, int before)
{
    return price > before ? color::KChartRise : price < before ? color::KChartFall : color::KChartEven;
}
