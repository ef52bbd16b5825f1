/*
 * Marks bars with what happened on them: dividends and rights as markers at a price, headlines as
 * blocks in the news row. In both layers a drawing removes the former tips, gathers events by bar
 * index, and gives each mark in view a tip that ShowTipAt can find. The chart's own symbol and
 * others share one dividend routine; the function passed in gives the height. Headlines come from
 * the archive and from told_, which Take fills between drawings.
 */
#include "ta/charts/MarkLayers.h"

#include "RvProxy/Archive.h"
#include "RvProxy/DataSets.h"
#include "chart/Markers.h"
#include "core/Time.h"
#include "draw/ColorSet.h"
#include "kyKUtil/KUtil.h"
#include "resources/texts/Kchart.h"
#include "ta/analysis/TAPlot.h"
#include "ui/DC.h"

#include <set>

namespace
{
// Dates are whole numbers: 20240315 gives 2024, 202403 % 100 = 3 and 15, hence 2024/03/15.
CString WriteDate(int date) { return Format("%04d/%02d/%02d", date / 10000, date / 100 % 100, date % 100); }

CString GetKindText(int kind, std::array<TextId, 3> texts)
{
    return kind >= 1 && kind <= 3 ? CString(texts[kind - 1]) : CString();
}
} // namespace

std::optional<int> CDRMarkLayer::FindBar(const CTAObj& analysis, int date)
{
    const KBars bars = analysis.GetBars();
    if (!IsValidDate(date) || bars.empty()) return {};
    const int next = analysis.FindBarByDate(date, 0);
    // The bar of a week or month stands for more days than its own date, so periods are compared.
    const auto holds = [&](int bar) { return Freq::IsSamePeriod(analysis.GetFrequency(), bars[bar].GetDate(), date); };
    if (next < std::ssize(bars) && holds(next)) return next;
    // No bar at next holds the date. If later bars exist, it goes to the one before: with bars 0
    // and 1 on the 1st and 4th, the 2nd finds next = 1 and gets bar 0. Past the end, the last bar
    // counts only if its period holds the date. Before the first bar there is none.
    return next > 0 && (next < std::ssize(bars) || holds(next - 1)) ? std::optional(next - 1) : std::nullopt;
}

CString CDRMarkLayer::WriteTip(const std::vector<DRMarkRecord>& records)
{
    constexpr int kBoth = 3;
    // Needs at least one record. Mixed kinds in one bar, say 1 and 2, get the heading of kind 3.
    const bool areAlike = std::ranges::count(records, records.front().kind, &DRMarkRecord::kind) == std::ssize(records);
    CString tip =
        GetKindText(areAlike ? records.front().kind : kBoth, {text::ExDividend, text::ExRights, text::ExBoth});
    for (const DRMarkRecord& record : records) {
        const CString label = GetKindText(record.kind, {text::ExDividendDay, text::ExRightsDay, text::ExBothDay});
        tip += "\n" + label + (label.empty() ? "" : ":") + WriteDate(record.date) + "\n" + record.description;
    }
    return Trim(tip);
}

void CDRMarkLayer::DrawChartMarks(CDC& dc, const CColorSet& colors, const CTAPlot& plot)
{
    const CTAObj& analysis = plot.GetAnalysis();
    const CTAPlot::Area* const area = plot.FindArea(kMainChart);
    if (!area) return Clear();
    DrawDuelMarks(dc, colors, plot, analysis.GetKey(), [&](int bar) -> std::optional<int> {
        const CKBar& own = analysis.GetBars()[bar];
        // A line runs through the closes, so a marker at the high would hang away from it.
        const int price = plot.GetOptions().type == ChartType::Line ? own.GetClose() : own.GetHigh();
        return area->ToY(analysis.GetUnits().ToPrice(price));
    });
}

