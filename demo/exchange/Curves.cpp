/*
 * Builds the ramps, waves and volume curves of a day for each kind of trading hours, with one
 * value for each slot. Make draws them from keys that depend on the kind alone. It averages the
 * ramps and waves last, because Average weighs them by the finished volume curves. Curves::Of
 * builds all kinds on its first call and afterwards hands out references to them.
 */
#include "exchange/Curves.h"

#include "exchange/Random.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace house
{
namespace
{
constexpr double kOpeningShare = 0.03;
constexpr double kClosingShare = 0.05;
constexpr double kNightShare = 0.2; // of what a minute of the day would see

// Slot 0 gets the gap itself, as the power of 0 is 0, and the last slot gets 1. There must be at
// least two slots, since slots - 1 divides.
std::vector<float> MakeRamp(int slots, std::uint64_t key)
{
    const double gap = Between(Mix(key), 0.1, 0.7);
    const double bend = Between(Mix(key, 1), 0.6, 1.8);
    std::vector<float> ramp;
    for (int i = 0; i < slots; ++i)
        ramp.push_back(static_cast<float>(gap + (1 - gap) * std::pow(static_cast<double>(i) / (slots - 1), bend)));
    return ramp;
}

std::vector<float> MakeWave(int slots, std::uint64_t key)
{
    std::vector<double> walk = {0};
    for (int i = 1; i < slots; ++i)
        walk.push_back(walk.back() + Bell(Mix(key, static_cast<std::uint64_t>(i))));
    const double start = 0.4 * Bell(Mix(key)); // the wave's own part of the gap
    const double scale = 2 / std::sqrt(slots);
    std::vector<float> wave;
    for (int i = 0; i < slots; ++i) {
        const double left = 1 - static_cast<double>(i) / (slots - 1);
        // The end of the walk is taken off in proportion to the slots passed, so the last slot
        // comes to 0. The start fades likewise: it counts fully at slot 0, where the walk is 0.
        wave.push_back(static_cast<float>((walk[i] - walk.back() * (1 - left)) * scale + start * left));
    }
    return wave;
}

// Much after the opening, little at noon, more towards the close.
std::vector<float> MakeVolumes(const Hours& hours, std::uint64_t key)
{
    const int slots = hours.CountSlots();
    // The first and the last part stay 0, as opening and close have fixed shares: the curve begins
    // at 0.03, reaches 0.95 and jumps to 1.
    std::vector<double> parts(slots, 0);
    double sum = 0;
    for (int i = 1; i < slots - 1; ++i) {
        // In milliseconds from five hours before the last slot; what lies before that is negative.
        const int fromDay = hours.slots[i].start - hours.slots[slots - 1].start + 5 * 3'600'000;
        const double daytime = std::clamp(fromDay / (5.0 * 3'600'000), 0.0, 1.0);
        const bool isNight = hours.kind == HoursKind::FuturesWithNight && fromDay < 0;
        // By day this is 2.1 at first, about 0.54 halfway and 1.4 at the end.
        const double usual = isNight ? kNightShare : 0.5 + 1.6 * std::exp(-8 * daytime) + 0.9 * std::pow(daytime, 6);
        parts[i] = usual * std::exp(0.6 * Bell(Mix(key, static_cast<std::uint64_t>(i))));
        sum += parts[i];
    }
    const double minutes = (1 - kOpeningShare - kClosingShare) / sum;
    std::vector<float> volumes;
    double until = kOpeningShare;
    for (int i = 0; i < slots - 1; ++i) {
        until += parts[i] * minutes;
        volumes.push_back(static_cast<float>(until));
    }
    volumes.push_back(1);
    return volumes;
}

// The trades of a minute lie between its ends.
Curves::Averages Average(const std::vector<float>& curve, const auto& volumes)
{
    Curves::Averages averages{};
    for (std::size_t way = 0; way < averages.size(); ++way) {
        const std::vector<float>& until = volumes[way];
        // All weights together make 1, so a curve that is 1 throughout also averages 1.
        averages[way] = curve.front() * until.front() + curve.back() * (1 - until[until.size() - 2]);
        for (std::size_t i = 1; i + 1 < curve.size(); ++i)
            averages[way] += (curve[i - 1] + curve[i]) / 2 * (until[i] - until[i - 1]);
    }
    return averages;
}

Curves Make(HoursKind kind)
{
    const Hours& hours = Hours::Of(kind);
    const std::uint64_t key = Mix(static_cast<std::uint64_t>(kind));
    Curves curves;
    // One count runs through all three loops: ramps get 0 to 7, waves 8 to 71, volumes 72 to 79.
    // Another order or number of curves shifts the keys of those that follow.
    std::uint64_t number = 0;
    for (auto& ramp : curves.ramps)
        ramp = MakeRamp(hours.CountSlots(), Mix(key, number++));
    for (auto& wave : curves.waves)
        wave = MakeWave(hours.CountSlots(), Mix(key, number++));
    for (auto& volumes : curves.volumes)
        volumes = MakeVolumes(hours, Mix(key, number++));
    const auto average = [&curves](const std::vector<float>& curve) { return Average(curve, curves.volumes); };
    std::ranges::transform(curves.ramps, curves.rampAverages.begin(), average);
    std::ranges::transform(curves.waves, curves.waveAverages.begin(), average);
    return curves;
}
} // namespace

const Curves& Curves::Of(HoursKind kind)
{
    static const std::map<HoursKind, Curves> curves = [] {
        std::map<HoursKind, Curves> all;
        for (const Hours& hours : Hours::GetAll())
            all.emplace(hours.kind, Make(hours.kind));
        return all;
    }();
    // Throws for a kind that Hours::GetAll does not list.
    return curves.at(kind);
}
} // namespace house
