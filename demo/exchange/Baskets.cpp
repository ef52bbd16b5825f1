/*
 * Sums up, day by day, what the members of an index do. SumMembers walks each member's prices
 * through the days and adds up its worth, while Counter adds amounts, volumes and the numbers of
 * rising and falling securities. For a whole market the funds of its board are counted as well,
 * but they don't enter the worth of the index. CountExtremes makes walks of its own for new highs
 * and lows. In both, from and until are included, and a day's place in the result is day - from.
 */
#include "exchange/Baskets.h"

#include "exchange/Model.h"
#include "exchange/Valuation.h"

#include <cmath>

namespace house
{
namespace
{
// Adds to each day what a security has done.
class Counter
{
public:
    // The days must have their full length by now, as one shape is made for each of them.
    Counter(std::uint64_t seed, int from, std::vector<BasketDay>& days) : days_(days), from_(from)
    {
        for (int day = from; std::ssize(shapes_) < std::ssize(days); ++day)
            shapes_.emplace_back(seed, day);
    }

    void Add(const Security& security, double unit, int day, int reference, int close, const Weights& weights)
    {
        BasketDay& sum = days_[day - from_];
        const double change = static_cast<double>(close) / reference - 1;
        const int volume = VolumeOf(security, day, change);
        // Without volume a security counts nowhere, not even as rising or falling.
        if (volume == 0) return;
        // The amount comes from the average price of the day, not from the close.
        const double price = reference * GetAveragePrice(security, day, shapes_[day - from_], change, weights);
        const double amount = unit * price * volume;
        sum.amounts[VolumeCurveOf(security, day)] += amount;
        sum.volume += volume;
        // An unchanged close adds to amount and volume, but to neither side.
        if (close == reference) return;
        const bool rises = close > reference;
        (rises ? sum.rising : sum.falling) += 1;
        (rises ? sum.risingAmount : sum.fallingAmount) += amount;
        if (std::abs(change) < 0.08) return; // limits are looked at only when they may matter
        const Limits limits = LimitsOf(security, reference);
        sum.atLimitUp += rises && close == limits.up;
        sum.atLimitDown += !rises && close == limits.down;
    }

private:
    std::vector<BasketDay>& days_;
    std::vector<Shape> shapes_;
    int from_;
};
} // namespace

// Turns price times lots into tens of thousands. With lots of 1000 and 2 decimals it is 1000 *
// 0.01 / 10'000 = 0.001, so 10 lots at 5000, which is 50.00, make 50, or 500'000.
double AmountUnitOf(const Security& security)
{
    return security.lotSize * std::pow(10, -Ladder::Of(security.ladder).Decimals()) / 10'000;
}

std::vector<BasketDay> Model::SumMembers(const Security& basket, int from, int until) const
{
    std::vector<BasketDay> days(until - from + 1);
    Counter counter(seed_, from, days);
    std::map<int, std::vector<int>> closes; // of stocks, from the day before on
    for (const int place : basket.members) {
        const Security& member = listing_[place];
        const double worth = WorthOf(member, basket), unit = AmountUnitOf(member);
        std::vector<int>* const kept = basket.isWholeMarket ? &closes[place] : nullptr;
        // Starts a day early, for the close before the first day. The kept closes are therefore
        // one more than the days: number 0 is of from - 1.
        PriceWalk walk = StartWalk(place, from - 1);
        if (kept) kept->push_back(walk.Price());
        for (BasketDay& day : days) {
            // Has to be read before the step, while the walk still stands on the day before.
            day.before += worth * walk.Price();
            walk.Step();
            day.reference += worth * walk.Reference();
            day.after += worth * walk.Price();
            const Weights weights = WeightsOf(seed_, member, walk.Day());
            for (int i = 0; i < kWeights; ++i)
                day.weights[i] += worth * walk.Reference() * weights[i];
            counter.Add(member, unit, walk.Day(), walk.Reference(), walk.Price(), weights);
            if (kept) kept->push_back(walk.Price());
        }
    }
    for (BasketDay& day : days) {
        // Makes an average of the sums, weighted by worth: members worth 300 and 100 with weights
        // of 0.2 and 0.6 give (60 + 60) / 400 = 0.3.
        for (double& weight : day.weights)
            weight /= day.reference;
    }
    if (!basket.isWholeMarket) return days;

    // Its funds hang on the closes of the indices that they follow, so nothing has to be traded to count them.
    const auto closesOf = [&](int stock) -> const std::vector<int>& {
        // Members of the basket have their closes from above; other stocks are walked once, when
        // an index first needs them.
        const auto [known, isNew] = closes.try_emplace(stock);
        if (isNew) {
            for (PriceWalk walk = StartWalk(stock, from - 1); walk.Day() <= until; walk.Step())
                known->second.push_back(walk.Price());
        }
        return known->second;
    };
    std::map<int, std::vector<double>> followed;
    const auto worthsOf = [&](int index) -> const std::vector<double>& {
        const auto [known, isNew] = followed.try_emplace(index, days.size() + 1);
        // An index that is known already gets an empty list here, otherwise a second fund on it
        // would add its members again.
        for (const int member : isNew ? listing_[index].members : std::vector<int>()) {
            const double worth = WorthOf(listing_[member], listing_[index]);
            const std::vector<int>& prices = closesOf(member);
            for (std::size_t i = 0; i < prices.size(); ++i)
                known->second[i] += worth * prices[i];
        }
        return known->second;
    };
    for (int place = 0; place < std::ssize(listing_.All()); ++place) {
        if (!IsFund(listing_[place]) || listing_[place].board != basket.board) continue;
        // A copy, because SetBefore and SetTo change it from day to day.
        Security fund = listing_[place];
        const double unit = AmountUnitOf(fund);
        if (fund.origin == Origin::Walk) {
            // Steps before it counts, so it starts at from - 1 and must stop before until to count
            // until last.
            for (PriceWalk walk = StartWalk(place, from - 1); walk.Day() < until;) {
                walk.Step();
                counter.Add(fund, unit, walk.Day(), walk.Reference(), walk.Price(), WeightsOf(seed_, fund, walk.Day()));
            }
            continue;
        }
        const Security& index = listing_[fund.underlying];
        const Ladder& ladder = Ladder::Of(index.ladder);
        const std::vector<double>& worths = worthsOf(fund.underlying);
        for (int day = from; day <= until; ++day) {
            SetBefore(fund, day);
            // worths starts with the day before from. If from is 100, day 102 takes its reference
            // from worths[2], the index on day 101, and its close from worths[3]. The fund is set
            // to its state before the day for the one and to that of the day for the other.
            const int reference = Valuation(fund, index, day - 1).Rounded(ladder.Round(worths[day - from]));
            SetTo(fund, day);
            const int close = Valuation(fund, index, day).Rounded(ladder.Round(worths[day - from + 1]));
            counter.Add(fund, unit, day, reference, close, {});
        }
    }
    return days;
}

std::vector<Extremes> Model::CountExtremes(int index, int from, int until) const
{
    std::vector<Extremes> days(until - from + 1);
    const Security& basket = listing_[index];
    const auto count = [&](int place) {
        std::vector<int> closes;
        // Begins so early that the first day asked for already has kExtremeDays closes to be
        // compared with.
        for (PriceWalk walk = StartWalk(place, from - kExtremeDays); walk.Day() <= until; walk.Step()) {
            const auto isBeyondAll = [&](auto isBeyond) {
                // Must be beyond each of the last closes; one that only equals the highest is no
                // new high.
                return std::ranges::all_of(closes | std::views::reverse | std::views::take(kExtremeDays),
                                           [&](int close) { return isBeyond(walk.Price(), close); });
            };
            if (walk.Day() >= from) {
                days[walk.Day() - from].highs += isBeyondAll(std::greater());
                days[walk.Day() - from].lows += isBeyondAll(std::less());
            }
            // Added after the comparison, since no close is beyond itself.
            closes.push_back(walk.Price());
        }
    };
    std::ranges::for_each(basket.members, count);
    for (int place = 0; basket.isWholeMarket && place < std::ssize(listing_.All()); ++place) {
        const Security& fund = listing_[place];
        // Only funds with a walk of their own are counted here; SumMembers also takes those that
        // are valued by an index.
        if (IsFund(fund) && fund.board == basket.board && fund.origin == Origin::Walk) count(place);
    }
    return days;
}
} // namespace house
