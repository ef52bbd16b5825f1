/*
 * Builds one row of indicator values for each trading day before today, and daily sums over the
 * options. Running totals come from the daily counts of rising and falling issues by way of
 * SumIssues. The other figures need a whole market day, which GetMarketEnds reckons once and
 * keeps. For days beyond the last few, ListIndexFigures takes the kept figures of one fixed day
 * and has MakeOlderDay scale them, so a long history costs few market days. SumContracts stands
 * apart and derives option volume from the index's change.
 */
#include "exchange/IndexFigures.h"

#include "clock/Calendar.h"
#include "exchange/Breadth.h"
#include "exchange/DailyFigures.h"

#include <mutex>

namespace house
{
namespace
{
using enum TADataType;
using Values = std::array<double, 4>;

// With today at 1000, days 995 to 999 are counted exactly, and 994 already borrows from the fixed
// day.
constexpr int kExactDays = 5;

int FixedDay()
{
    // A date turned into a trading day number, looked up once. It must not lie before the first
    // basket day, since ListIndexFigures uses its distance from there as a position in the vector.
    static const int day = ToTradingDay(20161230);
    return day;
}

int ToExactDay(int day, int today) { return day >= today - kExactDays ? day : FixedDay(); }

// What a day came to is reckoned once: it takes all trades of its market.
template <class Sum>
class Kept
{
public:
    // The lock is held while make runs, so a second caller waits for the result instead of
    // reckoning it again. For the same reason make must not call Get on the same object. The
    // reference stays good after the lock is released, because map entries do not move and none is
    // erased.
    const Sum& Get(std::uint64_t key, int day, const auto& make)
    {
        const std::lock_guard guard(lock_);
        const auto known = sums_.find({key, day});
        return known != sums_.end() ? known->second : sums_.emplace(std::pair(key, day), make()).first->second;
    }

private:
    std::mutex lock_;
    std::map<std::pair<std::uint64_t, int>, Sum> sums_;
};

struct MarketEnds {
    Breadth opening;
    Breadth end;
};

const MarketEnds& GetMarketEnds(const Model& model, int index, int day, bool withWarrants)
{
    static Kept<std::array<MarketEnds, 2>> kept;
    // Both variants are made from one MarketDay, so a later call for the other one finds it ready.
    // The order matters: withWarrants serves as the position, false being 0 and true 1.
    const auto& both = kept.Get(model.GetListing()[index].key, day, [&] {
        const MarketDay market(*model.On(day), index, day);
        return std::array{MarketEnds{market.GetOpening(false), market.GetEnd(false)},
                          MarketEnds{market.GetOpening(true), market.GetEnd(true)}};
    });
    return both[withWarrants];
}

// An empty result means that the type is not made from market days; ListIndexFigures also calls
// this with empty figures just to learn that. Places of Values that a type does not fill are zero.
std::optional<Values> MakeFigure(TADataType type, const Breadth& opening, const Breadth& day)
{
    const auto each = [](double volume, int count) { return count > 0 ? volume / count : 0; };
    switch (type) {
    case InOut: return Values{day.innerAmount, day.outerAmount};
    case AvgInOut: {
        // The average trade is split by amounts so that both parts average to it again: 600 lots
        // in 100 trades make 6, and amounts of 40 and 60 give 4.8 and 7.2.
        const double all = day.innerAmount + day.outerAmount, trade = each(day.volume, day.trades);
        return Values{2 * trade * day.innerAmount / all, 2 * trade * day.outerAmount / all};
    }
    case OpenBidAsk: return Values{1.0 * opening.bidOrderVolume, 1.0 * opening.askOrderVolume};
    case BidAsk: return Values{1.0 * day.bidOrderVolume, 1.0 * day.askOrderVolume};
    case AvgBidAsk: return Values{each(day.bidOrderVolume, day.bidOrders), each(day.askOrderVolume, day.askOrders)};
    case AvgTrade: return Values{each(day.volume, day.trades)};
    case TradeCount: return Values{1.0 * day.trades};
    case Issues: return Values{1.0 * day.rising, 1.0 * day.falling, day.risingAmount, day.fallingAmount};
    case LimitIssues: return Values{1.0 * day.atLimitUp, 1.0 * day.atLimitDown};
    case IssueVolumes: return Values{day.risingAmount, day.fallingAmount};
    default: return {};
    }
}

// The added 1 and 2 keep the share strictly between 0 and 1 and avoid a division by zero: no
// issues at all give 0.5, and 3 rising against 1 falling give 4/6.
double GetRisingShare(const BasketDay& day) { return (day.rising + 1.0) / (day.rising + day.falling + 2); }

// Numbers of trades and orders hang on the issues alone, and stay.
Breadth MakeOlderDay(Breadth known, const BasketDay& fixed, const BasketDay& day)
{
    const double lots = day.volume / fixed.volume, amount = day.GetAmount() / fixed.GetAmount();
    for (const auto member : {&Breadth::volume, &Breadth::bidOrderVolume, &Breadth::askOrderVolume})
        known.*member = Whole(known.*member * lots);
    // Only the total is scaled from the fixed day; its split is made anew. The outer part runs
    // from 40 to 60 percent with the share of rising issues, and is half at a share of 0.5.
    const double traded = (known.innerAmount + known.outerAmount) * amount, share = GetRisingShare(day);
    known.outerAmount = traded * (0.4 + 0.2 * share);
    known.innerAmount = traded - known.outerAmount;

    // Warrants follow their stocks, but for the puts.
    const int warrants = std::max(known.rising + known.falling - fixed.rising - fixed.falling, 0);
    // At a share of 0.75, 65 of 100 warrants rise and the other 35 fall.
    const int rising = Whole(warrants * (0.2 + 0.6 * share));
    // The fixed day's counts may be overwritten only now, as the number of warrants was taken from
    // them above.
    known.rising = day.rising + rising;
    known.falling = day.falling + warrants - rising;
    known.atLimitUp = day.atLimitUp;
    known.atLimitDown = day.atLimitDown;
    known.risingAmount = day.risingAmount;
    known.fallingAmount = day.fallingAmount;
    return known;
}

// Those that go on from day to day hang on closes alone, without warrants, so that none of them moves later.
std::vector<double> SumIssues(TADataType type, const std::vector<BasketDay>& days, int span)
{
    // Holds one value per day, in the order of days, so the caller finds a day by its distance
    // from the first.
    std::vector<double> sums;
    double rising = 0, falling = 0;
    for (int i = 0; i < std::ssize(days); ++i) {
        rising += days[i].rising;
        falling += days[i].falling;
        // This type looks at each day alone, so neither the running sums nor the span touch it.
        if (type == ABI) {
            sums.push_back(std::abs(days[i].rising - days[i].falling));
            continue;
        }
        // Keeps the sums to the last span days: with a span of 10, day 0 leaves when day 10 comes
        // in. ADL has no window and goes on from the first day.
        if (type != ADL && i >= span) {
            rising -= days[i - span].rising;
            falling -= days[i - span].falling;
        }
        const double difference = rising - falling;
        // The ratio takes at least 1 as its divisor, for spans in which nothing fell. The average
        // divides by the days so far until the span is full.
        sums.push_back(type == ADR               ? rising / std::max(falling, 1.0)
                       : type == SmoothedBreadth ? difference / std::min(i + 1, span)
                                                 : difference);
    }
    return sums;
}
} // namespace

std::vector<TAData> ListIndexFigures(const Model& model, int index, int today, TADataType type,
                                     const CString& parameter, int from)
{
    std::vector<TAData> figures;
    if (type == NewHighsLows) {
        // The counts come back without dates, so day starts where they do and moves on with each
        // of them.
        int day = std::max(from, FirstDay() + kExtremeDays);
        for (const auto& [highs, lows] : model.CountExtremes(index, day, today - 1))
            figures.push_back({TradingDayDate(day++), Values{1.0 * highs, 1.0 * lows}});
        return figures;
    }
    const bool isSum = type == ABI || type == ADL || type == ADR || type == OBOS || type == SmoothedBreadth;
    // Turns away unknown types before any basket days are fetched.
    if (!isSum && !MakeFigure(type, {}, {})) return {};
    int first = 0;
    // Fetched from the first day and not from the one asked for, or running totals such as ADL
    // would change with the start of the request.
    const auto days = model.GetBasketDays(index, FirstDay(), today - 1, first);
    // A span of 0 becomes 1 and one of 500 becomes 360. The vector stays empty for the other
    // types, which do not read it.
    const std::vector<double> sums =
        isSum ? SumIssues(type, *days, std::clamp(ToInt(parameter), 1, 360)) : std::vector<double>();
    for (int day = std::max(from, first); day < today; ++day) {
        if (isSum) {
            figures.push_back({TradingDayDate(day), Values{sums[day - first]}});
            continue;
        }
        const int exact = ToExactDay(day, today);
        // A copy on purpose: the scaling below must not change the kept figures. The parameter "1"
        // leaves warrants out.
        MarketEnds ends = GetMarketEnds(model, index, exact, parameter != "1");
        if (exact != day) {
            const BasketDay &fixed = (*days)[exact - first], &own = (*days)[day - first];
            const double lots = own.volume / fixed.volume;
            ends.end = MakeOlderDay(ends.end, fixed, own);
            // The two order volumes are all that MakeFigure reads of the opening, so the rest of
            // it is left as on the fixed day.
            ends.opening.bidOrderVolume = Whole(ends.opening.bidOrderVolume * lots);
            ends.opening.askOrderVolume = Whole(ends.opening.askOrderVolume * lots);
        }
        figures.push_back({TradingDayDate(day), *MakeFigure(type, ends.opening, ends.end)});
    }
    return figures;
}

// What was traded follows from the index's change, so no trade has to be looked at.
std::vector<ContractSums> SumContracts(const Model& model, int from, int until)
{
    const int index = model.GetListing().Find("TXO00.TF");
    const Ladder& ladder = Ladder::Of(model.GetListing()[index].ladder);
    int first = 0;
    const auto days = model.GetBasketDays(index, from, until, first);
    // Both ends count, so from 10 until 12 gives three sums.
    std::vector<ContractSums> sums(until - from + 1);
    model.ForOptions(index, from, until, [&](const Security& option, int day) {
        const BasketDay& spot = (*days)[day - first];
        // The change as a fraction, between prices the ladder allows: 9000 to 9090 gives 0.01.
        // Round returns at least one step, so the divisor is not zero.
        const double change = 1.0 * ladder.Round(spot.after) / ladder.Round(spot.before) - 1;
        ContractSums& sum = sums[day - from];
        (option.isCall ? sum.callsTraded : sum.putsTraded) += VolumeOf(option, day, change);
        (option.isCall ? sum.callsOpen : sum.putsOpen) += CountOpen(option, day);
    });
    return sums;
}
} // namespace house
