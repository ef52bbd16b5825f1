/*
 * Reckons prices and volumes from a seed instead of reading them from a store. Stocks and rates
 * walk from close to close, indices sum up their members, and futures and options are valued from
 * the tape of their underlying. ForDays chooses among these ways, fills one tape for each day and
 * shows it to a visitor, and most questions are answered through it. Memory keeps milestones of
 * the walks, recent tapes and long index histories. The constructor sets the milestones first,
 * since the contracts it adds afterwards ask for earlier closes.
 */
#include "market/Model.h"

#include "clock/Calendar.h"
#include "market/Curves.h"
#include "market/Random.h"

#include "RvProxy/RvTypes.h"

#include <cmath>
#include <functional>
#include <limits>
#include <mutex>
#include <numbers>

namespace house
{
namespace
{
constexpr int kWaves = 6; // of the market, of the sector, and those that each security mixes its own way
using Weights = std::array<double, kWaves>;

// Which curves are in play on a day. All share them, so the curve of an index is the sum of its members' curves.
struct DayShape {
    int ramp;
    std::array<int, kWaves> waves;
};

// Takes no security, which is what makes the shape common to all of them. The millions added to
// the day, here and below, give each use of chance its own range of keys.
DayShape ShapeOf(std::uint64_t seed, int day)
{
    std::uint64_t chance = Mix(seed, static_cast<std::uint64_t>(day) + 1'000'000);
    DayShape shape{static_cast<int>(chance % Curves::kRamps), {}};
    for (int& wave : shape.waves) {
        chance = Mix(chance);
        wave = static_cast<int>(chance % Curves::kWaves);
    }
    return shape;
}

// The market's draw depends on seed and day only, and the sector's on the sector too, so related
// stocks swing together. A security with a beta of 0 has just its own four waves.
Weights WeightsOf(std::uint64_t seed, const Security& security, int day)
{
    const auto key = static_cast<std::uint64_t>(day);
    Weights weights{};
    if (security.beta != 0) {
        weights[0] = 0.0035 * security.beta * Bell(Mix(seed, key + 2'000'000));
        weights[1] = 0.003 * Bell(Mix(seed + static_cast<std::uint64_t>(security.sector), key + 3'000'000));
    }
    std::uint64_t chance = Mix(security.key, key + 4'000'000);
    for (int i = 2; i < kWaves; ++i) {
        weights[i] = 0.25 * security.volatility * Bell(chance);
        chance = Mix(chance);
    }
    return weights;
}

// How far the price is from yesterday's, as a share of it, at the end of each slot.
void Blend(const Curves& curves, const DayShape& shape, double change, const Weights& weights, std::vector<float>& away)
{
    // All curves of one set of hours need this same length, as they are read without a check.
    const std::size_t slots = curves.ramps[0].size();
    away.resize(slots);
    float* to = away.data();
    const auto add = [&](const std::vector<float>& curve, double weight) {
        const float* from = curve.data();
        const auto factor = static_cast<float>(weight);
        for (std::size_t i = 0; i < slots; ++i)
            to[i] += factor * from[i];
    };
    std::fill_n(to, slots, 0.0f);
    add(curves.ramps[shape.ramp], change);
    for (int i = 0; i < kWaves; ++i)
        add(curves.waves[shape.waves[i]], weights[i]);
}

// The curve holds the share of the day's volume that is done by the end of each slot, so totals
// run on: 1000 lots and a share of 0.25 give 250. The last total is set outright, so no lot is
// lost in rounding.
void SpreadVolume(const std::vector<float>& curve, int volume, int* totals)
{
    const float* shares = curve.data();
    const auto all = static_cast<float>(volume);
    for (std::size_t i = 0; i + 1 < curve.size(); ++i)
        totals[i] = static_cast<int>(all * shares[i]);
    totals[curve.size() - 1] = volume;
}

// SumMembers groups the members' amounts by this same choice, so an index trades at the pace of
// its stocks.
int VolumeCurveOf(const Security& security, int day)
{
    return static_cast<int>(Mix(security.key, static_cast<std::uint64_t>(day) + 5'000'000) % Curves::kVolumes);
}

int VolumeOf(const Security& security, int day, double change)
{
    if (security.haltedFrom && day >= security.haltedFrom) return 0;
    const double mood = 1 + 0.28 * Bell(Mix(security.key, static_cast<std::uint64_t>(day) + 6'000'000));
    // Volume grows with the size of the move, up or down: one of 5 percent makes it 1.6 times as
    // large. The 1 in front means that a stock which is not halted trades something each day.
    return 1 + static_cast<int>(security.dayVolume * mood * mood * (1 + 12 * std::abs(change)));
}

// 9:10 in the morning, in milliseconds of the day.
constexpr int kOddLotsBegin = (9 * 60 + 10) * 60'000;

// A day volume of 2500 has the root 50 and gives a pace of 4. The pace stops at 20.
int PaceOf(int dayVolume) { return std::min(1 + static_cast<int>(std::sqrt(dayVolume) / 13), 20); }

// An up of 0 stands for no limits at all.
struct Limits {
    int up = 0;
    int down = 0;
};

// Ten percent from yesterday's price.
Limits TenPercent(const Ladder& ladder, int reference)
{
    // Reckoned in 64 bits, as eleven times the price may not fit an int.
    const auto share = [&](std::int64_t tenths) { return static_cast<int>((reference * tenths) / 10); };
    // Both limits are rounded inwards, so neither is more than ten percent away. For 1005 the
    // upper share is 1105; the lower one is 904 with a remainder and becomes 905, before the
    // ladder rounds them.
    const auto remainder = reference * 9LL % 10;
    return {ladder.RoundDown(share(11)), ladder.RoundUp(share(9) + (remainder ? 1 : 0))};
}

bool HasLimits(const Security& security)
{
    return security.exchange == kExchTW && security.type == kTypeStock && security.origin == Origin::Walk;
}

double NormalShare(double x) { return 0.5 * std::erfc(-x / std::numbers::sqrt2); }

constexpr double kYear = 250; // trading days

// Black and Scholes without interest.
double OptionValue(double price, double strike, double years, double volatility, bool isCall)
{
    // Price, strike and years have to be above 0 for the logarithm and the division. Valuation
    // adds half a day to the years for this.
    const double deviation = volatility * std::sqrt(years);
    const double d = std::log(price / strike) / deviation + deviation / 2;
    const double call = price * NormalShare(d) - strike * NormalShare(d - deviation);
    // The put follows from the call: a call of 30 at a price of 100 and a strike of 120 makes a
    // put of 50. Rounding could leave a tiny negative value, which becomes 0.
    return std::max(isCall ? call : call - price + strike, 0.0);
}

// Ten to the power of to minus from: 0 to 2 gives 100, and 2 to 0 gives 0.01.
constexpr double Unit(int from, int to)
{
    double unit = 1;
    for (; from < to; ++from)
        unit *= 10;
    for (; from > to; --from)
        unit /= 10;
    return unit;
}

// What a derivative is worth at a price of its underlying, in its own decimals.
class Valuation
{
public:
    // The unit turns the underlying's decimals into the derivative's own and takes in the ratio. A
    // stock's volatility of 0.02 becomes 0.40 for a year. Carry is 1 for a contract number of 0
    // and strays a little more with each further one.
    Valuation(const Security& security, const Security& underlying, int day)
        : ladder_(Ladder::Of(security.ladder)), security_(security),
          unit_(Unit(Ladder::Of(underlying.ladder).Decimals(), ladder_.Decimals()) * security.ratio),
          years_((std::max(security.expiry - day, 0) + 0.5) / kYear),
          volatility_(underlying.origin == Origin::Basket ? 0.16 : 0.12 + underlying.volatility * 14),
          carry_(1 + security.contract * 0.0006 * Bell(Mix(security.key, static_cast<std::uint64_t>(day))))
    {
    }

