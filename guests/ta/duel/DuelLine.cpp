/*
 * Matches the bars of two symbols by period instead of by index, since either may lack days the
 * other has. GetClose, GetRatio and GetArea all go through FindBar, and nothing is kept between
 * calls, so each reads the bars as they then are.
 */
#include "ta/duel/DuelLine.h"

#include "kyKUtil/KUtil.h"

std::optional<int> CDuelLine::FindBar(int bar) const
{
    const KBars others = other_.GetBars();
    const CKBar& own = own_.GetBars()[bar];
    const auto fits = [&](int other) {
        if (other < 0 || other >= std::ssize(others)) return false;
        if (own_.HasTimes())
            return others[other].GetDate() == own.GetDate() && others[other].GetTime() == own.GetTime();
        return Freq::IsSamePeriod(own_.GetFrequency(), others[other].GetDate(), own.GetDate());
    };
    // A week may end earlier for one of them.
    const int next = other_.FindBarByDate(own.GetDate(), own.GetTime());
    // If the own week ends on Friday and the other's on Thursday, a search by Friday can give the
    // following week, and the bar before it fits. With next at 0 that is -1, which fits refuses.
    return fits(next) ? std::optional(next) : fits(next - 1) ? std::optional(next - 1) : std::nullopt;
}

double CDuelLine::GetClose(int bar) const
{
    const std::optional<int> other = FindBar(bar);
    return other ? other_.GetUnits().ToPrice(other_.GetBars()[*other].GetClose()) : kNoReal;
}

double CDuelLine::GetRatio(int first, int end) const
{
    struct Range {
        int low = std::numeric_limits<int>::max();
        int high = 0;
        void Take(const CKBar& bar)
        {
            low = std::min(low, bar.GetLow());
            high = std::max(high, bar.GetHigh());
        }
        // An empty range keeps high 0 below low and counts as 1, no spread.
        double GetRatio() const { return high > low && low > 0 ? 1.0 * high / low : 1; }
    } own, other;
    for (int bar = first; bar < end; ++bar) {
        own.Take(own_.GetBars()[bar]);
        if (const std::optional<int> found = FindBar(bar)) other.Take(other_.GetBars()[*found]);
    }
    return std::max(own.GetRatio(), other.GetRatio());
}

CTAPlot::Area CDuelLine::GetArea(const CTAPlot& plot) const
{
    const CTAPlot::Area* const main = plot.FindArea(kMainChart);
    if (!main) return {};
    double low = std::numeric_limits<double>::max();
    double high = 0;
    for (int bar = plot.GetFirst(); bar < plot.GetEnd(); ++bar) {
        const double close = GetClose(bar);
        if (close == kNoReal || close <= 0) continue;
        low = std::min(low, close);
        high = std::max(high, close);
    }
    CTAPlot::Area area = *main;
    if (high == 0 || main->scale.IsEmpty()) {
        area.scale = {};
        return area;
    }
    const bool isLogarithmic = main->isLogarithmic;
    constexpr double kRoom = 1.05;
    // half is the factor from the middle to either edge. An own scale of 10 to 20 gives 1.414;
    // closes of 500 to 550 have their middle at 524.4 and get 370.8 to 741.6. A logarithmic scale
    // holds logarithms, so half of its difference is raised first.
    const double half = isLogarithmic         ? std::exp((main->scale.high - main->scale.low) / 2)
                        : main->scale.low > 0 ? std::sqrt(main->scale.high / main->scale.low)
                                              : std::sqrt(high / low) * kRoom; // a spread may cost nothing
    const double middle = std::sqrt(low * high);
    area.scale.low = isLogarithmic ? std::log(middle / half) : middle / half;
    area.scale.high = isLogarithmic ? std::log(middle * half) : middle * half;
    return area;
}
