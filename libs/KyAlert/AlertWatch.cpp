#include "KyAlert/AlertWatch.h"

#include "kyStock/CurrentQuote.h"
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
    const int state = key.GetField(field::State);
    return state != '4' && state != '5' && IsPrice(key, key.GetField(field::Price));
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
        const bool needsTrades = std::ranges::any_of(conditions, [](const AlertCondition& condition) {
            return condition.on && condition.field == field::Volume;
        });
        if (needsTrades) watched.key->UpdateTick(tick::Trades);
        if (!std::exchange(watched.needsTrades, needsTrades)) watched.trades = kNoInt;
        for (AlertCondition& condition : conditions) {
            const std::optional<int> limit = GetAlertLimit(condition, *watched.key);
            if (condition.on && limit) watched.armed.push_back({&condition, *limit});
        }
        watched_.emplace(id, std::move(watched));
    }
    CStockKey::UpdateQuotes(fresh);
}

const CStockKey* CAlertWatch::FindKey(std::string_view symbol) const
{
    const auto known = watched_.find(symbol);
    return known != watched_.end() ? known->second.key.get() : nullptr;
}

CAlertWatch::Reach CAlertWatch::GetReach(const Watched& watched, int field)
{
    const CStockKey& key = *watched.key;
    const int value = key.GetField(field);
    if (field == field::Volume) return GetTrades(watched);
    // Before the day's first trade it is 0, which is no price, and no fall by 100 %.
    const bool isChange = GetAlertField(field).maySink;
    const bool isOfTrades = isChange || field == field::Price;
    if (isOfTrades ? !IsTraded(key) : GetAlertField(field).isPrice && !IsPrice(key, value)) return {kNoInt, kNoInt};
    if (field == field::BestAsk && value == kAtMarket) return {-kAtMarket, -kAtMarket}; // he takes any price
    if (!isOfTrades) return {value, value};
    const auto measure = [&key, field](int price) {
        if (field == field::Price) return price;
        const int reference = key.GetField(field::ReferencePrice), change = CStockAttr::CalcPriceDiff(price, reference);
        return field == field::Change ? change : CStockAttr::CalcPriceRatio(change, reference);
    };
    const int high = key.GetField(field::High), low = key.GetField(field::Low);
    const bool isHigher = high > watched.high, isLower = IsPrice(key, low) && low < watched.low;
    return {isLower ? std::min(measure(low), value) : value, isHigher ? std::max(measure(high), value) : value};
}

// All that a new day has brought has come since the last look, also while the line was broken.
void CAlertWatch::FollowDay(Watched& watched)
{
    const int date = watched.key->GetTradingDate(), before = std::exchange(watched.date, date);
    if (before == 0 || before == date) return;
    watched.high = kNoInt;
    watched.low = std::numeric_limits<int>::max();
    watched.trades = 0;
}

// Before the first trade of a day all of its prices are still to come.
void CAlertWatch::RememberRange(Watched& watched)
{
    constexpr int kMost = std::numeric_limits<int>::max();
    const CStockKey& key = *watched.key;
    const bool isTraded = IsTraded(key);
    if (!isTraded && HasBeenTraded(key)) return;
    const int high = key.GetField(field::High);
    watched.high = !isTraded ? kNoInt : high != kNoInt ? high : kMost;
    watched.low = isTraded ? key.GetField(field::Low) : kMost;
}

// What was traded before the alert was set does not count.
CAlertWatch::Reach CAlertWatch::GetTrades(const Watched& watched)
{
    Reach volumes{kNoInt, kNoInt};
    if (watched.trades == kNoInt) return volumes;
    for (int i = watched.trades; i < watched.key->GetTickCurrentIndex(tick::Trades); ++i) {
        const int volume = watched.key->GetTickField(tick::Trades, i, field::Volume);
        if (volume == kNoInt) continue;
        volumes.least = volumes.least == kNoInt ? volume : std::min(volumes.least, volume);
        volumes.most = std::max(volumes.most, volume);
    }
    return volumes;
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

bool CAlertWatch::IsMet(const Armed& armed, Reach reach)
{
    const bool isFromAbove =
        armed.condition->kind == AlertRule::AtMost ||
        (armed.condition->kind == AlertRule::Reaches && armed.condition->from == AlertCondition::Side::Above);
    return isFromAbove ? reach.least <= armed.limit : reach.most >= armed.limit;
}

std::vector<CAlertWatch::Hit> CAlertWatch::Look(std::string_view symbol)
{
    std::vector<Hit> hits;
    const auto known = watched_.find(symbol);
    if (known == watched_.end()) return hits;
    Watched& watched = known->second;
    if (!HasCurrentQuote(known->first)) return hits; // its price may be hours old
    watched.key->UpdateQuote();                      // or have come since
    const int trades = watched.key->GetTickCurrentIndex(tick::Trades);
    FollowDay(watched);
    if (trades < watched.trades) watched.trades = 0; // they have been told anew
    std::erase_if(watched.armed, [&](const Armed& armed) {
        const int field = armed.condition->field;
        const Reach reach = GetReach(watched, field);
        const bool isMissing = reach.least == kNoInt;
        if (armed.condition->kind == AlertRule::Reaches)
            FindSide(armed, isMissing ? GetStart(*watched.key, field) : reach.least, watched.date);
        if (isMissing || !IsMet(armed, reach)) return false;
        armed.condition->on = false;
        const bool isFromBelow = armed.condition->kind != AlertRule::AtMost && reach.most >= armed.limit;
        hits.push_back({.symbol = known->first,
                        .condition = armed.condition,
                        .value = armed.condition->field == field::Volume
                                     ? (isFromBelow ? reach.most : reach.least)
                                     : watched.key->GetField(armed.condition->field),
                        .key = watched.key.get()});
        return true;
    });
    RememberRange(watched);
    const bool isUntraded = watched.key->GetField(field::TotalVolume) <= 0;
    if (trades > 0 || isUntraded) watched.trades = trades;
    return hits;
}
