/*
 * Supplies the line chart of its base class with one entry a day: the archived opening bids and
 * asks, then today's, read from the first entry of a live series. Subscribe requests the series
 * that ReadToday reads, and LoadEntries joins both sources and tells whether anything changed. The
 * chosen scope has to reach both of them, or today's entry would count warrants differently from
 * the days before it. The remaining methods place the days in slots, keep the latest in view and
 * label the months.
 */
#include "tick/orders/TickOpenBAWnd.h"

#include "RvProxy/Archive.h"
#include "RvProxy/IndicatorData.h"
#include "RvProxy/Market.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"
#include "resources/texts/Dayviews.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickOpenBAWnd> record;

// Limits the archived days only; today's entry may come on top and make it 101.
constexpr int kMostDays = 100;
constexpr int kSlot = 12;      // pixels of a day
constexpr int kLabelSlots = 6; // that the values beside the chart take

// The series whose first entry is the opening; 0: there is none.
int GetOpeningKind(int type)
{
    switch (type) {
    case kTypeStock:
    case kTypeSectorIndex:
    case kTypeOtherStock:
    case 23:
    case 24: return tick::FiveLevels;
    case kTypeMarketIndex:
    case kTypeSubIndex:
    case kTypeFuture:
    case kTypeOption:
    case kTypeEmergingIndex:
    case 20: return tick::Orders;
    default: return 0;
    }
}
} // namespace

std::vector<CBidAskLinesWnd::Line> CTickOpenBAWnd::GetLines(const CStockKey& key) const
{
    // A type without an opening series gets no lines at all.
    if (GetOpeningKind(key.GetSymbolType()) == 0) return {};
    return {{text::OpeningBids, &BidAskEntry::bids, color::ChartRise, color::Rise},
            {text::OpeningAsks, &BidAskEntry::asks, color::ChartFall, color::Fall}};
}

int& CTickOpenBAWnd::GetScopeSetting(CTickModeData& settings) const { return settings.openBAMarket; }

void CTickOpenBAWnd::Subscribe(CStockKey& key) const
{
    key.UpdateTick(GetOpeningKind(key.GetSymbolType()));
    // ReadToday subtracts calls and puts when warrants are left out, so their series are requested
    // wherever there is a choice of scope.
    if (HasScopes(key)) UpdateWarrantSeries(key);
}

// Empty until every value it needs is there; LoadEntries then goes by the archive alone.
std::optional<BidAskEntry> CTickOpenBAWnd::ReadToday(const CStockKey& key) const
{
    const int kind = GetOpeningKind(key.GetSymbolType());
    const bool isOrders = kind == tick::Orders;
    // Index 0 is the first entry of the series, which is the opening.
    const auto read = [&](int of, int field) { return key.GetTickField(of, 0, field); };
    const IntField bids = isOrders ? field::BidOrderVolume : field::FiveBidVolume,
                   asks = isOrders ? field::AskOrderVolume : field::FiveAskVolume;
    if (read(kind, bids) == kNoInt || read(kind, asks) == kNoInt || key.GetTradingDate() == kNoInt) return {};
    BidAskEntry today{.date = key.GetTradingDate(), .bids = double(read(kind, bids)), .asks = double(read(kind, asks))};
    // The series counts the whole market, so warrants are taken off: bids of 9000 with 300 for
    // calls and 200 for puts leave 8500.
    if (GetScope() == MarketScope::NoWarrants) {
        for (const int warrants : {tick::OrdersCalls, tick::OrdersPuts}) {
            const int warrantBids = read(warrants, bids), warrantAsks = read(warrants, asks);
            if (warrantBids == kNoInt || warrantAsks == kNoInt) return {}; // else it would be the whole market's
            today.bids -= warrantBids;
            today.asks -= warrantAsks;
        }
    }
    return today;
}