    double At(double price) const
    {
        if (security_.origin == Origin::Future) return price * carry_ * unit_;
        return OptionValue(price, security_.strike, years_, volatility_, security_.isCall) * unit_;
    }
    int Rounded(double price) const { return ladder_.Round(At(price)); }
    double Unit() const { return unit_; }

private:
    // The getter above hides the function of the namespace, so the constructor needs this one to
    // call it by its name.
    static constexpr double Unit(int from, int to) { return house::Unit(from, to); }

    // Has to stand before unit_: members are set up in this order, and the unit asks the ladder
    // for its decimals.
    const Ladder& ladder_;
    const Security& security_;
    double unit_;
    double years_;
    double volatility_;
    double carry_;
};

// The underlying's price at the end of each slot of a derivative. Before the underlying opens its derivatives feel
// their way to the opening price.
void Follow(const Tape& underlying, const Hours& own, const std::vector<float>& wave, std::vector<double>& prices)
{
    const int slots = own.CountSlots();
    prices.resize(slots);
    // Hours are shared objects, so the same address means the same slots and the prices can be
    // taken over as they are.
    if (underlying.hours == &own) {
        std::copy(underlying.prices.begin(), underlying.prices.end(), prices.begin());
        return;
    }
    const int opens = underlying.hours->slots.front().start;
    const int from = own.slots.front().start;
    int at = 0;
    for (int i = 0; i < slots; ++i) {
        const int moment = own.slots[i].End();
        if (moment < opens) {
            // How much of the opening price has been found out. For own hours from 8:45 and an
            // opening at 9:00 it is about 0.47 at 8:50. It nears 1 towards the opening while the
            // noise fades.
            const double known = 0.2 + 0.8 * (moment - from) / (opens - from);
            prices[i] = underlying.reference + (underlying.prices[0] - underlying.reference) * known +
                        underlying.reference * 0.002 * wave[i] * (1 - known);
            continue;
        }
        // Stops at the last slot of the underlying that has ended by this moment. Both run forward
        // in time, so the search never has to go back. After the underlying's close its last price
        // stays in use.
        while (at + 1 < underlying.hours->CountSlots() && underlying.hours->slots[at + 1].End() <= moment)
            ++at;
        prices[i] = underlying.prices[at] * (1 + 0.0002 * wave[i]);
    }
    // Without noise, so the derivative ends on the underlying's close itself.
    prices[slots - 1] = underlying.prices.back();
}
} // namespace

struct Model::Visitor {
    // The tape is used again for the next day, so whoever wants to keep it has to copy it.
    std::function<void(Tape&)> show;
};

// A price of its own, from one day's close to the next.
struct Model::PriceWalk {
    std::uint64_t seed;
    const Security* security;
    const Ladder* ladder;
    int day;
    // The close of that day, in the ladder's decimals.
    int price;

