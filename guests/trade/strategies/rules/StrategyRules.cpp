/*
 * Turns a row of the rule table into packs of real contracts, from given months, a future and a
 * price. BuildPack fixes one strike for each place around the price, while ListPacks runs through
 * the strikes of one place and derives the others from it. Both work through CStrikes, which
 * accepts a strike only if every option leg of that place has a contract there. The inner strikes
 * must be set before the wings, which are reckoned from them. Both ask IsComplete first, since the
 * months are dereferenced later without a further check.
 */
#include "trade/strategies/rules/StrategyRules.h"

#include <cmath>

namespace
{
using enum LegKind;
using enum StrikeAt;

// A count is not a number of lots: MakePack repeats the leg, so that CRule05 with its count of 2
// gives a pack of three legs.
constexpr RuleLeg Buy(LegKind kind, StrikeAt at, int count = 1) { return {Lm_BS::Buy, kind, at, false, count}; }
constexpr RuleLeg Sell(LegKind kind, StrikeAt at, int count = 1) { return {Lm_BS::Sell, kind, at, false, count}; }
constexpr RuleLeg BuyLater(LegKind kind, StrikeAt at, int count = 1) { return {Lm_BS::Buy, kind, at, true, count}; }

// The order of the legs is kept in the pack. They must stand without a gap, as GetLegs stops at
// the first one without a side. A future names a place too, but no strike is looked up for it.
constexpr StrategyRule kRules[] = {
    // He expects a rise.
    {"CRule00", {Buy(Call, Low)}},
    {"CRule01", {Sell(Put, Low)}},
    {"CRule02", {Sell(Call, High), Buy(Call, Low)}},
    {"CRule03", {Buy(Put, Low), Sell(Put, High)}},
    {"CRule04", {Buy(Call, Low), Sell(Put, Low)}},
    {"CRule05", {Buy(Call, High, 2), Sell(Call, Low)}},
    {"CRule06", {BuyLater(Call, Low), Sell(Call, High)}},
    {"CRule07", {BuyLater(Call, High), Sell(Call, Low)}, true},
    {"CRule08", {BuyLater(Call, High, 2), Sell(Call, Low)}},
    {"CRule09", {BuyLater(Call, High), Sell(Call, High)}},
    {"CRule010", {Buy(Future, High), Sell(Call, High)}},
    // A fall.
    {"CRule10", {Buy(Put, High)}},
    {"CRule11", {Sell(Call, High)}},
    {"CRule12", {Buy(Put, High), Sell(Put, Low)}},
    {"CRule13", {Buy(Call, High), Sell(Call, Low)}},
    {"CRule14", {Sell(Call, High), Buy(Put, High)}},
    {"CRule15", {Buy(Put, Low, 2), Sell(Put, High)}},
    {"CRule16", {BuyLater(Put, High), Sell(Put, Low)}},
    {"CRule17", {BuyLater(Put, Low), Sell(Put, High)}},
    {"CRule18", {BuyLater(Put, Low, 2), Sell(Put, High)}},
    {"CRule19", {BuyLater(Put, Low), Sell(Put, Low)}},
    {"CRule110", {Sell(Future, Low), Sell(Put, Low)}},
    // Neither.
    {"CRule20", {Sell(Call, Money), Sell(Put, Money)}},
    {"CRule21", {Sell(Call, High), Sell(Put, Low)}},
    {"CRule22", {Sell(Call, Low), BuyLater(Call, Low)}},
    {"CRule23", {Sell(Put, High), BuyLater(Put, High)}},
    {"CRule24", {Sell(Call, Money), Buy(Call, LowWing), Sell(Put, Money), Buy(Put, HighWing)}},
    {"CRule25", {Sell(Call, Low), Buy(Call, LowWing), Sell(Put, High), Buy(Put, HighWing)}},
    {"CRule26", {Buy(Call, Low), Sell(Call, High, 2)}},
    {"CRule27", {Buy(Put, High), Sell(Put, Low, 2)}},
    // One of both.
    {"CRule30", {Buy(Call, Money), Buy(Put, Money)}},
    {"CRule31", {Buy(Call, High), Buy(Put, Low)}},
    {"CRule32", {BuyLater(Call, High), Sell(Call, High), BuyLater(Put, Low), Sell(Put, Low)}},
};

// The strikes of a strategy, by their places.
class CStrikes
{
public:
    CStrikes(const StrategyRule& rule, const StrategySeries& series) : rule_(rule), series_(series) {}

