/*
 * Lays out and paints the chart of returns: a title with an entry for each symbol, a line for each
 * on a common scale of percent, and the axes. New data and a new size both pass through
 * OnReturnsChanged, where Layout fills the entries, the rectangles and the scale; painting, the
 * mouse and the inspector's conversions then read these. Layout must therefore have run on the
 * current comparison before any of them is used. The comparison, the settings and the fonts are
 * fetched from the pane at each use and not kept here.
 */
#include "market/performance/EffectCompareWnd.h"

#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "market/performance/EffectPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Kchart.h"
#include "resources/texts/Performance.h"
#include "resources/texts/Quotes.h"
#include "services/Standstill.h"
#include "symbols/SymbolResolution.h"
#include "ta/charts/ChartNotices.h"
#include "ui/DC.h"

namespace
{
// In pixels: the space between words, around entries and beside the labels of the scale.
constexpr int kGap = 4;
// DT_NOPREFIX keeps an ampersand in a name from turning into an underline, and DT_VCENTER works
// only together with DT_SINGLELINE.
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
} // namespace

const CComparison& CEffectCompareWnd::GetComparison() const { return pane_.GetComparison(); }
// Title, dates and scale share this step of -1. The message and the notice in OnPaint ask the pane
// without it.
const CFontRef& CEffectCompareWnd::GetFont(FontKind kind) const { return pane_.GetFontRef(kind, -1); }

// A color belongs to a place, not to a symbol: place 0 has the main color, place 3 the first
// compared one plus 2. Clearing one place leaves the colors of the rest as they are.
color::Slot CEffectCompareWnd::GetLineColor(int place)
{
    return place == 0 ? color::MainSeries : color::FirstComparedSeries + (place - 1);
}

void CEffectCompareWnd::OnReturnsChanged()
{
    // Sizing can call this before the pane has anything to show.
    if (!pane_.IsReady()) return;
    // This has to precede InspectNewest, which reaches the new scale through AnchorOfBar and
    // GetSubChartInfo.
    Layout();
    Invalidate();
    if (!IsInspecting()) return;
    // An inspector at the newest day moves on with the data; one that stands on an earlier day
    // stays there, and just its numbers are refreshed.
    if (IsAtLatest()) InspectNewest();
    RefreshInspector();
}

bool CEffectCompareWnd::HasOldBadge() const
{
    // No badge counts as 0, so a badge that appears, one that goes and one that changes its
    // meaning all differ from what the last layout stored.
    const auto getMeaning = [](const std::optional<StateBadge>& badge) { return badge ? badge->meaning.value : 0; };
    return std::ranges::any_of(entries_, [&](const Entry& entry) {
        const CStockKey& key = GetComparison().GetSymbol(entry.place).GetKey();
        return getMeaning(entry.state) != getMeaning(FindStateBadge(key));
    });
}

// --- Where things lie

void CEffectCompareWnd::Layout()
{
    const CRect client = GetClientRect();
    const CFontRef& digits = GetFont(FontKind::Digits);
    // The title goes first, as the plot begins below its last row, and how many rows it takes
    // depends on the width.
    LayoutTitle(client.right);
    const int top = entries_.empty() ? kGap : entries_.back().rect.bottom + kGap;
    // Room for a tick of half a line, a line of digits and 2 pixels: digits 12 high make 12 + 6 +
    // 2 = 20.
    const int axis = digits.GetHeight() + digits.GetHeight() / 2 + 2;
    // In a very low window the bottom stops at the top, so the height never becomes negative. The
    // right edge is provisional.
    plot_ = {kGap, top, client.right, std::max(client.bottom - axis, top)};
    // The scale needs only the height, and it must come before the right edge, because its lowest
    // and highest values tell how wide the labels are.
    scale_ = GetComparison().GetReturns().MakeScale(plot_.top, plot_.bottom - 1);
    const auto measure = [&](double value) { return digits.GetTextExtent(Format("%.1f%%", value)).cx; };
    // With a client width of 500 and a widest label of 40, the plot ends at 500 - 40 - 8 = 452.
    plot_.right = std::max(client.right - std::max(measure(scale_.low), measure(scale_.high)) - 2 * kGap, plot_.left);
    // Starts one pixel lower to leave room for the frame, which OnPaint draws just outside the
    // plot.
    dateAxis_ = {plot_.left, plot_.bottom + 1, plot_.right, client.bottom};
}