    void Step()
    {
        // The day moves on even when trading is halted and the price stands still. Loops that wait
        // for a certain day would not end otherwise.
        ++day;
        if (security->haltedFrom && day >= security->haltedFrom) return;
        const auto key = static_cast<std::uint64_t>(day);
        const std::uint64_t own = Mix(security->key, key);
        double change = security->volatility * Bell(own);
        if (security->beta != 0) {
            // The 1 added to the sector keeps sector 0 from drawing the same chance as the whole
            // market.
            change += 0.0075 * security->beta * Bell(Mix(seed, key)) +
                      0.004 * Bell(Mix(seed + static_cast<std::uint64_t>(security->sector) + 1, key));
            // Happens on one day in 256 on average, and the next bit decides between up and down.
            if ((own & 0xFF) == 0) change += own & 0x100 ? 0.1 : -0.1; // great news
        }
        // Prices may stray, but not to nothing and not to the skies.
        const double home = security->firstPrice * (1 + (security->beta != 0 ? 0.0003 * (day - FirstDay()) : 0));
        // A weak pull towards home. At twice the home price it is -0.002, at half of it +0.002,
        // and it stays below 0.004 either way.
        change += 0.004 * (home - price) / std::max<double>(home, price);

        const int next = ladder->Round(price * (1 + std::clamp(change, -0.2, 0.2)));
        // Most moves are smaller than a twelfth, and these are spared the reckoning of limits.
        const bool isFar = std::abs(next - price) > price / 12;
        if (isFar && HasLimits(*security)) {
            const Limits limits = TenPercent(*ladder, price);
            price = std::clamp(next, limits.down, limits.up);
        } else {
            price = next;
        }
    }
};

// What an index is made of on a day: the worth of its members and the mixture of their curves.
struct Model::BasketDay {
    // The index at the closes of the day before, already divided by the divisor.
    double before = 0;
    double after = 0;
    // Each member counts with its worth here; ForDays divides by before to get the mean.
    Weights weights{};
    // Turnover by volume curve, so that a slot's total needs one product for each curve and not
    // for each member.
    std::array<double, Curves::kVolumes> amounts{};
};

// A few prices of each walk, from which the days between are reckoned, and the tapes that were asked for last.
struct Model::Memory {
    // A smaller number means shorter walks to a day but more prices to keep.
    static constexpr int kDays = 128;
    static constexpr std::size_t kTapes = 3000;