    // Those at which all legs of the place are traded, rising.
    std::vector<double> List(StrikeAt at) const
    {
        // The first option leg of the place says whose month supplies the candidates. The result
        // is dereferenced unchecked, so the rule must have an option leg at this place.
        const auto leg = std::ranges::find_if(rule_.GetLegs(), [at](const RuleLeg& each) { return IsAt(each, at); });
        std::vector<double> strikes = GetMonth(*leg).GetStrikes();
        // Where the legs of a place lie in two months, as in CRule09, a strike of the first leg's
        // month stays only if the other month has it too.
        std::erase_if(strikes, [&](double strike) { return !IsTraded(at, strike); });
        return strikes;
    }

    bool Set(StrikeAt at, double strike)
    {
        // When refused, the strike of an earlier round stays stored. A pack may therefore be made
        // only after all settings of the round have succeeded.
        if (!IsTraded(at, strike)) return false;
        strikes_[static_cast<std::size_t>(at)] = strike;
        return true;
    }
    bool SetLast(StrikeAt at, double most) // the highest up to that one
    {
        const std::vector<double> strikes = List(at);
        // The first strike above the limit is sought and the one before it taken, so a strike
        // equal to the limit counts: of 19900, 20000 and 20100, a limit of 20000 gives 20000.
        // Where even the first one lies above, there is none.
        const auto end = std::ranges::upper_bound(strikes, most);
        return end != strikes.begin() && Set(at, *std::prev(end));
    }
    bool SetFirst(StrikeAt at, double least)
    {
        const std::vector<double> strikes = List(at);
        // An equal strike counts here as well. Who wants one that lies truly above must add
        // kNextTo to the limit.
        const auto found = std::ranges::lower_bound(strikes, least);
        return found != strikes.end() && Set(at, *found);
    }
    double Get(StrikeAt at) const { return strikes_[static_cast<std::size_t>(at)]; }

    CStrategyPack MakePack(bool backwards = false) const
    {
        CStrategyPack pack;
        for (const RuleLeg& leg : rule_.GetLegs())
            pack.legs.insert(pack.legs.end(), leg.count, {FindContract(leg, Get(leg.at)), leg.side});
        // Only the order of the legs changes, not their sides: CRule07 then lists the sold call
        // before the bought one.
        if (backwards) std::ranges::reverse(pack.legs);
        return pack;
    }

private:
    static bool IsAt(const RuleLeg& leg, StrikeAt at) { return leg.at == at && leg.kind != Future; }
    const COptSymbolList& GetMonth(const RuleLeg& leg) const
    {
        return leg.isLater ? *series_.laterMonth : *series_.month;
    }
    ContractPtr FindContract(const RuleLeg& leg, double strike) const
    {
        return leg.kind == Future ? series_.future : GetMonth(leg).GetOptSymbolInfo(strike, leg.kind == Call);
    }
    bool IsTraded(StrikeAt at, double strike) const
    {
        // Legs of other places pass at once, so that the answer speaks for this place alone.
        return std::ranges::all_of(rule_.GetLegs(),
                                   [&](const RuleLeg& leg) { return !IsAt(leg, at) || FindContract(leg, strike); });
    }

    // Both are only referred to and must outlive this object.
    const StrategyRule& rule_;
    const StrategySeries& series_;
    // Indexed by StrikeAt, so it needs an element for each of its places. A place that has not
    // been set reads as 0.
    std::array<double, 5> strikes_{};
};

constexpr double kNextTo = 1e-3; // less than the step between any two strikes
} // namespace

// --- The rows

std::span<const RuleLeg> StrategyRule::GetLegs() const
{
    // With all four legs in use nothing is found and the span reaches to the end of the array. It
    // points into the rule and must not outlive it.
    return {legs.begin(), std::ranges::find(legs, Lm_BS::None, &RuleLeg::side)};
}

bool StrategyRule::HasStrike(StrikeAt at) const
{
    return std::ranges::any_of(GetLegs(), [at](const RuleLeg& leg) { return leg.at == at && leg.kind != Future; });
}

// Asking for the lower wing is enough, as the rows that have one have the upper one too.
bool StrategyRule::UsesStrikeSpacing() const { return HasStrike(LowWing) || (HasStrike(Low) && HasStrike(High)); }
bool StrategyRule::NeedsLaterMonth() const { return std::ranges::any_of(GetLegs(), &RuleLeg::isLater); }
bool StrategyRule::NeedsFuture() const { return std::ranges::count(GetLegs(), Future, &RuleLeg::kind) > 0; }

