/*
 * Turns the entries of a tick series into records of up to three values. Calculate asks
 * CountEntries how many entries can be read, has Load make a record of each new one, and lets
 * AggregateMinute keep the latest for each trading minute. A record's index in ticks_ is the
 * number of its entry, so entries without a valid time leave empty records there instead of being
 * skipped. The axis in sessions_ decides which slot of minutes_ a time belongs to; when it
 * changes, the minutes are built again from ticks_.
 */
#include "tick/intraday/RealTimeIndicator.h"

#include "RvProxy/Statistics.h"
#include "kyStock/ValidValues.h"
#include "kyUtil/ExchAuth.h"
#include "tick/intraday/TickSource.h"

namespace
{
using Formula = Indicator::Formula;

constexpr int kMinute = 60;
constexpr int kLongestChain = 4; // of symbols that are derived from each other

double Divide(double a, double b, double factor = 1) { return a != kNoReal && b > 0 ? a / b * factor : kNoReal; }
double Subtract(double a, double b) { return a == kNoReal || b == kNoReal ? kNoReal : a - b; }
// In percent: 30 and 10 give 75. Two zeros have no share, since Divide wants a divisor above zero.
double GetShare(double a, double b) { return a >= 0 && b >= 0 ? Divide(a, a + b, 100) : kNoReal; }

// The key itself, what it is derived from, and so on.
std::vector<CStockKey*> GetChain(CStockKey& key)
{
    std::vector<CStockKey*> chain;
    // The limit also ends a chain whose links lead back to each other.
    for (CStockKey* link = &key; link && std::ssize(chain) < kLongestChain; link = link->GetRelatedStockKey())
        chain.push_back(link);
    return chain;
}
} // namespace

CRealTimeIndicator::CRealTimeIndicator(const Indicator& indicator, const CTickSource& source)
    : indicator_(indicator), source_(source), series_(indicator.GetSeries(source.GetKey().GetSymbolType()))
{
    Restart();
}

void CRealTimeIndicator::SubscribeIndicatorStreams() const
{
    CStockKey& key = source_.GetKey();
    key.UpdateTick(series_);
    if (series_ == tick::OrdersAll) {
        // ReadField subtracts these two from the whole, and CountEntries waits for both.
        key.UpdateTick(tick::OrdersCalls);
        key.UpdateTick(tick::OrdersPuts);
    }
    if (indicator_.formula == Formula::Eagerness) key.UpdateTick(tick::Orders);
    if (indicator_.formula == Formula::LargeTraders) key.UpdateTick(tick::FundFlow);
    if (indicator_.formula != Formula::InnerValue && indicator_.formula != Formula::NetBuying) return;
    for (CStockKey* link : GetChain(key))
        link->UpdateTick(series_);
}

bool CRealTimeIndicator::Concerns(std::string_view symbol) const
{
    if (indicator_.formula != Formula::InnerValue && indicator_.formula != Formula::NetBuying) return false;
    // The chain begins with the source's own key, so for these two formulas its symbol is a match
    // as well.
    return std::ranges::any_of(GetChain(source_.GetKey()), [symbol](auto* link) { return link->IsMyID(symbol); });
}

// The lists of an order book are replaced every few seconds, and are nothing to an indicator.
void CRealTimeIndicator::OnRvDataNotify(const RvNotify& notify)
{
    const auto isOfBook = [](int kind) { return kind == tick::OrdersByPrice || kind == tick::Brokers; };
    // New ticks need no restart: the next Calculate finds the added entries by their count.
    if (notify.code == RvCode::SymbolTick) return;
    if (notify.code != RvCode::SymbolTickListChange || std::ranges::none_of(notify.GetKinds(), isOfBook)) Restart();
}

void CRealTimeIndicator::Restart()
{
    sessions_ = CTimeAxis(BuildTradeSessions(source_.GetKey()));
    ticks_.clear();
    minutes_.clear();
}

void CRealTimeIndicator::Calculate()
{
    const int count = CountEntries();
    // A series only grows during its day; fewer entries than records mean that it has begun anew,
    // and the old records no longer match its numbers.
    if (count < std::ssize(ticks_)) Restart();
    if (!ticks_.empty()) ticks_.pop_back(); // the newest entry may have changed
    // With 5 records and 7 entries, the fifth record has just been dropped and entries 4, 5 and 6
    // are loaded. The one that is read again simply overwrites its minute.
    for (int entry = static_cast<int>(ticks_.size()); entry < count; ++entry) {
        ticks_.push_back(Load(entry));
        AggregateMinute(ticks_.back());
    }

    std::vector<SessionHours> fitted = sessions_.GetSessions();
    FitSessionsToIndicator(fitted);
    // Another axis gives the same times other offsets, so each minute may belong in another slot.
    // The wider sessions are kept until the next Restart, which builds them from the source's key.
    if (CTimeAxis wider(fitted); wider != sessions_) {
        sessions_ = std::move(wider);
        minutes_.clear();
        for (const IndicatorRecord& record : ticks_)
            AggregateMinute(record);
    }
}

