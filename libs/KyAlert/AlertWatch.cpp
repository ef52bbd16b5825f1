#include "KyAlert/AlertWatch.h"

#include "RvProxy/RvProxy.h"
#include "kyStock/CurrentQuote.h"
#include "kyStock/ShownField.h"
#include "kyStock/ValidValues.h"

namespace
{
bool IsPrice(const CStockKey& key, int price) // a rate may be below 0
{
    return price < 0 ? price != kNoInt : IsValidPrice(price, key.GetSymbolType(), key.GetSubType());
}

// At the trial matches before the opening nobody trades, whatever price the quote shows.
bool IsTraded(const CStockKey& key)
{
    return !IsBeforeOpening(key.GetField(field::State)) && IsPrice(key, key.GetField(field::Price));
}

// They come also between the night's session of a day and its daytime.
bool HasBeenTraded(const CStockKey& key) { return IsPrice(key, key.GetField(field::High)); }

// Where a field stands before the first trade of a day. A new stock may have no reference.
int GetStart(const CStockKey& key, int field)
{
    if (HasBeenTraded(key)) return kNoInt;
    if (GetAlertField(field).maySink) return 0;
    const int reference = key.GetField(field::ReferencePrice);
    return field == field::Price && IsPrice(key, reference) ? reference : kNoInt;
}

bool IsOfPrices(int field) { return field == field::Price || GetAlertField(field).maySink; }
bool IsOfTrades(int field) { return IsOfPrices(field) || GetAlertField(field).isVolume; }

// What a price means for a field of trades.
int Measure(const CStockKey& key, int field, int price)
{
    if (!IsPrice(key, price)) return kNoInt;
    if (field == field::Price) return price;
    const int reference = key.GetField(field::ReferencePrice), change = CStockAttr::CalcPriceDiff(price, reference);
    return field == field::Change ? change : CStockAttr::CalcPriceRatio(change, reference);
}

int ReadTrade(const CStockKey& key, int trade, int field)
{
    if (!IsOfPrices(field)) return key.GetTickField(tick::Trades, trade, field);
    return Measure(key, field, key.GetTickField(tick::Trades, trade, field::Price));
}

// The first one that has come since the last look.
int FindNews(const CStockKey& key, const AlertCondition& condition)
{
    int trade = key.GetTickCurrentIndex(tick::Trades);
    while (trade > 0 && key.GetTickField(tick::Trades, trade - 1, field::TotalVolume) > condition.seen->volume)
        --trade;
    return trade;
}

// The day's volume up to the newest trade that is at hand.
int GetTotalOfTrades(const CStockKey& key)
{
    const int count = key.GetTickCurrentIndex(tick::Trades);
    return count > 0 ? std::max(key.GetTickField(tick::Trades, count - 1, field::TotalVolume), 0) : 0;
}

// Before the first trade of a day all of its prices are still to come.
AlertCondition::Seen ReadSeen(const CStockKey& key)
{
    constexpr int kMost = std::numeric_limits<int>::max();
    if (!IsTraded(key) && !HasBeenTraded(key)) return {};
    const int high = key.GetField(field::High);
    return {.volume = std::max(key.GetField(field::TotalVolume), 0),
            .high = high != kNoInt ? high : kMost,
            .low = key.GetField(field::Low)};
}

// Until its exchange begins a new day a symbol shows the one before. Of that, only what he has missed is news.
bool IsOfFormerDay(const CStockKey& key, const AlertCondition& condition)
{
    const bool hasNews = condition.seen && key.GetField(field::TotalVolume) > condition.seen->volume;
    return key.GetTradingDate() < RvGetServerDate() && !hasNews;
}

// Trades that are still on their way will be looked at.
void Remember(const CStockKey& key, AlertCondition& condition, bool needsTrades)
{
    const std::optional<AlertCondition::Seen> before = std::exchange(condition.seen, ReadSeen(key));
    int& volume = condition.seen->volume;
    volume = std::max(needsTrades && before ? before->volume : volume, GetTotalOfTrades(key));
}
} // namespace

CAlertWatch::~CAlertWatch() = default;