std::span<const StrategyRule> GetStrategyRules() { return kRules; }

const StrategyRule* FindStrategyRule(const CString& name)
{
    const auto found = std::ranges::find(kRules, name, &StrategyRule::name);
    // Points into the table, so it stays valid as long as the program runs.
    return found != std::end(kRules) ? &*found : nullptr;
}

double FindNearestStrike(const COptSymbolList& month, double price)
{
    const std::vector<double> strikes = month.GetStrikes();
    // Distances count in whole points, and of equal ones the first strike wins. Between 100 and
    // 125, a price of 112.7 is 12.7 and 12.3 away; both become 12, and 100 is taken though 125 is
    // a little nearer.
    const auto distance = [price](double strike) { return std::floor(std::abs(price - strike)); };
    return *std::ranges::min_element(strikes, {}, distance);
}

// --- What is made of them

bool IsComplete(const StrategyRule& rule, const StrategySeries& series)
{
    return series.month && (!rule.NeedsLaterMonth() || series.laterMonth) && (!rule.NeedsFuture() || series.future);
}

std::optional<CStrategyPack> BuildPack(const StrategyRule& rule, const StrategySeries& series, double price)
{
    if (!IsComplete(rule, series) || price <= 0) return std::nullopt;
    CStrikes strikes(rule, series);
    const bool isAtMoney = rule.HasStrike(Money);
    // The steps run from left to right and end at the first that fails; the wings come last
    // because they read what was set before. At 20012, CRule25 gets Low 20000 and High 20100, then
    // the wings 19900 and 20200.
    const bool isBuilt =
        (!isAtMoney || strikes.Set(Money, FindNearestStrike(*series.month, price))) &&
        (!rule.HasStrike(Low) || strikes.SetLast(Low, price)) &&
        (!rule.HasStrike(High) || strikes.SetFirst(High, price + kNextTo)) &&
        (!rule.HasStrike(LowWing) || strikes.SetLast(LowWing, strikes.Get(isAtMoney ? Money : Low) - kNextTo)) &&
        (!rule.HasStrike(HighWing) || strikes.SetFirst(HighWing, strikes.Get(isAtMoney ? Money : High) + kNextTo));
    if (!isBuilt) return std::nullopt;
    CStrategyPack pack = strikes.MakePack();
    pack.recommended = true;
    return pack;
}

// The spacing lies between the inner strikes; where these are one, between it and the wings.
CStrategyPackVector ListPacks(const StrategyRule& rule, const StrategySeries& series, double spacing)
{
    if (!IsComplete(rule, series)) return {};
    const bool isAtMoney = rule.HasStrike(Money), hasBoth = rule.HasStrike(Low) && rule.HasStrike(High);
    // A rule with neither Money nor Low must have High, else List finds no leg to start from.
    const StrikeAt first = isAtMoney ? Money : rule.HasStrike(Low) ? Low : High;
    // Around a single middle strike the spacing is the way to the wings: 19400 with 200 gives
    // 19200 and 19600. Around two inner strikes the wings are simply the next ones outside.
    const double reach = isAtMoney ? spacing : kNextTo;
    CStrategyPackVector packs;
    CStrikes strikes(rule, series);
    for (const double strike : strikes.List(first)) {
        strikes.Set(first, strike);
        // The upper strike must be traded exactly one spacing above, else the candidate is
        // dropped; a wing may lie further out than asked, at the next strike there is.
        const bool isBuilt =
            (!hasBoth || strikes.Set(High, strike + spacing)) &&
            (!rule.HasStrike(LowWing) || strikes.SetLast(LowWing, strike - reach)) &&
            (!rule.HasStrike(HighWing) || strikes.SetFirst(HighWing, strikes.Get(isAtMoney ? Money : High) + reach));
        if (isBuilt) packs.push_back(strikes.MakePack(rule.listsBackwards));
    }
    return packs;
}

bool HasSameLegs(const CStrategyPack& one, const CStrategyPack& other)
{
    using Leg = CStrategyPack::Leg;
    // Contracts are compared by symbol and not by pointer, so packs made from separately loaded
    // months can match. Repeated legs must occur equally often in both.
    return std::ranges::is_permutation(one.legs, other.legs, [](const Leg& first, const Leg& second) {
        return first.contract->symbol == second.contract->symbol && first.side == second.side;
    });
}