void CRealTimeIndicator::FitSessionsToIndicator(std::vector<SessionHours>& sessions) const
{
    if (indicator_.formula != Formula::NetBuying) return;
    // Empty records have the time 0, which would otherwise pass for the first or the last time of
    // the day.
    auto filled = ticks_ | std::views::filter(&IndicatorRecord::time);
    if (!filled.empty()) StretchTradeSessions(sessions, filled.front().time, filled.back().time);
}

std::span<const int> CRealTimeIndicator::GetLines() const
{
    static constexpr int kAll[] = {0, 1, 2};
    const int type = source_.GetKey().GetSymbolType();
    const bool isOfMarket = type == kTypeMarketIndex || type == kTypeEmergingIndex;
    if (indicator_.formula == Formula::OrderSize && isOfMarket) return kAll;
    // A single line is the last of the three, where the formulas put their result; two lines are
    // the first two, the values that it comes from.
    return indicator_.lines == 1 ? std::span(kAll).last(1) : std::span(kAll).first(indicator_.lines);
}

const IndicatorRecord* CRealTimeIndicator::FindRecord(std::span<const IndicatorRecord> records, int time) const
{
    const int offset = sessions_.TimeToOffset(time);
    auto low = records.begin(), high = records.end();
    // A binary search that steps over empty records: from the middle it goes on to the next filled
    // one, and if that is too late or there is none before high, the whole upper part is dropped.
    // With offsets 60, empty, empty, 240 and a wanted 200, high falls from 4 to 2 and to 1, then
    // the first record fits and low becomes 1. The answer is the record before low, thus a filled
    // one.
    while (low < high) {
        const auto middle = low + (high - low) / 2;
        const auto filled = std::find_if(middle, high, [](const IndicatorRecord& each) { return each.time != 0; });
        if (filled != high && sessions_.TimeToOffset(filled->time) <= offset) low = filled + 1;
        else high = middle;
    }
    return low == records.begin() ? nullptr : &low[-1];
}

std::optional<std::pair<double, double>> CRealTimeIndicator::GetRange(std::span<const IndicatorRecord> records) const
{
    std::optional<std::pair<double, double>> range;
    for (const int line : GetLines()) {
        for (const IndicatorRecord& record : records) {
            const double value = record.lines[line];
            if (value == kNoReal || !std::isfinite(value)) continue;
            range = range ? std::pair(std::min(range->first, value), std::max(range->second, value))
                          : std::pair(value, value);
        }
    }
    return range;
}

// --- Reading

// The one whose series is read in place of the symbol's own; it must be of the same day.
const CStockKey* CRealTimeIndicator::FindOtherKey() const
{
    CStockKey& key = source_.GetKey();
    for (const CStockKey* link : GetChain(key)) {
        // The inner value needs the price of what the key is derived from, so the key itself does
        // not count. Net buying may well be the key's own.
        if (link == &key && indicator_.formula == Formula::InnerValue) continue;
        // The first link with entries decides. If it is of another day there is no other key, even
        // if a later link would be of the right one.
        if (link->GetTickCurrentIndex(series_) > 0)
            return link->GetTradingDate() == key.GetTradingDate() ? link : nullptr;
    }
    return nullptr;
}

// Series that are read side by side arrive one after the other.
int CRealTimeIndicator::CountEntries() const
{
    const auto count = [this](int series) { return source_.GetTickCurrentIndex(series); };
    switch (indicator_.formula) {
    case Formula::InnerValue:
    case Formula::NetBuying: {
        const CStockKey* const other = FindOtherKey();
        // The inner value has one record more, for the close that comes before the first tick.
        return other ? other->GetTickCurrentIndex(series_) + (indicator_.formula == Formula::InnerValue) : 0;
    }
    // Both series are read at the same entry number, so only as many count as both have.
    case Formula::Eagerness: return std::min(count(series_), count(tick::Orders));
    case Formula::LargeTraders: {
        const auto offsetOf = [this](int series, int entry) {
            return sessions_.TimeToOffset(source_.GetTickField(series, entry, field::Time));
        };
        int known = count(tick::FundFlow) > 0 ? count(series_) : 0;
        // Entries later than the newest of the fund flow are held back, as their traded volume is
        // still to come. With own entries for minutes 1, 2 and 3 and the flow known up to 2, two
        // remain.
        while (known > 0 && offsetOf(series_, known - 1) > offsetOf(tick::FundFlow, count(tick::FundFlow) - 1))
            --known;
        return known;
    }
    case Formula::OrderFlow:
    case Formula::OrderFlowChange: { // one who gets the day only after the close waits for that
        const bool isTrading = CExchAuthUtil::IsInTradingTime(source_.GetField(field::State));
        return isTrading && CExchAuthUtil::IsTWClose(source_.GetField(field::Authorisation)) ? 0 : count(series_);
    }
    default:
        if (series_ != tick::OrdersAll) return count(series_);
        return std::min({count(series_), count(tick::OrdersCalls), count(tick::OrdersPuts)});
    }
}

