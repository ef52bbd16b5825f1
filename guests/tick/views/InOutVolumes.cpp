/*
 * Adds up what was traded inside and outside, for the day and for a rolling window of minutes, and
 * draws both as shares and bars. GetTickSeriesKind picks the series, and the other functions
 * depend on its choice: trades carry a side and a volume, while index entries carry sums that have
 * to be subtracted from each other. CInOutVolumes remembers how many entries it has read, so each
 * question adds just the new ones to its minutes. It must be reset when the symbol changes.
 */
#include "tick/views/InOutVolumes.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "kyStock/SymbolKinds.h"
#include "kyStock/ValidValues.h"
#include "resources/texts/Tick.h"
#include "tick/views/Cells.h"
#include "tick/views/TickChildWnd.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
constexpr int kWindow = 16; // minutes
constexpr int kDay = 24 * 60;

// A negative number on either side stands for a missing one, and then the pair as a whole is
// dropped.
std::optional<InOut> MakeInOut(int inside, int outside)
{
    return inside >= 0 && outside >= 0 ? std::optional(InOut{inside, outside}) : std::nullopt;
}

std::optional<InOut> GetAmounts(const CStockKey& key, int entry)
{
    return MakeInOut(key.GetTickField(tick::TradedAmounts, entry, field::InnerVolume),
                     key.GetTickField(tick::TradedAmounts, entry, field::OuterVolume));
}

void Add(InOut& sum, const InOut& more)
{
    sum.inside += more.inside;
    sum.outside += more.outside;
}

void DrawSides(CDC& dc, const CColorSet& colors, const CRect& bar, const InOut& volumes)
{
    const std::int64_t both = volumes.inside + volumes.outside;
    if (bar.IsEmpty()) return;
    // Without volume there are no shares, and the split below would divide by zero.
    if (both == 0) return dc.FillSolidRect(bar, colors.GetColor(color::BarGround));
    // With a width of 200, 3 inside and 1 outside, the split lies 150 pixels from the left. The
    // product is taken in 64 bits, as the volumes are.
    const int split = bar.left + static_cast<int>(bar.Width() * volumes.inside / both);
    dc.FillSolidRect({bar.left, bar.top, split, bar.bottom}, colors.GetColor(color::LimitDownGround));
    // One pixel stays free between the sides, unless there is no inside part to separate from.
    if (const CRect outside{split + (volumes.inside > 0), bar.top, bar.right, bar.bottom}; !outside.IsEmpty())
        dc.FillSolidRect(outside, colors.GetColor(color::Rise));
}
} // namespace

int GetTickSeriesKind(const CStockKey& key)
{
    switch (key.GetSymbolType()) {
    case kTypeStock:
    case kTypeFuture:
    case kTypeOption:
    case kTypeEmergingStock:
    case kTypeForeignFuture:
    case kTypeOtherStock: return tick::Trades;
    case kTypeMarketIndex:
    case kTypeSectorIndex:
    case kTypeSubIndex:
    case kTypeEmergingIndex:
    case kTypeIndex: return tick::TradedAmounts;
    default: return 0;
    }
}

InOut GetTickInOut(const CStockKey& key, int entry)
{
    if (GetTickSeriesKind(key) == tick::TradedAmounts) { // an index tells its sums so far
        // The first entry is measured from zero. Later ones are the growth since the entry before:
        // 500 to 530 inside and 300 to 310 outside give 30 and 10.
        const auto now = GetAmounts(key, entry), before = entry == 0 ? InOut() : GetAmounts(key, entry - 1);
        // A missing sum or one that has shrunk counts as no volume, so that negative amounts never
        // enter the minutes.
        if (!now || !before || now->inside < before->inside || now->outside < before->outside) return {};
        return {now->inside - before->inside, now->outside - before->outside};
    }
    const int volume = std::max(key.GetTickField(tick::Trades, entry, field::Volume), 0);
    const int side = key.GetTickField(tick::Trades, entry, field::Side);
    // A trade with neither side counts for none, so the two sides may add up to less than the
    // volume traded.
    return {side == '1' ? volume : 0, side == '2' ? volume : 0};
}

InOut GetInOutTotals(const CStockKey& key)
{
    const int kind = GetTickSeriesKind(key);
    if (kind == 0) return {};
    const auto told = MakeInOut(key.GetField(field::InnerVolume), key.GetField(field::OuterVolume));
    // The symbol's own fields come first. If they are missing, an index still has its newest sums,
    // but a single trade says nothing about the day, so for trades the answer is zero.
    return (told || kind == tick::Trades ? told : GetAmounts(key, key.GetTickCurrentIndex(kind) - 1)).value_or(InOut());
}

void CInOutVolumes::ResetMinuteInOut()
{
    minutes_.clear();
    entries_ = 0;
}