void CAlertWatch::Arm(AlertMap& alerts)
{
    auto former = std::exchange(watched_, {});
    std::vector<CStockKey*> fresh;
    isWaiting_ = false;
    for (auto& [id, conditions] : alerts) {
        if (std::ranges::none_of(conditions, &AlertCondition::on)) continue;
        Watched watched;
        if (const auto known = former.find(id); known != former.end()) watched = std::move(known->second);
        watched.armed.clear();
        if (!watched.key) {
            watched.key = std::make_unique<CStockKey>();
            if (!watched.key->Setup(id)) {
                isWaiting_ = true;
                continue;
            }
            fresh.push_back(watched.key.get());
        }
        for (AlertCondition& condition : conditions) {
            const std::optional<int> limit = GetAlertLimit(condition, *watched.key);
            if (condition.on && limit) watched.armed.push_back({&condition, *limit});
        }
        watched_.emplace(id, std::move(watched));
    }
    CStockKey::UpdateQuotes(fresh);
}

void CAlertWatch::Reach::Join(int value)
{
    if (value == kNoInt) return;
    least = least == kNoInt ? value : std::min(least, value);
    most = std::max(most, value);
}

// A quote tells of the last trade alone. Those before it, and all that a broken line has missed, stand in the list of
// trades, which is long: it is asked for when the price has been where the alert waits for it, and kept until it
// leaves.
bool CAlertWatch::NeedsTrades(const Watched& watched, const Armed& armed)
{
    const CStockKey& key = *watched.key;
    const int field = armed.condition->field;
    if (field == field::Volume) return true;
    const std::optional<AlertCondition::Seen>& seen = armed.condition->seen;
    if (!IsOfTrades(field) || !seen) return false;
    Reach day;
    if (field == field::TotalVolume) {
        if (watched.patience > 0) day.Join(key.GetField(field));
    } else {
        day.Join(Measure(key, field, key.GetField(field::High)));
        day.Join(Measure(key, field, key.GetField(field::Low)));
    }
    const int last = std::max(key.GetField(field::Volume), 0);
    const bool isBehind = key.GetField(field::TotalVolume) > seen->volume + last;
    return day.most != kNoInt && IsMet(armed, day) && (watched.followsTrades || isBehind);
}

CAlertWatch::Reach CAlertWatch::GetReach(const CStockKey& key, const AlertCondition& condition)
{
    const int field = condition.field, value = key.GetField(field);
    Reach reach;
    if (field == field::Volume) return reach;
    if (!IsOfPrices(field)) {
        const bool isMissing = GetAlertField(field).isPrice && !IsPrice(key, value);
        const bool takesAnyPrice = field == field::BestAsk && value == kAtMarket;
        if (!isMissing) reach.Join(takesAnyPrice ? -kAtMarket : value);
        return reach;
    }
    // Before the day's first trade a change is 0, which is no fall by 100 %.
    if (!IsTraded(key)) return reach;
    reach.Join(value);
    const int high = key.GetField(field::High), low = key.GetField(field::Low);
    if (condition.seen && high > condition.seen->high) reach.Join(Measure(key, field, high));
    if (condition.seen && low < condition.seen->low) reach.Join(Measure(key, field, low));
    return reach;
}

void CAlertWatch::JoinTrades(const CStockKey& key, const AlertCondition& condition, Reach& reach)
{
    for (int trade = FindNews(key, condition); trade < key.GetTickCurrentIndex(tick::Trades); ++trade)
        reach.Join(ReadTrade(key, trade, condition.field));
}

std::optional<int> CAlertWatch::FindTrade(const CStockKey& key, const Armed& armed)
{
    const AlertCondition& condition = *armed.condition;
    if (!condition.seen || !IsOfTrades(condition.field)) return std::nullopt;
    for (int trade = FindNews(key, condition); trade < key.GetTickCurrentIndex(tick::Trades); ++trade) {
        const int value = ReadTrade(key, trade, condition.field);
        if (value != kNoInt && IsMet(armed, {value, value})) return trade;
    }
    return std::nullopt;
}

// All that a new day has brought has come since the last look, also while the line was broken.
void CAlertWatch::FollowDay(Watched& watched)
{
    const int date = watched.key->GetTradingDate(), before = std::exchange(watched.date, date);
    if (before == 0 || before == date) return;
    for (const Armed& armed : watched.armed)
        if (armed.condition->seen) armed.condition->seen.emplace();
}

void CAlertWatch::FollowTrades(Watched& watched)
{
    const bool isNeeded =
        std::ranges::any_of(watched.armed, [&](const Armed& armed) { return NeedsTrades(watched, armed); });
    if (std::exchange(watched.followsTrades, isNeeded) == isNeeded) return;
    if (isNeeded) watched.key->UpdateTick(tick::Trades);
    else watched.key->RemoveTickID(tick::Trades);
}