    // Filled for walks only and not changed after the constructor, so it is read without the lock.
    std::vector<std::vector<int>> milestones; // by place in the listing

    // Guards the two maps below.
    std::mutex lock;
    std::unordered_map<std::uint64_t, std::shared_ptr<const Tape>> tapes;
    std::unordered_map<int, std::shared_ptr<const std::vector<BasketDay>>> baskets; // since the first day
};

Model::Model(std::uint64_t seed, int tradingDay)
    : seed_(seed), listing_(seed, tradingDay), memory_(std::make_unique<Memory>())
{
    memory_->milestones.resize(listing_.All().size());
    for (int place = 0; place < std::ssize(listing_.All()); ++place) {
        if (listing_[place].origin != Origin::Walk) continue;
        for (PriceWalk walk = FirstWalk(place); walk.day <= tradingDay; walk.Step()) {
            // The first milestone is the price on the day before the first, and each further one
            // lies 128 days later.
            if ((walk.day - FirstDay() + 1) % Memory::kDays == 0) memory_->milestones[place].push_back(walk.price);
        }
    }
    AddWarrants();
    AddIndexOptions();
}

Model::~Model() = default;

// Stands on the day before the first.
Model::PriceWalk Model::FirstWalk(int place) const
{
    const Security& security = listing_[place];
    const Ladder& ladder = Ladder::Of(security.ladder);
    return {seed_, &security, &ladder, FirstDay() - 1, ladder.Round(security.firstPrice)};
}

Model::PriceWalk Model::StartWalk(int place, int day) const
{
    const std::vector<int>& milestones = memory_->milestones[place];
    PriceWalk walk = FirstWalk(place);
    // For a day 300 days after the start this takes milestone 2, at 256 days, and leaves 44 steps.
    // A day before the start ends up at the start.
    const int passed = std::max(day - walk.day, 0) / Memory::kDays;
    const int stone = std::min(passed, static_cast<int>(milestones.size()) - 1);
    walk.day += stone * Memory::kDays;
    walk.price = milestones[stone];
    while (walk.day < day)
        walk.Step();
    return walk;
}

// Element 0 is the day from, so until must not lie before it. Each member is walked once through
// all the days, which is cheaper than finding its place anew for each day.
std::vector<Model::BasketDay> Model::SumMembers(const Security& basket, int from, int until) const
{
    std::vector<BasketDay> days(until - from + 1);
    for (const int place : basket.members) {
        const Security& member = listing_[place];
        // What one unit of the member's price adds to the index.
        const double worth = static_cast<double>(member.shares) * member.lotSize / basket.divisor;
        // Turns price times lots into money in ten thousands. With lots of 1000 shares and two
        // decimals it is 0.001, so 200 lots at 5000, which is 50.00, make 1000.
        const double amount = member.lotSize / Unit(0, Ladder::Of(member.ladder).Decimals()) / 10'000;
        // Begins a day early, as the first step leads to the day from and needs the close before
        // it.
        PriceWalk walk = StartWalk(place, from - 1);
        for (BasketDay& day : days) {
            const int before = walk.price;
            walk.Step();
            day.before += worth * before;
            day.after += worth * walk.price;
            const Weights weights = WeightsOf(seed_, member, walk.day);
            for (int i = 0; i < kWaves; ++i)
                day.weights[i] += worth * before * weights[i];
            day.amounts[VolumeCurveOf(member, walk.day)] +=
                amount * walk.price * VolumeOf(member, walk.day, static_cast<double>(walk.price) / before - 1);
        }
    }
    return days;
}

// One day is summed when it is needed; a long history is kept.
std::shared_ptr<const std::vector<Model::BasketDay>> Model::GetBasketDays(int place, int from, int until,
                                                                          int& first) const
{
    // Tells the caller which day element 0 stands for: the start of the range, or the first day of
    // all for a kept history.
    first = from;
    {
        const std::lock_guard guard(memory_->lock);
        const auto known = memory_->baskets.find(place);
        // A kept history ends on the listing's day, so later days have to be summed anew.
        if (known != memory_->baskets.end() && until <= listing_.Day()) {
            first = FirstDay();
            return known->second;
        }
    }
    constexpr int kShort = 250;
    if (until - from < kShort || until > listing_.Day())
        return std::make_shared<const std::vector<BasketDay>>(SumMembers(listing_[place], from, until));

    first = FirstDay();
    // The lock is not held while this long sum runs. If two threads do it at once, the one that is
    // kept first serves both.
    auto days = std::make_shared<const std::vector<BasketDay>>(SumMembers(listing_[place], first, listing_.Day()));
    const std::lock_guard guard(memory_->lock);
    return memory_->baskets.emplace(place, std::move(days)).first->second;
}

// Shows the visitor one tape for each day, in order. The range is first cut to the days on which
// the security exists; if none are left the visitor is not called, and that is how GetTape comes
// to return null.
void Model::ForDays(int place, int from, int until, const Visitor& visitor) const
{
    const Security& security = listing_[place];
    const Ladder& ladder = Ladder::Of(security.ladder);
    const Hours& hours = Hours::Of(security.hours);
    const Curves& curves = Curves::Of(security.hours);
    const int slots = hours.CountSlots();
    from = std::max({from, FirstDay(), security.listedFrom});
    // Only options end at their expiry here. A future is not cut off.
    if (security.expiry && security.origin == Origin::Option) until = std::min(until, security.expiry);
    if (from > until) return;

    Tape tape;
    tape.hours = &hours;
    tape.ladder = &ladder;
    tape.prices.resize(slots);
    tape.totals.resize(slots);
    std::vector<float> away;
    // Each day has a key of its own, and the reference is the close of the day before.
    const auto begin = [&](int day, int reference) {
        tape.tradingDate = TradingDayDate(day);
        tape.key = Mix(security.key, static_cast<std::uint64_t>(day) + 7'000'000);
        tape.reference = reference;
    };
    const auto trade = [&](int day, double change) {
        const int volume = VolumeOf(security, day, change);
        SpreadVolume(curves.volumes[VolumeCurveOf(security, day)], volume, tape.totals.data());
        tape.pace = PaceOf(security.dayVolume);
        tape.levelVolume = security.dayVolume / 80 + 2;
    };

    if (security.origin == Origin::Walk) {
        // A security without volume keeps totals of 0 and gets a fixed pace.
        const bool isRate = security.dayVolume == 0;
        for (PriceWalk walk = StartWalk(place, from - 1); walk.day < until;) {
            const int reference = walk.price;
            walk.Step();
            begin(walk.day, reference);
            const Limits limits = HasLimits(security) ? TenPercent(ladder, reference) : Limits{};
            tape.limitUp = limits.up;
            tape.limitDown = limits.down;
            const double change = static_cast<double>(walk.price) / reference - 1;
            Blend(curves, ShapeOf(seed_, walk.day), change, WeightsOf(seed_, security, walk.day), away);
            // Where there are no limits, the price of a slot still stays between 1 and twice the
            // reference.
            const int highest = limits.up ? limits.up : reference * 2;
            const int lowest = std::max(limits.down, 1);
            for (int i = 0; i < slots; ++i)
                tape.prices.data()[i] = std::clamp(ladder.Round(reference * (1.0 + away.data()[i])), lowest, highest);
            // The walk's own close replaces the blended one, so that the next day's reference
            // agrees with it.
            tape.prices.back() = walk.price;
            if (isRate) tape.pace = 12;
            else trade(walk.day, change);
            // With no volume done by the end of the sixth slot, trading sets in only after it.
            if (security.isDelayed) std::fill_n(tape.totals.begin(), 6, 0);
            visitor.show(tape);
        }
        return;
    }

    if (security.origin == Origin::Basket) {
        int first = 0;
        const auto days = GetBasketDays(place, from, until, first);
        tape.pace = 12;
        for (int day = from; day <= until; ++day) {
            const BasketDay& sum = (*days)[day - first];
            begin(day, ladder.Round(sum.before));
            Weights weights = sum.weights;
            // Makes the sums a mean by worth. The index then swings as its members do together,
            // since they share the day's curves.
            for (double& weight : weights)
                weight /= sum.before;
            Blend(curves, ShapeOf(seed_, day), sum.after / sum.before - 1, weights, away);
            for (int i = 0; i < slots; ++i) {
                tape.prices[i] = ladder.Round(sum.before * (1.0 + away[i]));
                double total = 0;
                for (int k = 0; k < Curves::kVolumes; ++k)
                    total += sum.amounts[k] * curves.volumes[k][i];
                tape.totals[i] = static_cast<int>(total);
            }
            tape.prices.back() = ladder.Round(sum.after);
            visitor.show(tape);
        }
        return;
    }

    const Security& underlying = listing_[security.underlying];
    std::vector<double> followed;
    const auto follow = [&](const Tape& under) {
        const int day = ToTradingDay(under.tradingDate);
        // Valued with the time left on the day before, so the reference matches what the contract
        // closed at then.
        const Valuation before(security, underlying, day - 1);
        const Valuation now(security, underlying, day);
        begin(day, before.Rounded(under.reference));
        if (security.origin == Origin::Future) {
            const Limits limits = TenPercent(ladder, tape.reference);
            tape.limitUp = limits.up;
            tape.limitDown = limits.down;
        } else {
            // Ten percent of the underlying, not of the contract. For an underlying at 50000 and a
            // unit of 0.15 the reach is 750, so a reference of 900 may move between 150 and 1650.
            const double reach = under.reference * 0.1 * now.Unit();
            tape.limitUp = ladder.Round(tape.reference + reach);
            tape.limitDown = ladder.Round(std::max(tape.reference - reach, 1.0));
        }
        Follow(under, hours, curves.waves[ShapeOf(seed_, day).waves[0]], followed);

        // Between a few prices of the underlying the value runs almost straight.
        constexpr int kPoints = 16;
        const auto [low, high] = std::ranges::minmax(followed);
        // The smallest step keeps a day without any movement from dividing by 0.
        const double step = std::max((high - low) / (kPoints - 1), 1e-6);
        // One value more than the points, because the highest price falls on point 15 and its
        // right neighbour is read as well.
        std::array<double, kPoints + 1> values;
        for (int i = 0; i <= kPoints; ++i)
            values[i] = now.At(low + i * step);
        for (int i = 0; i < slots; ++i) {
            const double point = (followed[i] - low) / step;
            const int left = static_cast<int>(point);
            const double value = values[left] + (values[left + 1] - values[left]) * (point - left);
            tape.prices[i] = std::clamp(ladder.Round(value), tape.limitDown, tape.limitUp);
        }
        // The close is valued directly and not between two points, so it agrees with the next
        // day's reference.
        tape.prices.back() = now.Rounded(under.prices.back());
        trade(day, static_cast<double>(under.prices.back()) / under.reference - 1);
        visitor.show(tape);
    };
    // A single day goes through the kept tapes, so the many contracts on one underlying share its
    // tape. Longer ranges pass through day by day and are not kept.
    if (from == until) follow(*GetTape(security.underlying, from));
    else ForDays(security.underlying, from, until, {[&](Tape& under) { follow(under); }});
}

std::shared_ptr<const Tape> Model::GetTape(int place, int day) const
{
    const std::uint64_t key = static_cast<std::uint64_t>(place) << 32 | static_cast<std::uint32_t>(day);
    {
        // The lock is let go before the tape is made: ForDays comes back here for an underlying,
        // and the mutex cannot be taken twice by one thread.
        const std::lock_guard guard(memory_->lock);
        const auto known = memory_->tapes.find(key);
        if (known != memory_->tapes.end()) return known->second;
    }
    std::shared_ptr<const Tape> made;
    ForDays(place, day, day, {[&](Tape& tape) { made = std::make_shared<const Tape>(tape); }});
    const std::lock_guard guard(memory_->lock);
    // All are dropped at once when the store is full. Tapes that callers still hold live on
    // through their pointers.
    if (memory_->tapes.size() >= Memory::kTapes) memory_->tapes.clear();
    memory_->tapes.emplace(key, made);
    return made;
}

// Odd lots share the prices of the whole lots but have a key and a volume curve of their own, so
// their trades fall differently. Anything but a Taiwanese stock, and any warrant, gets null.
std::shared_ptr<const Tape> Model::GetOddLots(int place, int day) const
{
    const Security& security = listing_[place];
    const auto lots = GetTape(place, day);
    if (!lots || security.exchange != kExchTW || security.type != kTypeStock || security.IsWarrant()) return nullptr;
    auto tape = std::make_shared<Tape>(*lots);
    tape->key = Mix(lots->key);
    tape->pace = std::min(lots->pace, 12);
    tape->levelVolume = lots->levelVolume * 20;
    // Counted in shares: a day of 500 lots gives 6000.
    const int shares = lots->totals.back() * 12;
    SpreadVolume(Curves::Of(security.hours).volumes[VolumeCurveOf(security, day + 1)], shares, tape->totals.data());
    const auto begins = std::ranges::find(tape->hours->slots, kOddLotsBegin, &Slot::End);
    // Clears the slot that ends at 9:10 too, so the hours must have a slot with that end.
    std::fill(tape->totals.begin(), tape->totals.begin() + (begins - tape->hours->slots.begin()) + 1, 0);
    return tape;
}

std::vector<std::shared_ptr<const Tape>> Model::GetTapes(int place, int from, int until) const
{
    std::vector<std::shared_ptr<const Tape>> tapes;
    ForDays(place, from, until, {[&](Tape& tape) { tapes.push_back(std::make_shared<const Tape>(tape)); }});
    return tapes;
}

std::vector<Model::Day> Model::GetDays(int place, int from, int until) const
{
    std::vector<Day> days;
    ForDays(place, from, until, {[&](Tape& tape) {
        const Bar bar = tape.GetDay();
        // Days without a trade, such as those of a halt, are left out.
        if (bar.trades > 0) days.push_back({tape.tradingDate, bar});
    }});
    return days;
}

int Model::GetVolume(int place, int day) const
{
    const Security& security = listing_[place];
    if (security.origin != Origin::Walk || security.dayVolume == 0) {
        const auto tape = GetTape(place, day);
        return tape ? tape->totals.back() : 0;
    }
    // Gives the same number as the last total of the tape, since it uses the same move and
    // VolumeOf, but without making the tape.
    PriceWalk walk = StartWalk(place, day - 1);
    const int before = walk.price;
    walk.Step();
    return VolumeOf(security, day, static_cast<double>(walk.price) / before - 1);
}

// Covers closes only, not the prices within a day, and includes both ends.
std::pair<int, int> Model::GetRange(int place, int from, int until) const
{
    int lowest = std::numeric_limits<int>::max();
    int highest = 0;
    // This range holds every price, so a caller that uses it to rule out days rules out none.
    if (listing_[place].origin != Origin::Walk) return {0, lowest}; // never passed
    for (PriceWalk walk = StartWalk(place, from); walk.day <= until; walk.Step()) {
        lowest = std::min(lowest, walk.price);
        highest = std::max(highest, walk.price);
    }
    return {lowest, highest};
}

// A walk needs no tape for this. Anything else must have been traded on that day.
int Model::GetClose(int place, int day) const
{
    return listing_[place].origin == Origin::Walk ? StartWalk(place, day).price : GetTape(place, day)->prices.back();
}

void Model::AddWarrants()
{
    constexpr int kWarrants = 500;
    constexpr int kLife = 120; // trading days
    constexpr std::array kIssuers = {"晟岳", "和昀", "嶺盛", "凱澄"};

    std::vector<int> busy;
    for (int i = 0; i < static_cast<int>(listing_.All().size()); ++i) {
        const Security& stock = listing_[i];
        // Halted stocks get no warrants, and neither do those that are little traded.
        if (stock.type == kTypeStock && stock.subType == 0 && stock.dayVolume > 2500 && !stock.haltedFrom)
            busy.push_back(i);
    }
    for (int i = 0; i < kWarrants; ++i) {
        const std::uint64_t chance = Mix(seed_, static_cast<std::uint64_t>(i) + 200'000);
        // The warrants go round the busy stocks, of which there must be at least one.
        const int underlying = busy[static_cast<std::size_t>(i) % busy.size()];
        const Security& stock = listing_[underlying];
        const bool isCall = i % 5 != 4;
        Security warrant{.exchange = kExchTW, .type = kTypeStock, .subType = 2, .origin = Origin::Option,
                         .ladder = LadderKind::TaiwanWarrant, .dayVolume = static_cast<int>(Between(chance, 5, 900)),
                         .underlying = underlying, .isCall = isCall};
        // The first call is "030001.TW", and the fifth warrant, a put, is "03005P.TW".
        warrant.id = Format(isCall ? "03%04d.TW" : "03%03dP.TW", i + 1);
        warrant.name = stock.name + kIssuers[i % kIssuers.size()] + (isCall ? "購" : "售") + Format("%02d", i / 50 + 1);
        // Seven days per number spread the listings. On day 1000 the warrant with i of 10 is 110
        // days old: it was listed on day 890 and ends on 1009.
        warrant.listedFrom = listing_.Day() - (listing_.Day() + i * 7) % kLife;
        warrant.expiry = warrant.listedFrom + kLife - 1;
        // The close before the listing stays the same through the warrant's life, and so do the
        // strike and ratio made from it.
        const int price = GetClose(underlying, warrant.listedFrom - 1);
        warrant.strike = Ladder::Of(stock.ladder).Round(price * Between(Mix(chance), 0.85, 1.2));
        warrant.ratio = std::max(std::round(1500.0 / price * 100) / 100, 0.01);
        listing_.Add(std::move(warrant));
    }
}

void Model::AddIndexOptions()
{
    constexpr int kMonths = 3;
    constexpr int kLife = 63; // trading days
    constexpr int kReach = 2000;
    constexpr int kStep = 100;

    const int index = listing_.Find("TXO00.TF");
    // Rounded to the nearest thousand points: 17640 gives 18000.
    const int middle = (GetClose(index, listing_.Day() - 1) / 100 + 500) / 1000 * 1000;
    for (int month = 1; month <= kMonths; ++month) {
        const int expiry = ExpiryOf(month, listing_.Day());
        const int date = TradingDayDate(expiry);
        // 41 strikes, each as a call and a put, make 246 contracts in three months.
        for (int strike = middle - kReach; strike <= middle + kReach; strike += kStep) {
            for (const bool isCall : {true, false}) {
                // A to L are the months of calls and M to X those of puts.
                const char letter = static_cast<char>((isCall ? 'A' : 'M') + date / 100 % 100 - 1);
                // Volume falls with this distance and with the square of the month. In the second
                // month, 500 points away, it is 20 + 3000 * 1600 / 2000, which is 2420.
                const int away = std::abs(strike - middle);
                listing_.Add({.id = Format("TXO%05d", strike) + letter + std::to_string(date / 10000 % 10) + ".TF",
                              .name = Format("臺指%s%02d%s%d", "", date / 100 % 100, isCall ? "買" : "賣", strike),
                              .exchange = kExchTF, .type = kTypeOption, .origin = Origin::Option,
                              .hours = HoursKind::Futures, .ladder = LadderKind::Option,
                              .dayVolume = 20 + 12'000 / month / month * (kReach + 100 - away) / kReach,
                              .underlying = index, .product = "TXO", .strike = strike * 100, .isCall = isCall,
                              .listedFrom = expiry - kLife, .expiry = expiry});
            }
        }
    }
}
} // namespace house