// What an entry cannot show in a whole line is left out, from its end on.
void CEffectCompareWnd::LayoutTitle(int width)
{
    entries_.clear();
    const CComparison& comparison = GetComparison();
    const CEffectModeData& settings = pane_.GetSettings();
    // The height of a row is also the side of the square kept for a badge and of the one kept for
    // a mark.
    const int height = std::max(GetFont(FontKind::Text).GetHeight(), GetFont(FontKind::Digits).GetHeight()) + 2;
    CPoint next{kGap, 0};
    for (int place = 0; place < CComparison::kSymbols; ++place) {
        const CString& id = comparison.GetSymbolID(place);
        if (id.empty()) continue;
        const CTAObj& symbol = comparison.GetSymbol(place);
        Entry entry{.place = place};
        entry.words.push_back(
            {ConvertSymbolID(id, settings.showSymbolID ? SymbolNaming::NameAndCode : SymbolNaming::Name),
             FontKind::Text});
        if (!settings.hidePrice) {
            // The price is the close of the last bar. A symbol without bars passes kNoInt on to
            // the calls below.
            const int price = symbol.GetBarCount() > 0 ? symbol.GetBars().back().GetClose() : kNoInt;
            const bool isWhole = !symbol.IsHistoryComing(); // today alone would have no return
            const double value = isWhole ? comparison.GetReturns().GetLines()[place].Measure(price) : kNoReal;
            entry.words.push_back({symbol.GetKey().GetPriceString(price), FontKind::Digits});
            // A gain needs its plus written out, while a loss brings its own minus: 5.234 becomes
            // "(+5.23%)" and -1.5 becomes "(-1.50%)".
            entry.words.push_back(
                {value == kNoReal ? "--" : Format(value > 0 ? "(+%.2f%%)" : "(%.2f%%)", value), FontKind::Digits});
        }
        entry.state = FindStateBadge(symbol.GetKey());
        // Reads the entry's words anew at each call, so the result shrinks as words are taken off
        // below. One square is always counted for the mark, a second one only with a badge.
        const auto measure = [&] {
            int sum = height + (entry.state ? height : 0) + kGap;
            for (const auto& [text, kind] : entry.words)
                sum += GetFont(kind).GetTextExtent(text).cx + kGap;
            return sum;
        };
        // The percentage goes first, then the price. The name stays even when it is too wide, and
        // is then cut at the window's edge.
        while (entry.words.size() > 1 && measure() > width - kGap)
            entry.words.pop_back();
        // An entry that does not fit moves to the next row, unless it is already the first of its
        // row; otherwise a wide one would leave an empty row behind.
        if (next.x > kGap && next.x + measure() > width) next = {kGap, next.y + height};
        entry.rect = {next.x, next.y, std::min(next.x + measure(), width), next.y + height};
        // Without a state the badge stays an empty rectangle, by which DrawTitle knows where the
        // words begin.
        if (entry.state) entry.badge = CRect{next.x, next.y, next.x + height, next.y + height}.Inflate(-1, -1);
        next.x = entry.rect.right;
        entries_.push_back(std::move(entry));
    }
}

int CEffectCompareWnd::PlaceToX(int place) const
{
    // Half a place is added to reach the middle of the column: with the left at 4, a width of 300
    // and 10 days, place 0 lies at 4 + 15 = 19. A count of at least 1 avoids a division by zero.
    const int count = std::max(GetComparison().GetReturns().GetCount(), 1);
    return plot_.left + static_cast<int>((place + 0.5) * plot_.Width() / count);
}

// --- Painting

void CEffectCompareWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    // OnEraseBkgnd does nothing, so the whole window must be filled here, even before the pane is
    // ready.
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::Ground));
    if (!pane_.IsReady()) return;
    DrawTitle(dc, colors);
    // A plot lower than one line of digits is left out. DrawScale relies on this when it keeps its
    // labels inside the plot.
    if (plot_.Width() < 2 || plot_.Height() < GetFont(FontKind::Digits).GetHeight()) return;
    dc.FillSolidRect(plot_, colors.GetColor(color::ChartGround));
    dc.FrameRect(plot_.Inflate(1, 1), CBrush{colors.GetColor(color::ChartFrame)});
    if (GetComparison().GetReturns().GetCount() == 0) {
        const CDCFontSelector font(dc, pane_.GetFontRef(FontKind::Text).GetFont());
        const CColorText ink(dc, colors.GetColor(color::Text));
        const CBkMode mode(dc, TRANSPARENT);
        const CString message =
            GetComparison().IsHistoryComing() ? GetWaitingText(text::Loading) : text::ReturnsHaveNoData;
        dc.DrawText(message, plot_, DT_CENTER | DT_VCENTER | DT_WORDBREAK | DT_NOPREFIX);
        return;
    }
    DrawDates(dc, colors);
    DrawScale(dc, colors);
    // From the last place to the first, so that the main symbol's line lies on top. The notice and
    // the active tool come after all lines.
    for (int place = CComparison::kSymbols - 1; place >= 0; --place)
        DrawLine(dc, colors, place);
    DrawLinesNotice(dc, plot_, pane_.GetFontRef(FontKind::Text), colors, GetComparison().GetSymbols());
    DrawActiveTool(dc);
}

void CEffectCompareWnd::DrawTitle(CDC& dc, const CColorSet& colors)
{
    // Stays null in the second style of the main frame, and then no marks are drawn. Otherwise the
    // window's former marks are forgotten before new ones are drawn at the current places.
    IZelkSymbolAlertMgr* const marks = colors.IsMainFrameStyle2() ? nullptr : GetIZelkSymbolAlertMgr();
    if (marks) marks->Forget(GetSafeHwnd());
    const CBkMode mode(dc, TRANSPARENT);
    for (const Entry& entry : entries_) {
        const CStockKey& key = GetComparison().GetSymbol(entry.place).GetKey();
        if (entry.state) DrawStateBadge(dc, colors, GetFont(FontKind::Text), *entry.state, entry.badge);
        const CColorText ink(dc, colors.GetColor(GetLineColor(entry.place)));
        int x = entry.badge.IsEmpty() ? entry.rect.left : entry.badge.right + 2;
        for (const auto& [text, kind] : entry.words) {
            const CDCFontSelector font(dc, GetFont(kind).GetFont());
            // x moves on by the full width of the word, even where the drawing is cut at the
            // entry's right edge.
            const int end = x + GetFont(kind).GetTextExtent(text).cx;
            dc.DrawText(text, {x, entry.rect.top, std::min(end, entry.rect.right), entry.rect.bottom}, kOneLine);
            x = end + kGap;
        }
        const int side = entry.rect.Height() - 2;
        // A mark is drawn whole or not at all.
        if (marks && x + side <= GetClientRect().right)
            marks->Draw(*this, dc, {key.GetID(), {x, entry.rect.top + 1, x + side, entry.rect.top + 1 + side}});
    }
}

// Years first; where days have room, months too.
void CEffectCompareWnd::DrawDates(CDC& dc, const CColorSet& colors) const
{
    const std::vector<int>& dates = GetComparison().GetReturns().GetDates();
    const CFontRef& font = GetFont(FontKind::Digits);
    const bool isDaily = CFrequencyUtility::IsDAdjustD(GetComparison().GetFrequency());
    const CDCFontSelector selected(dc, font.GetFont());
    const CColorText ink(dc, colors.GetColor(color::ChartLabel));
    const CBkMode mode(dc, TRANSPARENT);
    // The labels written so far. Whoever comes first keeps the room, which is why the years are
    // written before the months.
    std::vector<CRect> taken;
    const auto write = [&](int place, const CString& text) {
        const int x = PlaceToX(place);
        const int top = dateAxis_.top + font.GetHeight() / 2;
        // Half a digit to the left puts the first digit under the tick, though never beyond the
        // start of the axis.
        const int left = std::max(x - font.GetDigitWidth() / 2, dateAxis_.left);
        const CRect label{left, top, left + font.GetTextExtent(text).cx, top + font.GetHeight()};
        // Widened by a digit on both sides, so that neighbors keep a visible distance instead of
        // merely not touching.
        const CRect room = label.Inflate(font.GetDigitWidth(), 0);
        const auto meets = [&](const CRect& other) { return !Intersect(other, room).IsEmpty(); };
        if (label.right > dateAxis_.right || std::ranges::any_of(taken, meets)) return;
        taken.push_back(label);
        dc.FillSolidRect({x, dateAxis_.top, x + 1, top}, colors.GetColor(color::ChartLabel));
        dc.TextOut(label.TopLeft(), text);
        if (pane_.GetSettings().drawGrid)
            CDrawFunc::DrawArtLine(
                dc, {x, plot_.top}, {x, plot_.bottom}, CDrawFunc::kDotted, colors.GetColor(color::ChartGrid));
    };
    for (int place = 0; place < std::ssize(dates); ++place) {
        const int date = dates[place];
        // The first day always asks for a label, then each day whose year differs from the day
        // before: after 20231229, 20240102 is written as "2024/01".
        if (place == 0 || dates[place - 1] / 10000 != date / 10000)
            write(place, Format("%d/%02d", date / 10000, date / 100 % 100));
    }
    // The turn of a year passes this test too, but where its year is already written at that place
    // the label is refused as overlapping.
    for (int place = 1; isDaily && place < std::ssize(dates); ++place) {
        const int date = dates[place];
        if (dates[place - 1] / 100 != date / 100) write(place, Format("%02d/%02d", date / 100 % 100, date % 100));
    }
}