void CInOutVolumes::UpdateMinuteInOut(const CStockKey& key, int kind)
{
    const int count = key.GetTickCurrentIndex(kind);
    // Fewer entries than were already read means that the series began anew, so the minutes are
    // built again from its first entry.
    if (count < entries_) ResetMinuteInOut();
    for (; entries_ < count; ++entries_) {
        const int second = key.GetTickField(kind, entries_, field::Time);
        if (!IsValidSeconds(second)) continue;
        const int newest = minutes_.empty() ? second / 60 : minutes_.back().number;
        // Counts minutes around midnight. From 23:59, minute 1439, to 00:01 the formula gives 2,
        // so the new number is 1441 and the numbers keep growing.
        const int elapsed = (second / 60 - newest % kDay + kDay) % kDay;
        if (minutes_.empty() || elapsed > 0) minutes_.push_back({newest + elapsed});
        // With the newest minute at 600, those up to 584 go and 585 to 600 stay, sixteen in all.
        // The newest one never meets the condition, so the deque does not run empty.
        while (minutes_.front().number <= minutes_.back().number - kWindow)
            minutes_.pop_front();
        Add(minutes_.back().volumes, GetTickInOut(key, entries_));
    }
}

InOutValues CInOutVolumes::GetInOutValues(const CStockKey& key)
{
    const int kind = GetTickSeriesKind(key);
    // Without a series or real time data the answer is all zeros, and the entries stay unread.
    if (kind == 0 || LacksRealTime(key)) return {};
    UpdateMinuteInOut(key, kind);
    InOutValues values{.total = GetInOutTotals(key)};
    for (const Minute& minute : minutes_)
        Add(values.rolling, minute.volumes);
    return values;
}

std::pair<CString, CString> FormatInOutShares(const InOut& total)
{
    constexpr int kWhole = 10000;
    const auto both = static_cast<double>(total.inside + total.outside);
    const int outside =
        both > 0 ? static_cast<int>(std::lround(kWhole * static_cast<double>(total.outside) / both)) : 0;
    // The inside share is what the rounded outside share leaves, so together they make 100.00%: 1
    // inside and 2 outside give "33.33%" and "66.67%". Without volume both are "0.00%".
    return {FormatDecimal(both > 0 ? kWhole - outside : 0, 2) + "%", FormatDecimal(outside, 2) + "%"};
}

void DrawInOutRatio(CDC& dc, const CColorSet& colors, const CRect& rect, const InOutValues& values)
{
    constexpr int kLeastStrip = 4;
    if (rect.IsEmpty()) return;
    dc.FillSolidRect(rect, colors.GetColor(color::BarFrame));
    CRect day = rect.Inflate(-1, -1);
    if (values.rolling != InOut()) {
        // The strip takes a third of the height but at least four pixels. At a height of 18 it
        // covers rows 1 to 4, row 5 stays in the frame's color as a line, and the day begins at
        // row 6.
        const int strip = std::max(rect.Height() / 3, kLeastStrip);
        DrawSides(dc, colors, {day.left, day.top, day.right, rect.top + strip - 1}, values.rolling);
        day.top = rect.top + strip;
    }
    DrawSides(dc, colors, day, values.total);
}

int MeasureInOutRow(const CTickChildWnd& view)
{
    const int digit = view.GetModeFont(FontKind::Digits).GetDigitWidth();
    // Reserves room for the widest share on both sides, so the width needed does not change with
    // the figures. DrawInOutRow refuses rows narrower than this.
    return 2 * (view.GetTextWidth(FontKind::Text, CString(text::InnerMark)) +
                view.GetTextWidth(FontKind::Digits, "100.00%") + 2 * digit);
}

void DrawInOutRow(CDC& dc, const CTickChildWnd& view, const CRect& row, const InOutValues& values)
{
    const CFontRef& words = view.GetModeFont(FontKind::Text);
    const CFontRef& digits = view.GetModeFont(FontKind::Digits);
    const auto [inside, outside] = FormatInOutShares(values.total);
    const int digit = digits.GetDigitWidth();
    const int label = words.GetTextExtent(CString(text::InnerMark)).cx + digit / 3;
    // Both sides get the width of the wider share, which keeps the bar in the middle of the row.
    const int share = std::max(digits.GetTextExtent(inside).cx, digits.GetTextExtent(outside).cx) + digit;
    if (row.Width() < MeasureInOutRow(view)) return;

    const auto span = [&row](int left, int right) { return CRect{left, row.top, right, row.bottom}; };
    const CRect bar = row.Inflate(-label - share, 0);
    const COLORREF fall = view.GetColor(color::Fall), rise = view.GetColor(color::Rise);
    DrawCellText(dc, words, CString(text::InnerMark), span(row.left, row.left + label), fall);
    DrawCellText(dc, digits, inside, span(row.left + label, bar.left), fall, DT_CENTER);
    DrawInOutRatio(dc, view.GetColorSet(), bar.Inflate(0, -2), values);
    DrawCellText(dc, words, CString(text::OuterMark), span(bar.right, bar.right + label), rise, DT_RIGHT);
    DrawCellText(dc, digits, outside, span(bar.right + label, row.right), rise, DT_RIGHT);
}