// Volumes are reached from below. A change begins each day at 0, wherever it ended the day before.
void CAlertWatch::FindSide(const Armed& armed, int value, int date)
{
    using Side = AlertCondition::Side;
    AlertCondition& condition = *armed.condition;
    const AlertField& field = GetAlertField(condition.field);
    if (field.isVolume) condition.from = Side::Below;
    if (field.maySink && condition.from != Side::Unknown && condition.fromDate != date)
        condition.from = armed.limit > 0 ? Side::Below : armed.limit < 0 ? Side::Above : Side::Unknown;
    if (condition.from != Side::Unknown || value == kNoInt || value == armed.limit) return;
    condition.from = value < armed.limit ? Side::Below : Side::Above;
    condition.fromDate = date;
    hasNewSides_ = true;
}

bool CAlertWatch::IsFromAbove(const AlertCondition& condition)
{
    return condition.kind == AlertRule::AtMost ||
           (condition.kind == AlertRule::Reaches && condition.from == AlertCondition::Side::Above);
}

bool CAlertWatch::IsMet(const Armed& armed, Reach reach)
{
    return IsFromAbove(*armed.condition) ? reach.least <= armed.limit : reach.most >= armed.limit;
}

// Without its trade, the newest value names it, or else the furthest one that the quote tells of.
CAlertWatch::Hit CAlertWatch::MakeHit(const CStockKey& key, const Armed& armed, Reach reach)
{
    AlertCondition& condition = *armed.condition;
    const int field = condition.field, now = key.GetField(field);
    Hit hit{.symbol = key.GetID(), .condition = &condition, .value = now, .key = &key, .trade = FindTrade(key, armed)};
    if (hit.trade) {
        hit.value = ReadTrade(key, *hit.trade, field);
        hit.second = key.GetTickField(tick::Trades, *hit.trade, field::Time);
    } else if (IsOfTrades(field) && (now == kNoInt || !IsMet(armed, {now, now}))) {
        hit.value = IsFromAbove(condition) ? reach.least : reach.most;
    } else if (IsOfTrades(field) && condition.seen && key.GetField(field::TotalVolume) > condition.seen->volume) {
        hit.second = key.GetField(field::Time);
    }
    return hit;
}

std::vector<CString> CAlertWatch::TakeOverdue()
{
    std::vector<CString> overdue;
    for (auto& [symbol, watched] : watched_)
        if (watched.patience > 0 && HasCurrentQuote(symbol) && --watched.patience == 0) overdue.push_back(symbol);
    return overdue;
}

std::vector<CAlertWatch::Hit> CAlertWatch::Look(std::string_view symbol)
{
    constexpr int kPatience = 3;
    std::vector<Hit> hits;
    const auto known = watched_.find(symbol);
    if (known == watched_.end()) return hits;
    Watched& watched = known->second;
    if (!HasCurrentQuote(known->first)) { // its price may be hours old
        watched.patience = kPatience;
        return hits;
    }
    watched.key->UpdateQuote(); // it may have come since
    const CStockKey& key = *watched.key;
    FollowDay(watched);
    FollowTrades(watched);
    const bool lacksTrades = watched.patience > 0 && key.GetField(field::TotalVolume) > GetTotalOfTrades(key);
    bool isWaiting = false;
    std::erase_if(watched.armed, [&](const Armed& armed) {
        AlertCondition& condition = *armed.condition;
        const int field = condition.field;
        const bool needsTrades = NeedsTrades(watched, armed);
        Reach reach = GetReach(key, condition);
        if (needsTrades && condition.seen) JoinTrades(key, condition, reach);
        const bool isMissing = reach.least == kNoInt;
        if (condition.kind == AlertRule::Reaches)
            FindSide(armed, isMissing ? GetStart(key, field) : reach.least, watched.date);
        if (isMissing || IsOfFormerDay(key, condition) || !IsMet(armed, reach)) {
            if (!isMissing || !condition.seen) Remember(key, condition, needsTrades);
            return false;
        }
        const Hit hit = MakeHit(key, armed, reach);
        if (needsTrades && lacksTrades && !hit.trade) {
            isWaiting = true;
            return false;
        }
        condition.on = false;
        hits.push_back(hit);
        return true;
    });
    if (!isWaiting) watched.patience = 0;
    return hits;
}