bool CTickOpenBAWnd::LoadEntries(const CStockKey& key, std::vector<BidAskEntry>& entries)
{
    const auto days = CMarket::Get().GetArchive().GetIndicator(
        key.GetID(), static_cast<int>(TADataType::OpenBidAsk), kDay, GetScope() == MarketScope::NoWarrants ? "1" : "0");
    std::vector<BidAskEntry> now;
    // Keeps the latest days: of 250 the first 150 are dropped. With fewer than 100 the signed
    // difference is negative and becomes 0, so none are dropped.
    for (const TAData& day : *days | std::views::drop(std::max<std::ptrdiff_t>(std::ssize(*days) - kMostDays, 0))) {
        if (day.values[0] != kNoReal && day.values[1] != kNoReal)
            now.push_back({.date = day.date, .bids = day.values[0], .asks = day.values[1]});
    }
    if (const std::optional<BidAskEntry> today = ReadToday(key)) {
        // The archive may already hold today. The live entry then replaces that one, so no date
        // appears twice.
        if (!now.empty() && now.back().date == today->date) now.back() = *today;
        else now.push_back(*today);
    }
    // The exchange copies the new entries in and returns the old ones, which leaves now intact for
    // the comparison.
    return std::exchange(entries, now) != now;
}

// --- Places

int CTickOpenBAWnd::CountSlots() const { return std::max(GetClientRect().Width() / kSlot - kLabelSlots, 1); }

// A width of 600 has 50 slots, less 6 for the labels; of 101 entries the first shown is then 57.
int CTickOpenBAWnd::GetFirstShown() const { return std::max(static_cast<int>(GetEntries().size()) - CountSlots(), 0); }

// Gives the middle of the day's slot, hence the added half. Slots shrink below 12 pixels when the
// plot is too narrow for the days shown, and the least divisor of 1 covers an empty list.
int CTickOpenBAWnd::EntryToX(const CRect& plot, int entry) const
{
    const double shown = static_cast<double>(GetEntries().size()) - GetFirstShown();
    const double slot = std::min<double>(kSlot, plot.Width() / std::max(shown, 1.0));
    return plot.left + static_cast<int>((entry - GetFirstShown() + 0.5) * slot);
}

ValueScale CTickOpenBAWnd::GetLineScale() const
{
    double least = std::numeric_limits<double>::max(), most = 0;
    for (const BidAskEntry& entry : GetEntries() | std::views::drop(GetFirstShown())) {
        least = std::min({least, entry.bids, entry.asks});
        most = std::max({most, entry.bids, entry.asks});
    }
    // Without entries least is still the largest double, and taking the smaller of the two brings
    // the low end to 0.
    return {.low = std::min(least, most), .high = GetScaleEnd(most)};
}

CString CTickOpenBAWnd::FormatEntryTime(const BidAskEntry& entry) const
{
    // The date is one number, year first: 20240305 becomes 2024/03/05.
    return Format("%04d/%02d/%02d", entry.date / 10000, entry.date / 100 % 100, entry.date % 100);
}

// Where a month begins.
void CTickOpenBAWnd::DrawTimeAxis(CDC& dc, const CRect& chart) const
{
    const CFontRef& digits = GetModeFont(FontKind::Digits, -1);
    const CRect& row = GetTimeRow();
    int taken = row.left;
    // Begins with the second day shown, since a month is recognised by comparison with the day
    // before.
    for (int entry = GetFirstShown() + 1; entry < std::ssize(GetEntries()); ++entry) {
        const int date = GetEntries()[entry].date;
        if (date / 100 == GetEntries()[entry - 1].date / 100) continue;
        const int x = EntryToX(chart, entry);
        DrawTimeGrid(dc, chart, x);
        const CString label = Format("%04d/%02d", date / 10000, date / 100 % 100);
        const int width = digits.GetTextExtent(label).cx, left = std::min(x - width / 2, row.right - width);
        // Only the label is dropped where it would run into the one before; the grid line is
        // already drawn.
        if (left < taken) continue;
        taken = left + width + 4;
        DrawCellText(dc, digits, label, {left, row.top, left + width + 1, row.bottom}, GetColor(color::ChartLabel));
    }
}
