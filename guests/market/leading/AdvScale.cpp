/*
 * Calculates the range of values, the top of the volumes and the number of grid lines for the
 * index chart and the indicator chart. Both calculations first count the lines that fit, then take
 * a starting range, widen it by the data and move its ends outwards to whole steps. Percent
 * choices and minute charts leave early with ranges of their own. Nothing is kept between calls;
 * the result depends on the arguments and the choice's settings.
 */
#include "market/leading/AdvScale.h"

#include "chart/ValueScale.h"

#include <algorithm>
#include <cmath>

namespace
{
// The smallest multiple of the step that is at least this large.
double RoundUp(double value, double step) { return std::ceil(value / step) * step; }

// The factors add a margin only when a value breaks out of the range: with high 100 and up 1.0005,
// a value of 101 moves high to 101.0505, while 99.9 leaves it alone.
void Widen(AdvScale& scale, double value, double up, double down)
{
    if (value <= 0) return; // the missing one too
    if (value > scale.high) scale.high = value * up;
    if (value < scale.low) scale.low = value * down;
}

// The ends become as many whole steps away from the middle as hold all that was between them.
void FitAround(AdvScale& scale, double middle, double step)
{
    // The least distance of 1 keeps a step of room above the middle even if no value lies higher.
    // With middle 100, step 4 and data from 99 to 103 the ends become 96 and 104.
    scale.high = middle + RoundUp(std::max(scale.high - middle, 1.0), step);
    scale.low = std::max(middle - RoundUp(middle - scale.low, step), 0.0);
}

double GetStep(double high) { return high > 10'000 ? 5 : 2; }

// Rounds the size of one step, not the top, so that every volume line stands at a round number.
// Three lines make two steps.
void FitVolumes(AdvScale& scale, const std::vector<double>& volumes)
{
    for (const double volume : volumes)
        scale.mostVolume = std::max(scale.mostVolume, volume);
    // Without volumes the range would have no height.
    if (scale.mostVolume <= 0) scale.mostVolume = 1;
    const int steps = std::max(scale.volumeLines - 1, 1);
    scale.mostVolume = steps * GetRoundStep(scale.mostVolume / steps);
}

std::vector<double> GetValues(const AdvLine& line)
{
    std::vector<double> values;
    for (const AdvPoint& point : line)
        values.push_back(point.value);
    return values;
}

// As many percent on both sides of the close before as the farthest value is away.
void FitPercentBand(AdvScale& scale, const AdvSeries& series, double before)
{
    double farthest = 0;
    for (const AdvLine& line : series.lines) {
        for (const AdvPoint& point : line) {
            if (point.value > 0) farthest = std::max(farthest, std::abs(point.value - before) / before * 100);
        }
    }
    scale.percentBand = std::max(static_cast<int>(std::ceil(farthest)), 1);
    const double band = scale.percentBand * before / 100;
    scale.low = before - band;
    scale.high = before + band;
}

// Around all of them, in whole percents. Both sides are even as long as there are none.
void FitShares(AdvScale& scale, const std::vector<AdvRecord>& records)
{
    constexpr double kReach = 0.05;
    scale.low = 45;
    scale.high = 55;
    bool isFirst = true;
    for (const AdvRecord& record : records) {
        for (const double value : record.values) {
            if (value <= 0) continue;
            // The first real value replaces the default range, which would otherwise remain part
            // of the result.
            if (std::exchange(isFirst, false)) scale.low = scale.high = value;
            scale.low = std::min(scale.low, value * (1 - kReach));
            scale.high = std::max(scale.high, value * (1 + kReach));
        }
    }
    scale.low = std::floor(scale.low);
    scale.high = std::min(std::ceil(scale.high), 100.0);
}
} // namespace

// The counts above zero are odd, so one line can stand in the middle with equally many on both
// sides. A height of 100 with text of 14 has 6 rows and gets 5 lines; two rows get one line.
int CountGridLines(int height, int textHeight)
{
    const int rows = height / (textHeight + 2);
    if (rows <= 1) return 0;
    return rows >= 11 ? 11 : rows >= 5 ? 5 : rows >= 3 ? 3 : 1;
}

AdvScale CalcIndexScale(int choice, const AdvSeries& series, int closeBefore, int height, int volumeHeight,
                        int textHeight)
{
    constexpr double kUp = 1.0005, kDown = 0.9995, kUsualReach = 0.02;
    const AdvChoice& of = GetAdvChoice(choice);
    AdvScale scale{.lines = CountGridLines(height, textHeight),
                   .volumeLines = CountGridLines(volumeHeight, textHeight)};
    // The close arrives in hundredths, so 1851230 means 18512.3. Zero stands for an unknown one
    // from here on.
    const double before = closeBefore > 0 ? closeBefore * 0.01 : 0;
    if (of.IsPercent()) {
        scale.high = 100;
        return scale;
    }
    if (of.IsMinuteChart()) {
        scale.reference = before > 0 ? before : 100;
        scale.high = 200;
        if (before > 0) FitPercentBand(scale, series, before);
        FitVolumes(scale, GetValues(series.volumes));
        return scale;
    }

    double middle = 0;
    // The index starts with 2 percent on both sides of the close before, so a quiet day does not
    // look wild. Without that close the range starts as 0 to 200.
    if (choice == kAdvIndex) {
        scale.reference = before > 0 ? before : 100;
        middle = std::floor(before);
        scale.low = middle * (1 - kUsualReach);
        scale.high = before > 0 ? middle * (1 + kUsualReach) : 200;
        FitVolumes(scale, GetValues(series.volumes));
    } else if (const auto first =
                   std::ranges::find_if(series.lines[0], [](const AdvPoint& point) { return point.value > 0; });
               first != series.lines[0].end()) {
        // Starting at the first real value keeps zero out of the range, which would flatten the
        // line.
        scale.low = scale.high = first->value;
    } else {
        scale.high = IsAdvAmount(choice) ? 10'000 : 100;
    }
    for (const AdvPoint& point : series.lines[0])
        Widen(scale, point.value, kUp, kDown);
    // With fewer than two lines there are no gaps to make even, and half would be zero and divide
    // in RoundUp.
    if (scale.lines < 2) return scale;
    const int half = (scale.lines - 1) / 2;
    const double step = GetStep(scale.high) * (scale.high - scale.low > 1000 ? 10 : 1);
    if (choice == kAdvIndex) {
        // A close of 18512.3 gives the middle 18515. With 5 lines, step 5 and no value outside the
        // first range, the ends become 18135 and 18885.
        FitAround(scale, RoundUp(middle, GetStep(scale.high)), half * step);
    } else {
        // Low goes down to a whole step first, then the height becomes a multiple of all gaps
        // together. With 5 lines and step 2, data from 101 to 109.3 gives 100 to 116, four gaps of
        // 4.
        scale.low = std::floor(scale.low / step) * step;
        scale.high = scale.low + RoundUp(std::max(scale.high - scale.low, 1.0), 2 * half * step);
    }
    return scale;
}

AdvScale CalcIndicatorScale(int choice, const std::vector<AdvRecord>& records, const AdvRecord& newest, int closeBefore,
                            int height, int volumeHeight, int textHeight)
{
    constexpr double kUsualReach = 0.0003, kAmountReach = 0.0005;
    const AdvChoice& of = GetAdvChoice(choice);
    AdvScale scale{.lines = CountGridLines(height, textHeight),
                   .volumeLines = CountGridLines(volumeHeight, textHeight)};
    const double now = newest.values[0];
    if (of.IsPercent()) {
        FitShares(scale, records);
        return scale;
    }

    double middle = now > 0 ? now : 0;
    double reach = IsAdvAmount(choice) ? kAmountReach : kUsualReach;
    if (choice == kAdvIndex) {
        // Before the first value of the index the close before serves as the middle, and 100 if
        // that is unknown too.
        if (now <= 0) middle = closeBefore > 0 ? closeBefore * 0.01 : 100;
        scale.reference = middle;
    }
    scale.low = middle * (1 - reach);
    scale.high = middle * (1 + reach);
    // Counts are small whole numbers, for which a reach in fractions of a percent would show
    // nothing: 50 gives 45 to 55, 5 gives 4 to 6, and 0 gives 0 to 1.
    if (IsAdvCount(choice)) {
        scale.low = middle >= 10 ? middle * 0.9 : std::max(middle - 1, 0.0);
        scale.high = middle >= 10 ? middle * 1.1 : middle + 1;
    }
    std::vector<double> volumes;
    for (const AdvRecord& record : records) {
        // The first number of a record is the value; the second is a volume only if the choice has
        // volumes.
        Widen(scale, record.values[0], 1 + kUsualReach, 1 - kUsualReach);
        if (of.HasVolumes()) volumes.push_back(record.values[1]);
    }
    if (of.HasVolumes()) FitVolumes(scale, volumes);
    scale.low = std::floor(scale.low);
    scale.high = std::ceil(scale.high);
    if (scale.lines < 2) return scale;
    // The division is done in integers before the result becomes a double; 5 lines give 2.
    const double step = GetStep(scale.high), half = (scale.lines - 1) / 2;
    const double center = RoundUp(std::floor(middle), step);
    FitAround(scale, center, half * step * (scale.high - scale.low > 1000 ? 10 : 1));
    if (choice == kAdvIndex) { // the newest value of the index stays in the middle
        // The ends may be unequally far away after fitting. With center 18515, low 18495 and high
        // 18525 the farther distance is 20, so high moves to 18535.
        const double farther = std::max(center - scale.low, scale.high - center);
        scale.low = center - farther;
        scale.high = center + farther;
    }
    return scale;
}
