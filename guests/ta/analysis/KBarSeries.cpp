/*
 * Builds the bars of one symbol from its history and adds today to them. Load takes the history
 * and comes first; Update then adds what is new and answers with the first bar that changed. Ticks
 * and minutes are made trade by trade, with a counter of those already taken. Days and longer
 * periods join today's totals from the quote to the earlier days of the period. Blank bars stand
 * behind the counted ones.
 */
#include "ta/analysis/KBarSeries.h"

#include "RvProxy/RvProxy.h"
#include "core/ClockTime.h"
#include "core/Time.h"
#include "draw/OddShares.h"
#include "kyKUtil/KUtil.h"
#include "kyStock/ShownField.h"
#include "kyStock/StockKey.h"
#include "kyStock/TradeSessions.h"
#include "kyUtil/Frequency.h"

namespace
{
constexpr int kMinute = 60;
constexpr int kMidnight = 24 * 3600;
constexpr int kNightEnds = 60000;  // hhmmss; nothing is traded in the hour around it
constexpr int kRoomForADay = 1500; // bars

// Where the second session begins earlier on the clock than the first, the first is the evening
// before.
bool HasNight(const CStockKey& key) { return key.GetTradeTime(1) >= 0 && key.GetTradeTime(1) < key.GetTradeTime(0); }

// Taiwan's futures and options trade on the days of its stocks. A contract itself may have rested for a week.
int FindDayBefore(const CStockKey& key)
{
    CStockKey index;
    if (key.GetExchID() != kExchTF || !HasNight(key) || !index.Setup("TSE.TW")) return 0;
    const std::vector<ExchangeInfo> exchanges = RvGetExch();
    const auto getDay = [&](int exchange) {
        const auto found = std::ranges::find(exchanges, exchange, &ExchangeInfo::id);
        return found == exchanges.end() ? 0 : found->tradingDate;
    };
    const int day = getDay(index.GetExchID());
    // While the stock market still stands on an earlier trading day than the futures, that day is
    // the one before. Otherwise the last day of the index's history is taken.
    return day < getDay(kExchTF) ? day : index.GetHistAckDate(kDay);
}

// A spread between two futures may be worth nothing, or less.
bool IsPrice(const CStockKey& key, int price)
{
    return price > 0 || (price != kNoInt && key.GetSymbolType() == kTypeFuture && key.GetSubType() == 1);
}

// An open, high or low that is no price becomes the close, and the range is widened to hold open
// and close: open 0, high 101, low 0 and close 100 give 100, 101, 100 and 100.
CKBar MakeBar(const CStockKey& key, const KYHistData& data)
{
    const auto orClose = [&](int price) { return IsPrice(key, price) ? price : data.close; };
    CKBar bar;
    bar.SetDate(data.date);
    bar.SetTime(data.time);
    bar.SetOpen(orClose(data.open));
    bar.SetHigh(std::max({orClose(data.high), bar.GetOpen(), data.close}));
    bar.SetLow(std::min({orClose(data.low), bar.GetOpen(), data.close}));
    bar.SetClose(data.close);
    bar.SetVolume(std::max(data.volume, 0.0));
    return bar;
}

// The result keeps the open and the time of the first bar and takes the date and the close of the
// second, so the order of the two matters.
CKBar Join(CKBar bar, const CKBar& next)
{
    bar.SetDate(next.GetDate());
    bar.SetHigh(std::max(bar.GetHigh(), next.GetHigh()));
    bar.SetLow(std::min(bar.GetLow(), next.GetLow()));
    bar.SetClose(next.GetClose());
    bar.SetVolume(bar.GetVolume() + next.GetVolume());
    return bar;
}

auto GetValues(const CKBar& bar)
{
    return std::tuple(bar.GetDate(), bar.GetOpen(), bar.GetHigh(), bar.GetLow(), bar.GetClose(), bar.GetVolume());
}

// During a trial match the quote may show a price at which nobody has traded.
std::optional<CKBar> ReadToday(const CStockKey& key)
{
    const int state = key.GetField(field::State);
    const int lastTrade = key.GetTickCurrentIndex(tick::Trades) - 1;
    // In a trial match the last real trade gives price and volume instead of the quote. State '6'
    // counts as one only when something was traded.
    const bool isTrial = IsBeforeOpening(state) || (state == '6' && lastTrade >= 0);
    const auto get = [&](int field) {
        return isTrial ? key.GetTickField(tick::Trades, lastTrade, field) : key.GetField(field);
    };
    const int bid = key.GetField(field::BestBid);
    const int close = key.GetSymbolType() == kTypeForex && bid > 0 ? bid : get(field::Price);
    if (!IsPrice(key, close)) return {};
    return MakeBar(key,
                   {.date = key.GetTradingDate(),
                    .volume = AddOddShares(key, field::TotalVolume, get),
                    .close = close,
                    .open = key.GetField(field::Open),
                    .high = key.GetField(field::High),
                    .low = key.GetField(field::Low)});
}
} // namespace

