/*
 * Reckons tapes, closes, volumes and dividends from the seed, day by day. Shares that follow a
 * walk are stepped forward from stored milestones; indices are summed from their members, futures,
 * options and the like are valued from the tapes of their underlying, and averages from the tapes
 * of their deals. ForDays picks the way by origin and hands one tape after another to a visitor,
 * and the methods that need whole tapes are built on it. The lock covers just the two maps of
 * finished results, never the reckoning itself.
 */
#include "exchange/Model.h"

#include "clock/Calendar.h"
#include "exchange/Random.h"
#include "exchange/Valuation.h"

#include "RvProxy/RvTypes.h"

#include <cmath>
#include <functional>
#include <limits>
#include <mutex>
#include <numeric>

namespace house
{
// The tape shown belongs to the maker, which fills it again for the next day, so a visitor must
// copy what it wants to keep.
struct Model::Visitor {
    std::function<void(const Tape&)> show;
};

// A few prices of each walk, from which the days between are reckoned, and the tapes that were asked for last.
struct Model::Memory {
    // With a milestone every 128 days, a day before the last milestone is reached in at most 127
    // steps.
    static constexpr int kDaysBetween = 128;
    // At this count GetTape empties the whole store; tapes still held elsewhere live on through
    // their shared pointers.
    static constexpr std::size_t kTapes = 3000;

    // By place in the listing, which is the same on all days.
    using Milestones = std::vector<std::vector<PriceWalk::Place>>;
    // Never changed once made, so it is read without the lock and shared between models of
    // different days.
    std::shared_ptr<const Milestones> milestones;

