/*
 * Turns the growing series of a symbol into one entry a minute and places these on a time axis
 * built from its trading sessions. ForgetEntries builds the axis and sets told_ back to 0, and
 * LoadEntries then takes in what came after told_ and drops times outside that axis, so the axis
 * has to be there first. Stocks are added up trade by trade, while other symbols bring totals in
 * their order series. The scale, the places and the time labels are worked out from these entries
 * and the same axis.
 */
#include "tick/orders/TickBAChartWnd.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "resources/texts/Dayviews.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace
{
const RuntimeClass<CTickBAChartWnd> record;

constexpr int kClasses[] = {tick::OrdersAll, tick::OrdersCalls, tick::OrdersPuts}; // the last two are no shares
} // namespace

// Each line names its text, the member of the entry that it follows, and its colors. A market has
// a third line for what was traded, and a type without lines gets an empty list.
std::vector<CBidAskLinesWnd::Line> CTickBAChartWnd::GetLines(const CStockKey& key) const
{
    using Entry = BidAskEntry;
    const auto make = [](TextId bids, TextId asks) {
        return std::vector<Line>{{bids, &Entry::bids, color::ChartRise, color::Rise},
                                 {asks, &Entry::asks, color::ChartFall, color::Fall}};
    };
    switch (key.GetSymbolType()) {
    case kTypeStock:
    case kTypeSubIndex: return make(text::OuterLots, text::InnerLots);
    case kTypeFuture:
    case kTypeOption: return make(text::BidContracts, text::AskContracts);
    case kTypeMarketIndex: {
        std::vector<Line> lines = make(text::MarketBidLots, text::MarketAskLots);
        lines.push_back({text::MarketTradedLots, &Entry::traded, color::PlainLine, color::PlainLine});
        return lines;
    }
    default: return {};
    }
}

int& CTickBAChartWnd::GetScopeSetting(CTickModeData& settings) const { return settings.subMarket; }

void CTickBAChartWnd::Subscribe(CStockKey& key) const
{
    // The lines of a stock are counted from its trades, so it needs that series instead of the
    // orders. The class series come on top where there are scopes to choose from.
    key.UpdateTick(key.GetSymbolType() == kTypeStock ? tick::Trades : tick::Orders);
    if (!HasScopes(key)) return;
    for (const int kind : kClasses)
        key.UpdateTick(kind);
}

// --- Entries: one for each minute

void CTickBAChartWnd::ForgetEntries()
{
    constexpr int kTail = 5, kTailOfMarket = 10; // minutes
    const CStockKey* const key = GetCurrentStockAttr();
    // The next load starts at the first entry of the series again. Without a symbol the old axis
    // stays, but nothing is read against it until this runs with one.
    told_ = 0;
    if (!key) return;
    axis_ = CTimeAxis(BuildTradeSessions(*key), key->GetSymbolType() == kTypeMarketIndex ? kTailOfMarket : kTail);
}

// The classes are told together, but not with the whole market.
int CTickBAChartWnd::CountOrders(const CStockKey& key) const
{
    if (GetScope() == MarketScope::Whole) return key.GetTickCurrentIndex(tick::Orders);
    // An entry counts once all three classes have it: with 120, 118 and 119 entries the answer is
    // 118, and the rest waits for a later load.
    int count = std::numeric_limits<int>::max();
    for (const int kind : kClasses)
        count = std::min(count, key.GetTickCurrentIndex(kind));
    return count;
}

// Outside the whole market the shares are what remains of OrdersAll after calls and puts: 1000
// less 150 less 50 is 800. The three series are matched by entry number, and the time is that of
// OrdersAll.
BidAskEntry CTickBAChartWnd::ReadOrders(const CStockKey& key, int entry) const
{
    const bool isWhole = GetScope() == MarketScope::Whole;
    BidAskEntry sum{.time = key.GetTickField(isWhole ? tick::Orders : tick::OrdersAll, entry, field::Time)};
    const auto add = [&](int kind, int sign) {
        // The clamp comes before the sign, so a negative reading counts as 0 and cannot turn a
        // subtraction into an addition.
        const auto get = [&](int field) { return sign * std::max(key.GetTickField(kind, entry, field), 0); };
        sum.bids += get(field::BidOrderVolume);
        sum.asks += get(field::AskOrderVolume);
        sum.traded += get(field::TradedVolume);
    };
    if (isWhole) {
        add(tick::Orders, 1);
    } else {
        for (const int kind : kClasses)
            add(kind, kind == tick::OrdersAll ? 1 : -1);
    }
    return sum;
}