// The orders of a whole market are counted without those for warrants.
double CRealTimeIndicator::ReadField(int entry, int field) const
{
    const auto read = [&](int series) -> double { return source_.GetTickField(series, entry, field); };
    if (series_ != tick::OrdersAll) return read(series_);
    return Subtract(Subtract(read(series_), read(tick::OrdersCalls)), read(tick::OrdersPuts));
}

IndicatorRecord CRealTimeIndicator::Load(int entry) const
{
    if (indicator_.formula == Formula::InnerValue) return LoadInnerValue(entry);
    if (indicator_.formula == Formula::NetBuying) {
        // Not null here: without another key CountEntries gives 0 and no entry is loaded.
        const CStockKey& key = *FindOtherKey();
        const int time = key.GetTickField(series_, entry, field::Time);
        const double value = Divide(key.GetTickField(series_, entry, field::NetBuying), source_.GetPriceUnit());
        return IsValidSeconds(time) ? IndicatorRecord{time, {kNoReal, kNoReal, value}} : IndicatorRecord{};
    }
    const int time = source_.GetTickField(series_, entry, field::Time);
    return IsValidSeconds(time) ? IndicatorRecord{time, Reckon(entry, time)} : IndicatorRecord{};
}

// The first record is that of yesterday's close.
IndicatorRecord CRealTimeIndicator::LoadInnerValue(int entry) const
{
    const CStockKey& underlying = *FindOtherKey();
    const auto read = [&](int field) { return underlying.GetTickField(series_, entry - 1, field); };
    // The record before the first tick is set at the opening, but not at 0, which would mark it as
    // empty. From then on entry 1 reads tick 0, entry 2 reads tick 1, and so on.
    const int time = entry == 0 ? std::max(sessions_.OffsetToTime(0), 1) : read(field::Time);
    const int price = entry == 0 ? underlying.GetField(field::ReferencePrice) : read(field::MinuteClose);
    if (!IsValidSeconds(time) || !IsValidPositive(price)) return {};

    constexpr double kAny = 1; // neither volatility nor the time left matters
    CString text;
    // The price goes in with its decimals: 12345 with two of them becomes 123.45.
    const double value = source_.GetKey().GetWarrantFieldString(
        field::IntrinsicValue, &underlying, {kAny, price / std::pow(10, underlying.GetDecimalPt()), kAny}, text);
    return {time, {kNoReal, kNoReal, Divide(value, 1, source_.GetPriceUnit())}};
}

std::array<double, 3> CRealTimeIndicator::Reckon(int entry, int time) const
{
    const auto read = [&](int field) { return ReadField(entry, field); };
    const auto readOf = [&](int series, int field) -> double { return source_.GetTickField(series, entry, field); };
    const auto readReal = [&](int field) { return source_.GetDoubleTickField(series_, entry, field); };
    double a = read(indicator_.fields[0]), b = read(indicator_.fields[1]);
    switch (indicator_.formula) {
    case Formula::Ratio: return {a, b, GetShare(a, b)};
    // Stricter than Ratio, which makes 100 of 5 and 0; here a side of zero leaves no value.
    case Formula::RatioOfBoth: return {a, b, a > 0 && b > 0 ? GetShare(a, b) : kNoReal};
    case Formula::Difference: return {a, b, a >= 0 && b >= 0 ? a - b : kNoReal};
    case Formula::DifferenceIfA: return {a, b, a > 0 ? Subtract(a, b) : kNoReal};
    case Formula::DifferenceIfB: return {a, b, b > 0 ? Subtract(a, b) : kNoReal};
    case Formula::FundFlow: return {a, b, Divide(a, b, 100)};
    case Formula::OrderSize:
    case Formula::OrderSizeRatio: return ReckonOrderSizes(entry);
    case Formula::OrderFlow:
    case Formula::OrderFlowChange: return ReckonOrderFlow(entry, time);
    case Formula::TradeSize: return {kNoReal, kNoReal, readReal(statistic::TradeSize)};
    case Formula::SideSize:
    case Formula::SideSizeRatio:
        // Each side is first divided by its number of trades: 300 in 100 trades and 100 in 50 give
        // 3 and 2, a share of 60.
        a = Divide(a, read(field::OuterTrades));
        b = Divide(b, read(field::InnerTrades));
        return {a, b, GetShare(std::max(a, 0.0), std::max(b, 0.0))};
    case Formula::Eagerness:
        b = Subtract(readOf(tick::Orders, indicator_.fields[1]), readOf(tick::Orders, field::TradedVolume));
        return {a, b, Divide(a, b, 100)};
    case Formula::LargeTraders: {
        const double traded = ReadTradedVolume(time);
        return {Subtract(a, traded), Subtract(b, traded), Subtract(b, traded)};
    }
    case Formula::Basis:
    case Formula::Spread: {
        const double basis = readReal(field::BasisInMoney), sign = indicator_.formula == Formula::Basis ? 1 : -1;
        // A basis of 0 counts as missing. The spread is the basis with its sign turned, and
        // dividing by 1 lets a missing value pass without being scaled.
        return {kNoReal, kNoReal, basis == 0 ? kNoReal : Divide(basis, 1, sign * source_.GetPriceUnit())};
    }
    default: return {a, b, read(indicator_.fields[2])};
    }
}