bool IsHistoryComing(const CStockKey& key, int frequency)
{
    if (!key.IsKnown() || frequency == kTick) return false;
    const BarKind kind = CFrequencyUtility::IsMin(frequency) ? BarKind::Minutes : BarKind::Days;
    return CMarket::Get().GetArchive().AreBarsComing(key.GetID(), kind);
}

// An index is told for the seconds that have just passed.
int GetBarEnd(const CStockKey& key, int frequency, int second)
{
    if (frequency == kTick) return ToClock(second);
    // Midnight told as 86400 becomes 0 here, so that it falls into the first bar after midnight.
    if (second == kMidnight && HasNight(key)) second = 0;
    std::array<int, 4> tradeTimes;
    for (int session = 0; session < std::ssize(tradeTimes); ++session)
        tradeTimes[session] = key.GetTradeTime(session);
    const int lag = CStockKey::IsShowStockValueFieldAsVol(key.GetSymbolType()) ? 1 : 0;
    const int end = GetBarEnd(tradeTimes, second, GetMinutes(frequency) * kMinute, lag);
    // An end past midnight starts the clock again: 86700 less 86400 is 300, which is 000500. An
    // end at 86400 itself stays 240000.
    return ToClock(end > kMidnight ? end - kMidnight : end);
}

int GetDayOrder(const CStockKey& key, int time)
{
    // The division drops the last four digits of the trade time, so 15000500 gives 150000. With
    // that beginning 210000 becomes -30000, 240000 becomes 0 and 090000 stays, which puts the
    // evening first.
    const bool isEvening = HasNight(key) && time >= key.GetTradeTime(0) / 10000 * 100;
    return isEvening ? time - ToClock(kMidnight) : time;
}

void CKBarSeries::Clear() { *this = {}; }

void CKBarSeries::Load(const CStockKey& key, int frequency)
{
    Clear();
    frequency_ = frequency;
    if (frequency == kTick || CFrequencyUtility::IsMin(frequency)) dayBefore_ = FindDayBefore(key);
    const std::vector<KYHistData> history = frequency == kTick
                                                ? std::vector<KYHistData>()
                                                : key.GetNewHistData(frequency, {}, std::numeric_limits<int>::max());
    places_.reserve(history.size() + kRoomForADay);
    for (const KYHistData& data : history) {
        if (data.date > 0 && IsPrice(key, data.close)) places_.push_back(MakeBar(key, data));
    }
    firstOfToday_ = count_ = static_cast<int>(places_.size());
    historyEnd_ = history.empty() ? 0 : history.back().tradeDate;
    // Puts the blanks behind the history, as Update may add nothing.
    Truncate(count_);
    Update(key);
}

void CKBarSeries::Truncate(int count)
{
    // Cuts first and grows afterwards, so that the places behind the count are new blank bars and
    // not old ones.
    places_.resize(count_ = count);
    places_.resize(count_ + kBlanks);
}

void CKBarSeries::Append(const CKBar& bar)
{
    places_.resize(count_);
    places_.push_back(bar);
    Truncate(count_ + 1);
}