bool CTickBAChartWnd::LoadEntries(const CStockKey& key, std::vector<BidAskEntry>& entries)
{
    const bool countsTrades = key.GetSymbolType() == kTypeStock;
    const int count = countsTrades ? key.GetTickCurrentIndex(tick::Trades) : CountOrders(key), before = told_;
    for (; told_ < count; ++told_) {
        BidAskEntry now = countsTrades ? BidAskEntry{.time = key.GetTickField(tick::Trades, told_, field::Time)}
                                       : ReadOrders(key, told_);
        // A skipped entry still counts as told, since the loop moves told_ on, so it is not looked
        // at again.
        if (!IsValidSeconds(now.time) || !axis_.Contains(now.time)) continue;
        if (countsTrades) {
            const int volume = std::max(key.GetTickField(tick::Trades, told_, field::Volume), 0);
            const int side = key.GetTickField(tick::Trades, told_, field::Side);
            // A trade tells just its own volume, so the totals so far are carried over from the
            // last entry before it is added.
            if (!entries.empty()) now = {.time = now.time, .bids = entries.back().bids, .asks = entries.back().asks};
            // A trade at the ask goes to the bids and one at the bid to the asks. Another side
            // adds to neither, but its minute still gets an entry.
            if (side == '2') now.bids += volume;
            if (side == '1') now.asks += volume;
        }
        now.date = key.GetTradingDate();
        // Times are cut to the minute: 32430 becomes 32400, which is 09:00. The first minute of
        // the day becomes 1, so that no entry has the time 0.
        now.time = std::max(now.time - now.time % 60, 1);
        // Within a minute the latest totals replace the earlier ones. Nothing is lost for stocks,
        // as the new totals were built on the old.
        if (!entries.empty() && entries.back().time == now.time) entries.back() = now;
        else entries.push_back(now);
    }
    return told_ != before;
}

// --- Places

int CTickBAChartWnd::EntryToX(const CRect& plot, int entry) const
{
    // DrawTimeAxis shrinks its area by the same pixel at each side, which keeps the lines in step
    // with the time grid.
    return axis_.TimeToX(plot.Inflate(-1, 0), GetEntries()[entry].time);
}

// It leaves a little room above the lines, and no more.
ValueScale CTickBAChartWnd::GetLineScale() const
{
    constexpr double kRoom = 1.07, kRoundEnds[] = {1, 1.2, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10};
    // Starting at 10 gives an empty chart a scale too: 10 becomes 10.7 with its room, and the end
    // is 12.
    double most = 10;
    for (const BidAskEntry& entry : GetEntries())
        most = std::max({most, entry.bids, entry.asks, entry.traded});
    const double wanted = most * kRoom, power = std::pow(10, std::floor(std::log10(wanted)));
    // The end is the next round number above: 4300 needs 4601, which is 4.601 thousands, so the
    // scale ends at 5000. The quotient lies between 1 and 10, and the list reaches 10, so an end
    // is found.
    return {.low = 0, .high = power * *std::ranges::lower_bound(kRoundEnds, wanted / power)};
}

CString CTickBAChartWnd::FormatEntryTime(const BidAskEntry& entry) const
{
    return Format("%02d:%02d", entry.time / 3600, entry.time / 60 % 60);
}

void CTickBAChartWnd::DrawTimeAxis(CDC& dc, const CRect& chart) const
{
    const CFontRef& digits = GetModeFont(FontKind::Digits, -1);
    const CRect& row = GetTimeRow();
    int taken = row.left;
    for (const TimeLabel& label : axis_.GetLabels()) {
        const int x = axis_.OffsetToX(chart.Inflate(-1, 0), label.offset), width = digits.GetTextExtent(label.text).cx;
        // The label is centered on its line, but moved left where it would leave the row at the
        // right.
        const int left = std::min(x - width / 2, row.right - width);
        DrawTimeGrid(dc, chart, x);
        // The grid line is drawn even where its label would run into the one before and is left
        // out.
        if (left < taken) continue;
        taken = left + width + 4;
        DrawCellText(
            dc, digits, label.text, {left, row.top, left + width + 1, row.bottom}, GetColor(color::ChartLabel));
    }
}