    // Guards the two maps below. It is not recursive, so nothing that may call GetTape or
    // GetBasketDays can run while it is held.
    std::mutex lock;
    // The key joins place and day. A null tape is stored too, so a day without a listing is not
    // reckoned twice.
    std::unordered_map<std::uint64_t, std::shared_ptr<const Tape>> tapes;
    std::unordered_map<std::uint64_t, std::shared_ptr<const std::vector<BasketDay>>> baskets; // since the first day
};

double WorthOf(const Security& member, const Security& basket)
{
    // The cast comes first, so that the product is taken in floating point and not in integers.
    return static_cast<double>(member.shares) * member.lotSize / basket.divisor;
}

Model::Model(std::uint64_t seed, int tradingDay, int stocksDay, const Model* other)
    : seed_(seed), listing_(seed, tradingDay, stocksDay), memory_(std::make_unique<Memory>())
{
    // Milestones are found by place, so the other model must have the same seed and the same order
    // of listing. If its day is earlier, StartWalk simply steps further from the last milestone.
    if (other) {
        memory_->milestones = other->memory_->milestones;
    } else {
        Memory::Milestones all;
        for (const Security& security : listing_.All()) {
            std::vector<PriceWalk::Place>& own = all.emplace_back();
            // The row stays empty but is still added, which keeps the rows in step with the places
            // of the listing.
            if (security.origin != Origin::Walk) continue;
            for (PriceWalk walk(seed, security); walk.Day() <= tradingDay;
                 walk.StepTo(walk.Day() + Memory::kDaysBetween))
                own.push_back(walk.Where());
        }
        memory_->milestones = std::make_shared<const Memory::Milestones>(std::move(all));
    }
    // These come after the milestones, because any close of a walk needs them.
    AddWarrants();
    AddIndexOptions();
}

Model::~Model() = default;

// The place must be that of a walk, since the rows of all others are empty. With a first milestone
// on day 100, day 400 gives 300 / 128 = 2, the milestone of day 356, and 44 steps remain. Days
// past the last milestone start from that one.
PriceWalk Model::StartWalk(int place, int day) const
{
    const std::vector<PriceWalk::Place>& milestones = (*memory_->milestones)[place];
    const int passed = std::max(day - milestones.front().day, 0) / Memory::kDaysBetween;
    const int stone = std::min(passed, static_cast<int>(milestones.size()) - 1);
    PriceWalk walk(seed_, listing_[place], milestones[stone]);
    walk.StepTo(day);
    return walk;
}

// A few days are summed when they are needed; a long history is kept.
std::shared_ptr<const std::vector<BasketDay>> Model::GetBasketDays(int place, int from, int until, int& first) const
{
    // Shorter spans than this are summed anew on each call, unless the long history is there
    // already.
    constexpr int kFew = 250;
    // The kept history ends at the model's own day, so a later `until` can be neither served from
    // it nor stored.
    const bool isKept = until <= listing_.Day();
    first = from;
    if (isKept) {
        const std::lock_guard guard(memory_->lock);
        const auto known = memory_->baskets.find(listing_[place].key);
        if (known != memory_->baskets.end()) {
            // The history does not begin at `from`, so callers must index with day - first, and
            // `from` may not lie before FirstDay().
            first = FirstDay();
            return known->second;
        }
    }
    if (until - from < kFew || !isKept)
        return std::make_shared<const std::vector<BasketDay>>(SumMembers(listing_[place], from, until));

    first = FirstDay();
    auto days = std::make_shared<const std::vector<BasketDay>>(SumMembers(listing_[place], first, listing_.Day()));
    const std::lock_guard guard(memory_->lock);
    // The sum was made outside the lock, so another thread may have stored its own meanwhile.
    // emplace then keeps that one, and both callers share it.
    return memory_->baskets.emplace(listing_[place].key, std::move(days)).first->second;
}

void Model::ForDays(int place, int from, int until, const Visitor& visitor) const
{
    const Security& security = listing_[place];
    // Days before the listing are cut off silently, and a span left empty shows nothing; this is
    // how GetTape comes to return null.
    from = std::max({from, FirstDay(), security.listedFrom});
    if (security.origin == Origin::Option) until = std::min(until, security.expiry);
    if (from > until) return;
    switch (security.origin) {
    case Origin::Walk: return ForWalkedDays(place, from, until, visitor);
    case Origin::Basket: return ForSummedDays(place, from, until, visitor);
    case Origin::Future:
    case Origin::Option: return ForDerivedDays(place, from, until, visitor);
    case Origin::Average: return ForAveragedDays(place, from, until, visitor);
    }
}

void Model::ForWalkedDays(int place, int from, int until, const Visitor& visitor) const
{
    const Security& security = listing_[place];
    DayMaker maker(seed_, security);
    // Starts a day early because the loop steps before it shows: for days 500 to 502 the walk
    // begins on 499 and its first tape is that of 500.
    for (PriceWalk walk = StartWalk(place, from - 1); walk.Day() < until;) {
        walk.Step();
        const int reference = walk.Reference();
        maker.Begin(walk.Day(), reference, LimitsOf(security, reference));
        maker.Blend(reference, walk.Price(), WeightsOf(seed_, security, walk.Day()));
        maker.Trade(walk.Change());
        visitor.show(maker.tape);
    }
}

void Model::ForSummedDays(int place, int from, int until, const Visitor& visitor) const
{
    DayMaker maker(seed_, listing_[place]);
    int first = 0;
    // May begin before `from`, hence the index by day - first below.
    const auto days = GetBasketDays(place, from, until, first);
    for (int day = from; day <= until; ++day) {
        const BasketDay& sum = (*days)[day - first];
        maker.Begin(day, maker.tape.ladder->Round(sum.before), {});
        maker.Blend(sum.reference, sum.after, sum.weights);
        maker.TradeAmounts(sum.amounts);
        visitor.show(maker.tape);
    }
}

// Works on copies of the securities, as their terms change with each day. The tapes of the
// underlying drive the loop, and each is turned into one of the derivative.
void Model::ForDerivedDays(int place, int from, int until, const Visitor& visitor) const
{
    Security security = listing_[place];
    Security daytime = security.daytime >= 0 ? listing_[security.daytime] : Security();
    const Security& underlying = listing_[security.underlying];
    std::vector<double> prices;
    const auto derive = [&](Security& derivative, const Tape& origin, DayMaker& maker) {
        const int day = ToTradingDay(origin.tradingDate);
        // The reference needs yesterday's terms and the close the terms of today, so the same
        // object is set twice, and the order matters: the valuation below must see it as SetTo
        // leaves it.
        SetBefore(derivative, day);
        const int reference = Valuation(derivative, underlying, day - 1).Rounded(origin.reference);
        SetTo(derivative, day);
        const Valuation valuation(derivative, underlying, day);
        maker.Begin(day, reference, valuation.LimitsFrom(reference, origin.reference));
        // The one vector holds first the course of the underlying and then, after Replace, the
        // prices of the derivative.
        Follow(origin, *maker.tape.hours, maker.MarketWave(), prices);
        valuation.Replace(prices, *maker.tape.hours, origin);
        maker.SetPrices(prices, valuation.Rounded(origin.prices.back()));
        // Trading follows the move of the underlying, not that of the derivative: from 10000 to
        // 10150 is 0.015.
        maker.Trade(static_cast<double>(origin.prices.back()) / origin.reference - 1);
    };
    DayMaker maker(seed_, security), daytimeMaker(seed_, daytime);
    const Visitor show{[&](const Tape& origin) {
        // Must precede derive, which values whatever contract is set. The daytime part then takes
        // over the expiry, so that both value the same contract.
        Roll(security, ToTradingDay(origin.tradingDate));
        derive(security, origin, maker);
        if (security.daytime >= 0) {
            daytime.expiry = security.expiry;
            derive(daytime, origin, daytimeMaker);
            maker.EndWith(daytimeMaker.tape);
        }
        visitor.show(maker.tape);
    }};
    // A single day goes through the store, so that all derivatives of one underlying share its
    // tape. The underlying must have been listed that day. Longer spans pass by the store.
    if (from == until) show.show(*GetTape(security.underlying, from));
    else ForDays(security.underlying, from, until, show);
}

// Begins a day earlier, because each day is compared with the one before.
void Model::ForAveragedDays(int place, int from, int until, const Visitor& visitor) const
{
    const Security& security = listing_[place];
    DayMaker maker(seed_, security);
    // Serves only the first tape made; each later one takes the close before it. If `from` is the
    // first day of the deals, ForDays cuts off the day before, and this price is the reference
    // shown.
    int reference = security.firstPrice;
    ForDays(security.deals, from - 1, until, {[&](const Tape& deals) {
                const int day = ToTradingDay(deals.tradingDate);
                maker.Begin(day, reference, {});
                maker.Average(deals);
                reference = maker.tape.prices.back();
                if (day >= from) visitor.show(maker.tape);
            }});
}

std::shared_ptr<const Tape> Model::GetTape(int place, int day) const
{
    // The day passes through 32 unsigned bits, so that a negative one cannot spill into the place
    // above it.
    const std::uint64_t key = static_cast<std::uint64_t>(place) << 32 | static_cast<std::uint32_t>(day);
    {
        const std::lock_guard guard(memory_->lock);
        const auto known = memory_->tapes.find(key);
        if (known != memory_->tapes.end()) return known->second;
    }
    std::shared_ptr<const Tape> made;
    // Runs without the lock, because a derivative asks GetTape for its underlying from within. Two
    // threads may make the same tape, but from the same seed they make it alike.
    ForDays(place, day, day, {[&](const Tape& tape) { made = std::make_shared<const Tape>(tape); }});
    const std::lock_guard guard(memory_->lock);
    if (memory_->tapes.size() >= Memory::kTapes) memory_->tapes.clear();
    memory_->tapes.emplace(key, made);
    return made;
}

// Builds on a copy of the whole lots' tape, since the stored one is shared. Prices stay close to
// it, while volumes are spread anew.
std::shared_ptr<const Tape> Model::GetOddLots(int place, int day) const
{
    const Security& security = listing_[place];
    const auto lots = GetTape(place, day);
    if (!lots || lots->levelVolume == 0 || security.exchange != kExchTW || security.type != kTypeStock ||
        security.IsWarrant())
        return nullptr;
    auto tape = std::make_shared<Tape>(*lots);
    // A key of its own gives this book other chances than the whole lots have.
    tape->key = Mix(lots->key);
    tape->pace = std::min(lots->pace, 12);
    tape->levelVolume = lots->levelVolume * 20;
    // 5,000 lots in the day become 60,000 shares here.
    const int shares = lots->totals.back() * 12;
    SpreadVolume(Curves::Of(security.hours).volumes[VolumeCurveOf(security, day + 1)], shares, tape->totals);
    // Totals run up through the day, so the slots that end before odd lots begin are set to zero,
    // and the opening moves to the first slot that ends later.
    for (; tape->hours->slots[tape->opening].End() <= daytime::OddLotsBegin; ++tape->opening)
        tape->totals[tape->opening] = 0;

    // They have a book of their own, so now and then they trade a step beside the whole lots; never at a limit.
    for (std::size_t slot = 0; slot < tape->prices.size(); ++slot) {
        int& price = tape->prices[slot];
        const double mood = Share(Mix(~tape->key, slot));
        // By chance 30% of the slots go a step up and 20% a step down; 0 means the price stays. A
        // mood of 0.42 gives a step down.
        const int beside = mood < 0.3 ? tape->ladder->Up(price) : mood < 0.5 ? tape->ladder->Down(price) : 0;
        if (beside > 0 && price != tape->limitUp && price != tape->limitDown) price = beside;
    }
    return tape;
}

std::vector<std::shared_ptr<const Tape>> Model::GetTapes(int place, int from, int until) const
{
    std::vector<std::shared_ptr<const Tape>> tapes;
    // Neither reads nor fills the store, so a long history does not drive out the tapes of single
    // days.
    ForDays(place, from, until, {[&](const Tape& tape) { tapes.push_back(std::make_shared<const Tape>(tape)); }});
    return tapes;
}

std::vector<Model::Day> Model::GetDays(int place, int from, int until) const
{
    std::vector<Day> days;
    ForDays(place, from, until, {[&](const Tape& tape) {
                const Bar bar = tape.GetDayBar();
                // A day without trades leaves a gap, so entries must be matched by date and not by
                // position.
                if (bar.trades > 0) days.push_back({tape.tradingDate, bar, tape.reference});
            }});
    return days;
}

int Model::GetVolume(int place, int day) const
{
    const Security& security = listing_[place];
    // For other walks the volume follows from the day's change alone, which spares making a tape.
    if (security.origin != Origin::Walk || security.dayVolume == 0) {
        const auto tape = GetTape(place, day);
        return tape ? tape->totals.back() : 0;
    }
    PriceWalk walk = StartWalk(place, day - 1);
    walk.Step();
    return VolumeOf(security, day, walk.Change());
}

int Model::GetUsualVolume(int place, int day) const
{
    constexpr int kDays = 10;
    std::int64_t sum = 0;
    // For day 500 the walk starts on 489 and steps before each sum, so days 490 to 499 count and
    // day 500 does not.
    for (PriceWalk walk = StartWalk(place, day - kDays - 1); walk.Day() < day - 1;) {
        walk.Step();
        sum += VolumeOf(listing_[place], walk.Day(), walk.Change());
    }
    return static_cast<int>(sum / kDays);
}

// What is not a basket is taken for a walk, so futures, options and averages may not be asked for
// here.
std::vector<double> Model::GetTurnovers(int place, int from, int until) const
{
    std::vector<double> turnovers;
    const Security& security = listing_[place];
    if (security.origin == Origin::Basket) {
        int first = 0;
        const auto days = GetBasketDays(place, from, until, first);
        for (int day = from; day <= until; ++day) {
            turnovers.push_back((*days)[day - first].GetAmount());
        }
        return turnovers;
    }
    const double unit = AmountUnitOf(security);
    for (PriceWalk walk = StartWalk(place, from - 1); walk.Day() < until;) {
        walk.Step();
        const int day = walk.Day();
        // The average price is a factor on the reference, so the product is in steps of price,
        // which the unit turns into money.
        const double price =
            walk.Reference() *
            GetAveragePrice(security, day, Shape(seed_, day), walk.Change(), WeightsOf(seed_, security, day));
        turnovers.push_back(unit * price * VolumeOf(security, day, walk.Change()));
    }
    return turnovers;
}

std::pair<int, int> Model::GetRange(int place, int from, int until) const
{
    // The extremes start reversed, so the first close replaces both. An empty span returns them as
    // they are, with the lowest above the highest.
    int lowest = std::numeric_limits<int>::max();
    int highest = 0;
    if (listing_[place].origin != Origin::Walk) return {0, lowest}; // never passed
    for (PriceWalk walk = StartWalk(place, from); walk.Day() <= until; walk.Step()) {
        lowest = std::min(lowest, walk.Price());
        highest = std::max(highest, walk.Price());
    }
    return {lowest, highest};
}

// Without the day's tape: a walk's price is known, and the others are reckoned from these.
int Model::GetClose(int place, int day) const
{
    const Security& security = listing_[place];
    if (security.origin == Origin::Walk) return StartWalk(place, day).Price();
    if (security.origin == Origin::Basket) {
        double worth = 0;
        // Each member must be a walk itself, as its price is read straight from its milestones.
        for (const int member : security.members)
            worth += WorthOf(listing_[member], security) * StartWalk(member, day).Price();
        return Ladder::Of(security.ladder).Round(worth);
    }
    if (security.origin == Origin::Average) return GetTape(place, day)->prices.back();
    // Calls itself for the underlying, until it comes to a walk, a basket or an average.
    return Valuation(GetContract(place, day), listing_[security.underlying], day)
        .Rounded(GetClose(security.underlying, day));
}

Security Model::GetContract(int place, int day) const
{
    Security contract = listing_[place];
    // The contract is chosen first, for SetTo only brings the chosen one to the day.
    Roll(contract, day);
    SetTo(contract, day);
    return contract;
}

Dividend Model::GetDividend(int place, int payday) const
{
    const Security& payer = listing_[place];
    if (payer.origin != Origin::Walk) return MakeDividend(payer, payday, 0);
    // What a walk pays is known once it has stepped onto the payday, so it starts on the day
    // before.
    PriceWalk walk = StartWalk(place, payday - 1);
    walk.Step();
    return walk.Paid();
}

std::vector<Dividend> Model::GetDividends(int place, int from, int until) const
{
    std::vector<Dividend> dividends;
    const Security& payer = listing_[place];
    // Asking again from day + 1 passes the payday just added; from the same day it would be found
    // forever.
    for (int day = GetNextPayday(payer, from); day <= until; day = GetNextPayday(payer, day + 1))
        dividends.push_back(GetDividend(place, day));
    return dividends;
}

// A fund saves what its companies pay, until it pays itself. The terms of a warrant follow its stock, so that nobody
// who holds it loses by a dividend.
void Model::Adjust(Security& derivative, int day) const
{
    // Terms hold from termsFrom up to, but not including, termsUntil. Within that span a warrant
    // needs no work, while a fund's ratio still grows daily.
    const bool isFund = IsFund(derivative), isKnown = day >= derivative.termsFrom && day < derivative.termsUntil;
    if (isFund) {
        if (!isKnown) {
            derivative.termsFrom = std::max(GetLatestPayday(derivative, day + 1), FirstDay());
            derivative.termsUntil = GetNextPayday(derivative, day + 1);
        }
        const int days = derivative.termsUntil - 1 - derivative.termsFrom;
        const double yield = MakeDividend(derivative, derivative.termsUntil, 0).GetYield();
        // Grows evenly to firstRatio / (1 - yield) on the eve of the payday, so that the payment
        // brings it back to firstRatio. With a yield of 0.04 it is 1.0208 times firstRatio halfway
        // and 1.0417 times at the end.
        derivative.ratio = derivative.firstRatio * (1 + yield / (1 - yield) * (day - derivative.termsFrom) / days);
    } else if (derivative.IsWarrant() && !isKnown) {
        double kept = 1;
        derivative.termsFrom = derivative.listedFrom;
        derivative.termsUntil = GetNextPayday(listing_[derivative.underlying], day + 1);
        // Reckoned from the first terms each time, so that rounding does not pile up from one
        // dividend to the next.
        for (const Dividend& dividend : GetDividends(derivative.underlying, derivative.listedFrom, day)) {
            kept *= 1 - dividend.GetYield();
            derivative.termsFrom = dividend.day;
        }
        // The ratio rises as the strike falls: after a yield of 0.05, a strike of 10000 becomes
        // 9500 and a ratio of 0.1 becomes 0.1053, and their product stays 1000.
        derivative.ratio = derivative.firstRatio / kept;
        derivative.strike = static_cast<int>(std::lround(derivative.firstStrike * kept));
    }
}

// As its reference price is reckoned: as it was on the day before, but without what is paid on this one.
void Model::SetBefore(Security& derivative, int day) const
{
    SetTo(derivative, day - 1);
    // termsUntil is the next payday. When that is today, the new terms apply already, though the
    // rest stays as on the day before.
    if (derivative.termsUntil == day) Adjust(derivative, day);
}
} // namespace house
