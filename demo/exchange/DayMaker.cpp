/*
 * Fills a tape with the prices and running volumes of one day of a security. Begin has to come
 * first: it draws the day's curves into shape_ and sets the date, reference and limits that the
 * later calls read. Trade or TradeAmounts fills the totals, while Blend, SetPrices or Average
 * fills the prices. EndWith joins a finished daytime tape to one that began with the night. The
 * tape is used again for the next day, so whatever these calls leave alone stays as it was.
 */
#include "exchange/DayMaker.h"

#include "clock/Calendar.h"
#include "exchange/Random.h"

#include "RvProxy/RvTypes.h"

#include <cmath>

namespace house
{
namespace
{
constexpr int kIndexPace = 12; // an index is told every five seconds
constexpr int kMostTrades = 20;

// Grows with the square root of the volume and stops at kMostTrades: 16900 gives 1 + 130 / 13 =
// 11, and from 61009 on it is 20.
int PaceOf(int dayVolume) { return std::min(1 + static_cast<int>(std::sqrt(dayVolume) / 13), kMostTrades); }
} // namespace

Weights WeightsOf(std::uint64_t seed, const Security& security, int day)
{
    Weights weights{};
    // Weight 0 draws from the seed and day alone, so all securities share that draw and differ by
    // beta; weight 1 shares its draw within a sector. With a beta of 0 both stay 0.
    if (security.beta != 0) {
        const std::uint64_t sector = Mix(seed, static_cast<std::uint64_t>(security.sector));
        weights[0] = 0.0035 * security.beta * Bell(Mix(seed, Draw::Mixture, day));
        weights[1] = 0.003 * Bell(Mix(sector, Draw::Mixture, day));
    }
    std::uint64_t chance = Mix(security.key, Draw::Mixture, day);
    for (int i = 2; i < kWeights; ++i) {
        weights[i] = 0.25 * security.volatility * Bell(chance);
        chance = Mix(chance);
    }
    return weights;
}

int VolumeCurveOf(const Security& security, int day)
{
    // Drawn from key and day without being stored, so that Trade and GetAveragePrice arrive at the
    // same curve.
    return static_cast<int>(Mix(security.key, Draw::VolumeCurve, day) % Curves::kVolumes);
}

void SpreadVolume(const std::vector<float>& curve, int volume, std::vector<int>& totals)
{
    const float* shares = curve.data();
    int* to = totals.data();
    const auto all = static_cast<float>(volume);
    // The shares are cumulative, so a slot gets the volume traded up to its end: with 1000 in all,
    // a share of 0.25 gives 250. The totals need at least as many slots as the curve.
    for (std::size_t i = 0; i < curve.size(); ++i)
        to[i] = static_cast<int>(all * shares[i]);
    // Rounding down in floats could lose a few lots, so the last slot is set to the exact volume.
    totals.back() = volume;
}

Shape::Shape(std::uint64_t seed, int day)
{
    std::uint64_t chance = Mix(seed, Draw::Form, day);
    ramp = static_cast<int>(chance % Curves::kRamps);
    for (int& wave : waves) {
        chance = Mix(chance);
        wave = static_cast<int>(chance % Curves::kWaves);
    }
}

double GetAveragePrice(const Security& security, int day, const Shape& shape, double change, const Weights& weights)
{
    const Curves& curves = Curves::Of(security.hours);
    const int way = VolumeCurveOf(security, day);
    // The same sum as in Blend, but with one average for a whole curve in place of its slots;
    // limits and price steps play no part. A change of 0.02 on a ramp average of 0.5 adds 0.01.
    double price = 1 + change * curves.rampAverages[shape.ramp][way];
    for (int i = 0; i < kWeights; ++i)
        price += weights[i] * curves.waveAverages[shape.waves[i]][way];
    return price;
}

DayMaker::DayMaker(std::uint64_t seed, const Security& security)
    : seed_(seed), security_(security), curves_(Curves::Of(security.hours)), shape_(seed, 0)
{
    tape.hours = &Hours::Of(security.hours);
    tape.ladder = &Ladder::Of(security.ladder);
    tape.prices.resize(tape.hours->slots.size());
    tape.totals.resize(tape.hours->slots.size());
    away_.resize(tape.hours->slots.size());
    tape.pace = kIndexPace;
}

const std::vector<float>& DayMaker::MarketWave() const { return curves_.waves[shape_.waves[0]]; }

void DayMaker::Begin(int day, int reference, Limits limits)
{
    day_ = day;
    shape_ = Shape(seed_, day);
    tape.tradingDate = TradingDayDate(day);
    tape.key = Mix(security_.key, Draw::Trades, day);
    tape.reference = reference;
    tape.limitUp = limits.up;
    tape.limitDown = limits.down;
}

void DayMaker::Blend(double reference, double close, const Weights& weights)
{
    const std::size_t slots = away_.size();
    float* away = away_.data();
    std::fill_n(away, slots, 0.0f);
    const auto add = [&](const std::vector<float>& curve, double weight) {
        const float* from = curve.data();
        const auto factor = static_cast<float>(weight);
        for (std::size_t i = 0; i < slots; ++i)
            away[i] += factor * from[i];
    };
    add(curves_.ramps[shape_.ramp], close / reference - 1);
    for (int i = 0; i < kWeights; ++i)
        add(curves_.waves[shape_.waves[i]], weights[i]);

    // A limit of 0 means there is none: the price may then double at most, and it stays at 1 or
    // more.
    const int highest = tape.limitUp ? tape.limitUp : static_cast<int>(reference * 2);
    const int lowest = std::max(tape.limitDown, 1);
    int* prices = tape.prices.data();
    for (std::size_t i = 0; i < slots; ++i)
        prices[i] = std::clamp(tape.ladder->Round(reference * (1.0 + away[i])), lowest, highest);
    // The waves need not end at zero, so the close is set directly.
    tape.prices.back() = tape.ladder->Round(close);
}

void DayMaker::SetPrices(const std::vector<double>& prices, int close)
{
    // Unlike in Blend, a limit of 0 is no sign for "none" here, so both limits have to be real
    // prices.
    for (std::size_t i = 0; i < prices.size(); ++i)
        tape.prices[i] = std::clamp(tape.ladder->Round(prices[i]), tape.limitDown, tape.limitUp);
    tape.prices.back() = close;
}

void DayMaker::Average(const Tape& deals)
{
    double amount = 0;
    for (int slot = 0; slot < deals.hours->CountSlots(); ++slot) {
        const SlotPlan plan = deals.PlanSlot(slot);
        // The amount runs on over the slots, as the totals do: 100 lots at 50 and then 300 at 54
        // give 21200 / 400 = 53. Until something is traded, the reference stands in.
        amount += plan.middle * plan.bar.volume;
        const int volume = tape.totals[slot] = deals.totals[slot];
        tape.prices[slot] = volume > 0 ? tape.ladder->Round(amount / volume) : tape.reference;
    }
}

void DayMaker::Trade(double change)
{
    constexpr int kDelay = 6; // slots until a delayed opening
    if (security_.dayVolume == 0) return;
    SpreadVolume(curves_.volumes[VolumeCurveOf(security_, day_)], VolumeOf(security_, day_, change), tape.totals);
    // The totals are cumulative, so what the emptied slots would have traded falls into the first
    // slot after them.
    if (security_.isDelayed) std::fill_n(tape.totals.begin(), kDelay, 0);
    if (security_.type == kTypeIndex) return; // nobody orders it
    tape.pace = PaceOf(security_.dayVolume);
    tape.levelVolume = security_.dayVolume / 80 + 2;
}

void DayMaker::EndWith(const Tape& daytime)
{
    const std::size_t night = tape.prices.size() - daytime.prices.size();
    for (std::size_t slot = 1; slot < daytime.prices.size(); ++slot) { // the first is an auction after the night
        // Slot 0 of the daytime is left out, so the tape keeps its own price and total at the
        // index night. That total is added to the later ones, which keeps them rising across the
        // join. The tape must have at least as many slots as the daytime.
        tape.prices[night + slot] = daytime.prices[slot];
        tape.totals[night + slot] = tape.totals[night] + daytime.totals[slot];
    }
    tape.night = static_cast<int>(night);
    tape.key = daytime.key;
    tape.pace = daytime.pace;
    tape.levelVolume = daytime.levelVolume;
}

void DayMaker::TradeAmounts(const std::array<double, Curves::kVolumes>& amounts)
{
    for (std::size_t i = 0; i < tape.totals.size(); ++i) {
        double total = 0;
        for (int curve = 0; curve < Curves::kVolumes; ++curve)
            total += amounts[curve] * curves_.volumes[curve][i];
        tape.totals[i] = static_cast<int>(total);
    }
}
} // namespace house