void CEffectCompareWnd::DrawScale(CDC& dc, const CColorSet& colors) const
{
    const CFontRef& font = GetFont(FontKind::Digits);
    const CDCFontSelector selected(dc, font.GetFont());
    const CColorText ink(dc, colors.GetColor(color::Text));
    const CBkMode mode(dc, TRANSPARENT);
    constexpr int kMostRows = 12;
    // Rows lie at least one and a half lines apart and grow wider in a high plot: with 600 pixels
    // and digits 12 high, the distance is max(18, 50) = 50.
    const int apart = std::max(font.GetHeight() * 3 / 2, plot_.Height() / kMostRows);
    // The step decides on the decimal for all labels together, so that 0.5 is not rounded away and
    // whole steps stay short.
    const bool isFine = scale_.GetStep(apart, 0.1) < 1;
    for (const double value : scale_.GetRoundValues(apart, 0.1)) {
        const int y = scale_.ToY(value);
        if (pane_.GetSettings().drawGrid)
            CDrawFunc::DrawArtLine(
                dc, {plot_.left, y}, {plot_.right, y}, CDrawFunc::kDotted, colors.GetColor(color::ChartGrid));
        // Labels at the very top and bottom are pushed inward, so they may stand a little off
        // their grid line.
        const int top = std::clamp(y - font.GetHeight() / 2, plot_.top, plot_.bottom - font.GetHeight());
        dc.TextOut({plot_.right + kGap, top}, Format(isFine ? "%.1f%%" : "%.0f%%", value));
    }
}

void CEffectCompareWnd::DrawLine(CDC& dc, const CColorSet& colors, int place) const
{
    // The main symbol's line is one pixel wider than the setting: 2 gives 3.
    const int width = pane_.GetSettings().lineWidth + (place == 0);
    const CDCPenSelector pen(dc, CPen{PS_SOLID, width, colors.GetColor(GetLineColor(place))});
    const CDCClipSelector clip(dc, plot_);
    std::vector<CPoint> points;
    const std::vector<double>& values = GetComparison().GetReturns().GetLines()[place].values;
    for (int i = 0; i < std::ssize(values); ++i) {
        // A day without a value adds no point, so the line runs straight from the day before the
        // hole to the day after it.
        if (values[i] != kNoReal) points.push_back({PlaceToX(i), scale_.ToY(values[i])});
    }
    if (points.size() == 1) points.push_back(points.front() + CPoint{width + 1, 0}); // a lone day is a dot
    if (!points.empty()) dc.Polyline(points);
}

// --- The mouse

void CEffectCompareWnd::OnLButtonDown(Keys keys, CPoint at)
{
    pane_.ActivateFrame();
    // The frame becomes active on any click, but a click that a mark takes goes no further and
    // starts no tool.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr(); marks && marks->OnClick(*this, at)) return;
    pane_.SetFocus();
    CToolPaneBase::OnLButtonDown(keys, at);
}

void CEffectCompareWnd::OnLButtonDblClk(Keys, CPoint at)
{
    // Posted, not sent, so this handler returns before the pane acts on the command.
    if (plot_.Contains(at)) PostMessage(pane_.GetSafeHwnd(), WM_COMMAND(cmd::InspectChart));
}

std::optional<ToolTip> CEffectCompareWnd::OnToolHitTest(CPoint at)
{
    for (const Entry& entry : entries_)
        if (entry.state && entry.badge.Contains(at)) return ToolTip{entry.badge, entry.state->meaning};
    return {};
}