void CDRMarkLayer::DrawDuelMarks(CDC& dc, const CColorSet& colors, const CTAPlot& plot, const CStockKey& key,
                                 const FindY& findY)
{
    Clear();
    const CTAPlot::Area* const area = plot.FindArea(kMainChart);
    if (!area) return;

    std::map<int, std::vector<DRMarkRecord>> marks; // by bar
    const CStockKey::Table events = key.GetDBData(dataset::Dividends);
    for (const DataRow& row : events->rows) {
        if (row.texts.size() < 3 || ToInt(row.texts[0]) > key.GetTradingDate()) continue;
        const DRMarkRecord record{ToInt(row.texts[0]), row.texts[1], ToInt(row.texts[2])};
        // The key may be another symbol's, but its dates are sought among the plot's bars. Without
        // a bar, -1 falls outside the view.
        const int bar = FindBar(plot.GetAnalysis(), record.date).value_or(-1);
        if (bar >= plot.GetFirst() && bar < plot.GetEnd()) marks[bar].push_back(record);
    }
    for (auto& [bar, records] : marks) {
        // Events that share a bar share its marker; the tip tells them by date, and those of one
        // day in the table's order.
        std::ranges::stable_sort(records, {}, &DRMarkRecord::date);
        const std::optional<int> y = findY(bar);
        CImageMarker marker;
        if (y && marker.Draw(dc, area->body, {plot.SlotToX(bar), *y}, colors.GetKind()))
            tips_.AddTool(marker.GetRect(), WriteTip(records));
    }
}

bool CNewsMarkLayer::Take(const RvNotify& notify, const CStockKey& key)
{
    const auto day = CMarket::Get().GetArchive().GetNews(CString(notify.GetProvider()), notify.GetNewsDate());
    const auto headline = std::ranges::find(*day, notify.GetSequence(), &NewsHeadlineRec::sequence);
    if (headline == day->end() ||
        std::ranges::none_of(headline->ids, [&](const CString& id) { return key.IsMyID(id); }))
        return false;
    told_.push_back(*headline);
    return true;
}

void CNewsMarkLayer::DrawChartMarks(CDC& dc, const CColorSet& colors, const CTAPlot& plot)
{
    constexpr int kDays = 180;
    constexpr std::size_t kMostInTip = 12;
    tips_.DelAllTools();
    const CTAPlot::Area* const area = plot.FindArea(kNewsRow);
    const CTAObj& analysis = plot.GetAnalysis();
    const CStockKey& key = analysis.GetKey();
    // Stands before the return below, so that a change of symbol drops the former one's headlines
    // even while the news row is hidden.
    if (std::exchange(symbol_, key.GetID()) != key.GetID()) told_.clear();
    if (!area || !key.IsQuoteValid()) return;

    // What is told outside the hours of trading belongs to the next bar, or to the last one until there is a next.
    std::map<int, std::set<CString, std::greater<>>> marks;
    const auto take = [&](const NewsHeadlineRec& headline) {
        // With 240 bars, a result of 240 becomes 239. With no bars it becomes -1, which the next
        // test rejects before bar 0 is read.
        const int bar = std::min(analysis.FindBarByDate(headline.date, headline.time), analysis.GetBarCount() - 1);
        if (bar < plot.GetFirst() || bar >= plot.GetEnd() ||
            (bar == 0 && headline.date < analysis.GetBars()[0].GetDate()))
            return;
        // Date and time come first in fixed width, so the set's descending order puts the newest
        // on top, and a headline found both in the archive and in told_ appears once. A time of
        // 133005 gives 13:30.
        marks[bar].insert(Format("%s %02d:%02d %s",
                                 WriteDate(headline.date),
                                 headline.time / 10000,
                                 headline.time / 100 % 100,
                                 headline.title));
    };
    const auto headlines = CMarket::Get().GetArchive().GetStockNews(key.GetID(), key.GetTradingDate(), kDays);
    std::ranges::for_each(*headlines, take);
    std::ranges::for_each(told_, take);

    const int width = plot.GetOptions().barWidth;
    for (const auto& [bar, lines] : marks) {
        const int left = plot.SlotToX(bar) - width / 2;
        const CRect place{left, area->body.top, left + width, area->body.bottom};
        // Shrunk by a quarter on each side: a bar 8 wide gets a block 4 wide, while the tip
        // answers in the whole place.
        dc.FillSolidRect(place.Inflate(-width / 4, -place.Height() / 4), colors.GetColor(color::Title));
        tips_.AddTool(place, Join({lines.begin(), std::next(lines.begin(), std::min(lines.size(), kMostInTip))}, "\n"));
    }
}
