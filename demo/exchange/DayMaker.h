// Makes the tapes of a security, one day after the other, out of the curves that are in play on a day.
#pragma once

#include "exchange/Curves.h"
#include "exchange/Tape.h"
#include "exchange/Walk.h"

namespace house
{
// How much of each curve a price follows: that of the market, that of its sector, and others that each security
// mixes its own way. All securities share a day's curves, so the weights of an index are those of its members.
constexpr int kWeights = 6;
using Weights = std::array<double, kWeights>;
Weights WeightsOf(std::uint64_t seed, const Security& security, int day);

// Which of the volume curves a security follows on a day.
int VolumeCurveOf(const Security& security, int day);

// Which curves are in play on a day, for all securities.
struct Shape {
    Shape(std::uint64_t seed, int day);
    int ramp;
    std::array<int, kWeights> waves;
};

// What a day's volume was paid on average, for a reference of 1.
double GetAveragePrice(const Security& security, int day, const Shape& shape, double change, const Weights& weights);

class DayMaker
{
public:
    DayMaker(std::uint64_t seed, const Security& security);

    Tape tape;

    void Begin(int day, int reference, Limits limits);
    // From the reference to a close; the way there follows the curves. The exact reference of an index lies between
    // two prices.
    void Blend(double reference, double close, const Weights& weights);
    // The price at the end of each slot.
    void SetPrices(const std::vector<double>& prices, int close);
    void Average(const Tape& deals); // those until then, by their volumes
    void Trade(double change);
    void TradeAmounts(const std::array<double, Curves::kVolumes>& amounts); // of an index, by volume curve
    void EndWith(const Tape& daytime);                                      // after the night
    const std::vector<float>& MarketWave() const;

private:
    std::uint64_t seed_;
    const Security& security_;
    const Curves& curves_;
    int day_ = 0;
    Shape shape_;
    std::vector<float> away_;
};

// Fills the totals of a day's slots along a volume curve.
void SpreadVolume(const std::vector<float>& curve, int volume, std::vector<int>& totals);
} // namespace house
