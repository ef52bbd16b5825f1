/*
 * Builds O/X columns from bars and keeps the part of them that is in view. Load starts from
 * nothing and hands over to ApplyLive, which returns to the state before the newest bar and steps
 * through the bars from there. Each usable bar extends the last column, turns it, or only updates
 * its figures; until a first column exists, the bars gather in pending_. The view is held as end_
 * and capacity_, and the scroll functions move end_ between a full view of the oldest columns and
 * the newest one.
 */
#include "ta/ox/OXChartData.h"

#include "kyStock/StockKey.h"
#include "ta/settings/KChartModeData.h"

namespace
{
constexpr int kDecimals = 4;

// None: it has no price that fits.
std::optional<int> Normalize(double price, int decimals)
{
    // With 2 decimals 12345 becomes 1234500, which is 123.45. Digits beyond the fourth decimal are
    // cut off. The upper limit of half an int leaves headroom for later sums.
    const double whole = std::trunc(price * std::pow(10.0, kDecimals - decimals));
    if (price == kNoInt || whole < 1 || whole > std::numeric_limits<int>::max() / 2) return {};
    return static_cast<int>(whole);
}

// A fixed one, or hundredths of a percent of yesterday's close. It stays the same all day.
int CalcBoxSize(const CKChartModeData& settings, const CStockKey& key)
{
    constexpr double kHundredthOfPercent = 0.0001;
    const int value = settings.GetOXParam(1);
    if (settings.GetOXParam(0) == 0) return std::max(value, 1);
    const std::vector<KYHistData> day = key.GetNewHistData(kDay, {}, 1);
    const int price = day.empty() ? key.GetField(field::ReferencePrice) : day.back().close;
    // A value of 50 at a price of 1234500 gives 6172.5, cut to 6172. Without a usable price the
    // result is 1 and not 0, because Floor, Ceil and Step divide by the box size.
    return std::max(static_cast<int>(value * kHundredthOfPercent * Normalize(price, key.GetDecimalPt()).value_or(0)),
                    1);
}
} // namespace

COXChartData::Rules COXChartData::ReadRules(const CKChartModeData& settings, const CStockKey& key, int frequency)
{
    return {.boxSize = CalcBoxSize(settings, key),
            .reversal = std::max(settings.GetOXParam(2), 1),
            .decimals = key.GetDecimalPt(),
            .isTick = CFrequencyUtility::IsTick(frequency)};
}

bool COXChartData::IsUnsupported(const CStockAttr& symbol)
{
    return symbol.GetSymbolType() == kTypeFuture && symbol.GetSubType() == 1;
}

void COXChartData::Load(std::span<const CKBar> bars, const Rules& rules)
{
    const bool isScrolled = GetNewerCount() > 0 && end_ > 0;
    // Copied before the columns are cleared. Date and seq find the column again where its index
    // may have shifted.
    const std::optional<COXColumn> last = isScrolled ? std::optional(columns_[end_ - 1]) : std::nullopt;
    rules_ = rules;
    columns_.clear();
    pending_.reset();
    before_ = {};
    // With no columns and end_ at 0 the view counts as showing the newest, so ApplyLive leaves it
    // at the end unless the old column is found below.
    end_ = 0;
    ApplyLive(bars);
    if (const auto found = last ? FindColumn(last->date, last->seq) : std::nullopt)
        end_ = std::max(*found + 1, std::min(capacity_, GetCount()));
}

void COXChartData::ApplyLive(std::span<const CKBar> bars)
{
    const bool showedNewest = GetNewerCount() == 0;
    // Bars have been taken away from the part already settled, so there is no state to return to.
    // Load resets before_, and the call it makes back here passes this test.
    if (std::ssize(bars) < before_.bars) return Load(bars, Rules(rules_));
    // Undoes the newest bar: columns it opened are dropped, and the last one, which it may have
    // extended in place, is restored. After 10 bars before_.bars is 9, so 12 bars now mean
    // stepping through 9, 10 and 11.
    columns_.resize(before_.columns);
    if (before_.last) columns_.back() = *before_.last;
    pending_ = before_.pending;

    for (int i = before_.bars; i < std::ssize(bars); ++i) {
        if (i + 1 == std::ssize(bars))
            before_ = {i, GetCount(), columns_.empty() ? std::nullopt : std::optional(columns_.back()), pending_};
        if (const std::optional<Record> record = Read(bars[i])) Step(*record);
    }
    end_ = showedNewest ? GetCount() : std::min(end_, GetCount());
}

std::optional<COXChartData::Record> COXChartData::Read(const CKBar& bar) const
{
    const auto high = Normalize(bar.GetHigh(), rules_.decimals);
    const auto low = Normalize(bar.GetLow(), rules_.decimals);
    if (!high || !low) return {};
    return Record{bar.GetDate(), bar.GetTime(), *high, *low, Normalize(bar.GetClose(), rules_.decimals).value_or(*low)};
}

