// The shapes that a day's prices and volumes are mixed of: a value for each slot of the trading day.
#pragma once

#include "exchange/Hours.h"

namespace house
{
struct Curves {
    static constexpr int kRamps = 8;
    static constexpr int kWaves = 64;
    static constexpr int kVolumes = 8;

    std::array<std::vector<float>, kRamps> ramps;     // from the gap at the opening to 1 at the close
    std::array<std::vector<float>, kWaves> waves;     // wander around 0 and end there
    std::array<std::vector<float>, kVolumes> volumes; // the share traded until the slot's end, at last 1

    // What the first two come to on average, for each way in which a day's volume is spread.
    using Averages = std::array<double, kVolumes>;
    std::array<Averages, kRamps> rampAverages;
    std::array<Averages, kWaves> waveAverages;

    static const Curves& Of(HoursKind kind);
};
} // namespace house