std::optional<int> CKBarSeries::Update(const CStockKey& key)
{
    // A history that already reaches the trading day holds today, which would else be counted
    // twice.
    if (!key.IsQuoteValid() || historyEnd_ >= key.GetTradingDate()) return {};
    return frequency_ == kTick || CFrequencyUtility::IsMin(frequency_) ? TakeTrades(key) : UpdateDay(key);
}

// Today is joined to the earlier days anew each time, for its values are totals.
std::optional<int> CKBarSeries::UpdateDay(const CStockKey& key)
{
    const std::optional<CKBar> today = ReadToday(key);
    if (!today) return {};
    const bool isFirst = firstOfToday_ == count_;
    // The last bar of the history may belong to the same week as today. It is then kept in begun_
    // and its place counts as today's. With a volume of 300 from the earlier days, totals of 50
    // and then 70 give 350 and 370, not 420.
    if (isFirst && count_ > 0 && Freq::IsSamePeriod(frequency_, historyEnd_, today->GetDate()))
        begun_ = places_[--firstOfToday_];

    const CKBar bar = begun_ ? Join(*begun_, *today) : *today;
    if (firstOfToday_ == count_) Append(bar);
    else if (GetValues(places_[firstOfToday_]) != GetValues(bar)) places_[firstOfToday_] = bar;
    else return {};
    return firstOfToday_;
}

std::optional<int> CKBarSeries::TakeTrades(const CStockKey& key)
{
    std::optional<int> changed;
    for (const int count = key.GetTickCurrentIndex(tick::Trades); takenTrades_ < count; ++takenTrades_) {
        const auto get = [&](int field) { return key.GetTickField(tick::Trades, takenTrades_, field); };
        const int price = get(field::Price);
        const int second = get(field::Time);
        // A trade without a price or a time is passed over, but still counted as taken.
        if (!IsPrice(key, price) || second < 0 || second > kMidnight) continue;

        const int end = GetBarEnd(key, frequency_, second);
        CKBar bar = MakeBar(key,
                            {.date = GetDateOfTrade(key, end),
                             .time = end,
                             .volume = AddOddShares(key, field::Volume, get),
                             .close = price,
                             .open = price,
                             .high = price,
                             .low = price});
        // One that is told late joins the last bar, so that the bars stay in order.
        const CKBar* const last = count_ > firstOfToday_ ? &places_[count_ - 1] : nullptr;
        const bool joins = last && frequency_ != kTick && GetDayOrder(key, end) <= GetDayOrder(key, last->GetTime());
        // Join takes the date of its second bar, and a late trade of the evening would put the
        // whole bar back to that day.
        if (joins) bar.SetDate(last->GetDate());
        if (joins) places_[count_ - 1] = Join(*last, bar);
        else Append(bar);
        // A trade changes the last bar or adds one behind it, so the first index noted is the
        // lowest.
        if (!changed) changed = count_ - 1;
    }
    return changed;
}

// A night session begins on the trading day before, and runs into the next day of the calendar.
int CKBarSeries::GetDateOfTrade(const CStockKey& key, int time) const
{
    const int today = key.GetTradingDate();
    if (!HasNight(key)) return today;
    const int before = std::max(historyEnd_, dayBefore_);
    const int evening = before > 0 ? before : AddDays(today, -1);
    // If the trading day is a Monday after a Friday, 210000 is dated Friday, 010000 Saturday and
    // 090000 Monday. Order 0 is a bar that ends at midnight, which still belongs to the evening.
    if (GetDayOrder(key, time) <= 0) return evening;
    return time < kNightEnds ? AddDays(evening, 1) : today;
}

int CKBarSeries::Find(int date, int time) const
{
    const bool hasTimes = frequency_ == kTick || CFrequencyUtility::IsMin(frequency_);
    const KBars bars = GetBars();
    // Bars carry the time of their end, so the first that is not earlier holds the moment: with
    // ends at 090500 and 091000, 090700 finds the second.
    const auto found = std::ranges::lower_bound(bars, std::pair(date, hasTimes ? time : 0), {}, [](const CKBar& bar) {
        return std::pair(bar.GetDate(), bar.GetTime());
    });
    return static_cast<int>(found - bars.begin());
}