void COXChartData::Step(const Record& record)
{
    if (columns_.empty()) return OpenFirstColumn(record);
    COXColumn& column = columns_.back();
    const int floor = Floor(record.high);
    const int ceil = Ceil(record.low);
    // A bar that reaches the column's end again continues it, and its other side is not tested for
    // a turn. With boxes of 100, a reversal of 3 and a top of 1500, a low of 1210 counts as 1300,
    // two boxes, and nothing turns; a low of 1200 makes three and does.
    if (column.rising && floor >= column.top) column.top = floor;
    else if (!column.rising && ceil <= column.bottom) column.bottom = ceil;
    else if ((column.rising ? column.top - ceil : floor - column.bottom) / rules_.boxSize >= rules_.reversal)
        return TurnColumn(record);
    column.high = std::max(column.high, record.high);
    column.low = std::min(column.low, record.low);
    column.last = column.rising ? record.high : record.low;
    ++column.recordCount;
}

void COXChartData::TurnColumn(const Record& record)
{
    const COXColumn& former = columns_.back();
    // The new column starts one box inside the former: after a top of 1500, a fall to 1200 fills
    // 1400 to 1200. It is completed before push_back, which may move the column that former refers
    // to.
    COXColumn next{.rising = !former.rising,
                   .date = record.date,
                   .time = record.time,
                   .seq = former.date == record.date ? former.seq + 1 : 0,
                   .bottom = former.rising ? Ceil(record.low) : former.bottom + rules_.boxSize,
                   .top = former.rising ? former.top - rules_.boxSize : Floor(record.high),
                   .high = record.high,
                   .low = record.low,
                   .recordCount = 1};
    next.open = next.last = next.rising ? record.high : record.low;
    columns_.push_back(next);
}

// Trades open it as soon as they leave the first one's box, bars once their whole range is worth a reversal.
void COXChartData::OpenFirstColumn(const Record& record)
{
    const int floor = Floor(record.high);
    const int ceil = Ceil(record.low);
    const bool isFirst = !pending_;
    if (isFirst)
        pending_ = COXColumn{.date = record.date,
                             .time = record.time,
                             .bottom = ceil,
                             .top = rules_.isTick ? ceil : floor,
                             .high = record.high,
                             .low = record.low};
    COXColumn& column = *pending_;
    if (isFirst) { // these keep its prices for now
        column.open = record.high;
        column.last = record.low;
    }
    column.high = std::max(column.high, record.high);
    column.low = std::min(column.low, record.low);
    ++column.recordCount;

    if (rules_.isTick) {
        // With boxes of 100 a first trade at 1250 stands at 1300. A trade at 1410 then opens a
        // rising column from 1300 to 1400, one at 1150 a falling one from 1300 to 1200.
        if (ceil == column.bottom) return;
        column.rising = ceil > column.bottom;
        (column.rising ? column.top : column.bottom) = column.rising ? floor : ceil;
        column.last = record.close;
    } else {
        column.bottom = std::min(column.bottom, ceil);
        column.top = std::max(column.top, floor);
        // A narrow bar can have its floor below its ceil, as 1280 and 1210 give 1200 and 1300. The
        // difference is then negative and the bars go on gathering.
        if ((column.top - column.bottom) / rules_.boxSize < rules_.reversal) return;
        column.rising = record.close >= (column.bottom + column.top) / 2;
        // Must come before last is overwritten: until then it holds the first bar's low, where a
        // falling column opens.
        if (!column.rising) column.open = column.last;
        column.last = column.rising ? column.high : column.low;
    }
    columns_.push_back(column);
    pending_.reset();
}

std::optional<COXColumn> COXChartData::GetFirstRecordInfo() const
{
    if (!pending_ || !columns_.empty()) return {};
    COXColumn first = *pending_;
    // While the column is pending, open and last still hold the first bar's high and low.
    first.bottom = Floor(first.last);
    first.top = Floor(first.open);
    return first;
}

std::optional<int> COXChartData::FindColumn(int date, int seq) const
{
    // The binary search relies on columns in ascending order of date and seq, which TurnColumn
    // keeps as long as the bars come in order of date.
    const auto found = std::ranges::lower_bound(
        columns_, std::pair(date, seq), {}, [](const COXColumn& column) { return std::pair(column.date, column.seq); });
    if (found == columns_.end() || found->date != date || found->seq != seq) return {};
    return static_cast<int>(found - columns_.begin());
}

// --- The view

void COXChartData::SetCapacity(int columns)
{
    capacity_ = std::max(columns, 0);
    // A wider view must not run past the oldest column: with 200 columns and end_ at 30, a
    // capacity of 50 moves end_ to 50.
    end_ = std::max(end_, std::min(capacity_, GetCount()));
}

bool COXChartData::ScrollOlder(int columns)
{
    const int end = std::max(end_ - columns, std::min(capacity_, GetCount()));
    return std::exchange(end_, end) != end;
}

bool COXChartData::ScrollNewer(int columns)
{
    const int end = std::min(end_ + columns, GetCount());
    return std::exchange(end_, end) != end;
}