// Its series need not have an entry for each of the indicator's own.
double CRealTimeIndicator::ReadTradedVolume(int time) const
{
    const auto read = [this](int entry, int field) { return source_.GetTickField(tick::FundFlow, entry, field); };
    const auto entries = std::views::iota(0, source_.GetTickCurrentIndex(tick::FundFlow));
    // Only an entry of exactly this time will do; without one, Subtract leaves all three lines of
    // the record empty.
    const auto found = std::ranges::find(entries, time, [&](int entry) { return read(entry, field::Time); });
    return found == entries.end() ? kNoReal : read(*found, field::MinuteTotalVolume);
}

std::array<double, 3> CRealTimeIndicator::ReckonOrderSizes(int entry) const
{
    constexpr std::pair<int, int> kVolumesAndCounts[] = {{field::BidOrderVolume, field::BidOrders},
                                                         {field::AskOrderVolume, field::AskOrders},
                                                         {field::TradedVolume, field::TradeCount}};
    std::array<double, 3> sizes{};
    for (std::size_t line = 0; line < sizes.size(); ++line) {
        const double told = ReadField(entry, indicator_.fields[line]);
        const auto [volume, count] = kVolumesAndCounts[line];
        // A size that comes ready made is in hundredths. For a whole market it is always reckoned
        // from volume and count, because averages cannot be subtracted: 900 in 300 orders, less
        // 300 in 50 and 100 in 50, leaves 500 in 200, a size of 2.5, while the averages 3, 6 and 2
        // would give -5.
        sizes[line] = told == kNoReal || series_ == tick::OrdersAll
                          ? Divide(ReadField(entry, volume), ReadField(entry, count))
                          : Divide(told, 100);
    }
    if (indicator_.formula == Formula::OrderSizeRatio) sizes[2] = GetShare(sizes[0], sizes[1]);
    return sizes;
}

// Sold, bought, and their difference.
std::array<double, 3> CRealTimeIndicator::ReckonOrderFlow(int entry, int time) const
{
    const auto sum = [this](int at, int side) {
        // Four fields in a row are expected from the indicator's first: the first and third are
        // bought, the second and fourth sold.
        const int first = indicator_.fields[0] + side;
        return std::max(ReadField(at, first), 0.0) + std::max(ReadField(at, first + 2), 0.0);
    };
    int before = indicator_.formula == Formula::OrderFlowChange ? entry - 1 : -1;
    // Goes back to the last filled entry of an earlier minute, so the change grows within a
    // minute: at 9:01:30, after entries at 9:00:40 and 9:01:05, it is taken against 9:00:40. This
    // needs the earlier records in ticks_ already, which is why Calculate loads in order. For
    // OrderFlow it stays at -1, and the sum there has to be zero for the total of the day to come
    // out.
    while (before >= 0 && (ticks_[before].time == 0 || ticks_[before].time / kMinute == time / kMinute))
        --before;
    const double bought = sum(entry, 0) - sum(before, 0), sold = sum(entry, 1) - sum(before, 1);
    return {sold, bought, bought - sold};
}

void CRealTimeIndicator::AggregateMinute(const IndicatorRecord& record)
{
    if (record.time == 0) return;
    const int minute = sessions_.TimeToOffset(record.time) / kMinute;
    if (minute >= std::ssize(minutes_)) minutes_.resize(minute + 1);
    // Later records of a minute replace earlier ones, and minutes that were jumped over stay
    // empty. The slot comes from the axis, the time from the clock: with an opening at 9:00, a
    // record of 9:01:10 goes to slot 1 as 9:01:00. Midnight becomes 1, since 0 means empty.
    minutes_[minute] = {std::max(record.time - record.time % kMinute, 1), record.lines};
}
