#include "formulas/Band.h"

#include "formulas/Window.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int kMostOfChannel = 5; // bands on each side
constexpr int kMostOfBollinger = 720;

// The closes of the last days: their sum and their standard deviation. It counts in whole numbers, so a price that does
// not move has no deviation at all, whatever it did before.
class MovingSpread
{
public:
    MovingSpread(KBars bars, int days, int from) : bars_(bars), days_(days)
    {
        for (int i = std::max(0, from - days); i < from; ++i)
            Replace(nullptr, &bars_[i]);
    }

    // Moves on to the next bar, which is the one at i.
    double Take(int i)
    {
        Replace(i >= days_ ? &bars_[i - days_] : nullptr, &bars_[i]);
        return static_cast<double>(sum_);
    }

    double GetDeviation() const
    {
        const auto narrow = static_cast<std::int64_t>(spread_); // nearly always enough, and much quicker to convert
        const double spread = spread_ == narrow ? static_cast<double>(narrow) : static_cast<double>(spread_);
        return std::sqrt(spread) * perDay_;
    }

private:
    using Wide = __int128;

    void Replace(const CKBar* oldest, const CKBar* newest)
    {
        const std::int64_t left = oldest ? ToPrice(oldest->GetClose()) : 0;
        const std::int64_t entered = ToPrice(newest->GetClose());
        const std::int64_t change = entered - left;
        spread_ += static_cast<Wide>(change) * (days_ * (entered + left) - 2 * sum_ - change);
        sum_ += change;
    }

    KBars bars_;
    int days_;
    double perDay_ = 1.0 / days_;
    std::int64_t sum_ = 0;
    Wide spread_ = 0; // days times the sum of the squares, less the square of the sum
};

// Lines at fixed distances above and below an average, measured in a unit that changes from bar to bar.
template <class Window, class GetUnit>
bool CalcBands(KBars bars, TAResults results, TAParams params, int from, int to, Window closes, GetUnit getUnit)
{
    const int days = params[0];
    const int bands = params[3];
    if (bands < 0) return false;

    std::vector<double> distances(2 * bands + 1);
    for (int band = 1; band <= bands; ++band) {
        distances[bands - band] = band * params[1] * 0.01;
        distances[bands + band] = band * params[2] * -0.01;
    }

    const int lines = 2 * bands + 1;
    DatedRun run(bars, days, from);
    for (int i = from; i < to; ++i) {
        const double sum = closes.Take(i);
        const int dated = run.Take(i);
        if (dated == 0) continue;
        const double average = dated >= days ? sum / days : kNoReal;
        const double unit = dated >= days ? getUnit(closes, average) : 0;
        const std::span<double> slots = results[i].Resize(lines + 1);
        for (int line = 0; line < lines; ++line)
            slots[line] = average + distances[line] * unit;
        slots[lines] = sum;
    }
    return true;
}
} // namespace

bool CalcMAChannel(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    if (params[0] < 1 || params[3] > kMostOfChannel) return false;
    const auto close = [=](int i) { return Close(bars[i]); };
    const auto getUnit = [](const auto&, double average) { return average; };
    return CalcBands(bars, results, params, from, to, MovingSum(params[0], from, close), getUnit);
}

bool CalcBBand(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    if (params[0] < 1 || params[3] > kMostOfBollinger) return false;
    const auto getUnit = [](const MovingSpread& closes, double) { return closes.GetDeviation(); };
    return CalcBands(bars, results, params, from, to, MovingSpread(bars, params[0], from), getUnit);
}

// The average takes the width in whole thousandths of a percent, and a width that is not there yet as 0.
bool CalcBBandWidth(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    const int smoothing = params[3];
    if (days < 1 || smoothing < 1) return false;

    const auto thousandths = [=](int i) {
        const double width = results[i].GetValue(0);
        return width == kNoReal ? 0 : std::trunc(width * 1000);
    };
    double average = GetLastValue(results, 1, from);
    MovingSpread closes(bars, days, from);
    DatedRun run(bars, days, from);
    for (int i = from; i < to; ++i) {
        const double middle = closes.Take(i) / days;
        const int dated = run.Take(i);
        if (dated == 0) continue;

        double width = kNoReal;
        double place = kNoReal;
        if (dated >= days) {
            const double below = params[2] * 0.01 * closes.GetDeviation();
            const double between = below + params[1] * 0.01 * closes.GetDeviation();
            if (middle != 0) width = between / middle * 100;
            if (between != 0) place = (Close(bars[i]) - middle + below) / between * 100;
        }
        results[i].SetValues(width, average, place);

        if (average != kNoReal) average += (thousandths(i) / 1000 - average) * 2 / (smoothing + 1);
        else if (i >= smoothing - 1) average = MovingSum(smoothing, smoothing, thousandths).Get() / 1000 / smoothing;
        results[i].SetValue(average, 1);
    }
    return true;
}
