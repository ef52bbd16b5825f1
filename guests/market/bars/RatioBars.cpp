// Which ratio bars there are, and what they tell under the mouse.
#include "market/bars/RatioBars.h"

#include "market/bars/RatioKinds.h"
#include "market/pane/Markets.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Market.h"

#include <algorithm>

namespace
{
using Way = RatioMeasure::Way;

// A measure's number is its row counted from 1, and kKinds refers to it by that number. Add new
// rows at the end: one put in between would shift the meaning of the kinds that point below it.
// The texts and fields run left side first, the same order as the values of RatioParts.
constexpr RatioMeasure kMeasures[] = {
    {tick::TradedIssues, Way::State, text::InnerSide, text::OuterSide, field::InnerIssues, field::OuterIssues},
    {tick::TradedAmounts, Way::Flow, text::InnerSide, text::OuterSide, field::InnerVolume, field::OuterVolume},
    {tick::Orders, Way::Flow, text::SoldMark, text::BoughtMark, field::AskOrderVolume, field::BidOrderVolume},
    {tick::Orders, Way::Averages, text::SoldMark, text::BoughtMark, field::AverageAsk, field::AverageBid},
    {tick::FiveLevels, Way::State, text::SoldMark, text::BoughtMark, field::FiveAskVolume, field::FiveBidVolume},
    {tick::FiveLevels, Way::State, text::SoldMark, text::BoughtMark, field::FiveAskAmount, field::FiveBidAmount},
    {tick::FiveLevelsValid, Way::State, text::SoldMark, text::BoughtMark, field::FiveAskVolume, field::FiveBidVolume},
    {tick::FiveLevelsValid, Way::State, text::SoldMark, text::BoughtMark, field::FiveAskAmount, field::FiveBidAmount},
    {tick::FiveLevelsHeavy, Way::State, text::SoldMark, text::BoughtMark, field::FiveAskVolume, field::FiveBidVolume},
    {tick::FiveLevelsHeavy, Way::State, text::SoldMark, text::BoughtMark, field::FiveAskAmount, field::FiveBidAmount},
    {tick::Issues, Way::IssueState, text::FallingSide, text::RisingSide},
    {tick::IssueVolumes, Way::IssueFlow, text::FallingSide, text::RisingSide},
    {tick::Trades, Way::Ticks, text::FallingSide, text::RisingSide},
};

// Must stay sorted by firstKind, since GetRatioMarket does a binary search. The last number shifts
// a kind to its title: 1 gives 43001, 101 gives 43021, 201 gives 43041. So a market has 20 titles
// before it runs into those of the next: a kind 21 would get the same text as 101.
constexpr RatioMarket kMarkets[] = {
    {1, kListedMarket, 43000},
    {101, kOtcMarket, 42920},
    {201, "TSE23.TW", 42840},
    {301, "TSE28.TW", 42760},
    {401, "TW50.TW", 42680},
    {601, kEmergingMarket, 42520},
};

// The measure can't be worked out from the digits of the kind, because some markets leave measures
// out: 103 is measure 3, but 203 is measure 5 and 603 is measure 11. As pages store the kinds, a
// number that is in use must keep its measure.
constexpr RatioBarKind kKinds[] = {
    {1, 1},   {2, 2},   {3, 3},    {4, 4},    {5, 5},    {6, 6},    {7, 7},    {8, 8},    {9, 9},    {10, 10},
    {11, 11}, {12, 12}, {13, 13},  {101, 1},  {102, 2},  {103, 3},  {104, 4},  {105, 5},  {106, 6},  {107, 7},
    {108, 8}, {109, 9}, {110, 10}, {111, 11}, {112, 12}, {113, 13}, {201, 1},  {202, 2},  {203, 5},  {204, 6},
    {205, 7}, {206, 8}, {207, 9},  {208, 10}, {209, 11}, {210, 12}, {211, 13}, {301, 1},  {302, 2},  {303, 5},
    {304, 6}, {305, 7}, {306, 8},  {307, 11}, {308, 12}, {309, 13}, {401, 1},  {402, 2},  {403, 5},  {404, 6},
    {405, 7}, {406, 8}, {407, 11}, {408, 12}, {409, 13}, {601, 3},  {602, 4},  {603, 11}, {604, 12}, {605, 13},
};

// Takes hundredths of a percent: 6250 becomes 62.50.
CString FormatShare(int share) { return Format("%.2f", share * 0.01); }
} // namespace

std::span<const RatioBarKind> GetRatioBarKinds() { return kKinds; }

const RatioBarKind* FindRatioBarKind(int kind)
{
    // Looks for the exact kind, and the result points into the constant table, so it stays valid.
    // This is the test for whether a bar exists; GetRatioMarket gives an answer for other numbers
    // as well.
    const auto found = std::ranges::find(kKinds, kind, &RatioBarKind::kind);
    return found == std::end(kKinds) ? nullptr : found;
}

// The kind must be in the table, as null is not tested for. Kind 203 has measure 5, which is row
// 4, the volumes of the five levels.
const RatioMeasure& GetRatioMeasure(int kind) { return kMeasures[FindRatioBarKind(kind)->measure - 1]; }

const RatioMarket& GetRatioMarket(int kind)
{
    // Finds the first market that begins after the kind and steps back one: for 203 that is 301,
    // so the market is the one of 201. Past the last start the search gives the end, and the step
    // back the last market. A kind below 1 gets the first market, since there is nothing to step
    // back to.
    const auto next = std::ranges::upper_bound(kMarkets, kind, {}, &RatioMarket::firstKind);
    return next == std::begin(kMarkets) ? *next : *std::prev(next);
}

// The sum is the number of a text: 203 + 42840 = 43043.
CString GetRatioBarTitle(int kind) { return TextId{kind + GetRatioMarket(kind).titles}; }
int GetRatioSeries(int kind) { return GetRatioMeasure(kind).series; }
int GetRatioPartCount(int kind) { return GetRatioMeasure(kind).HasFiveParts() ? 5 : 2; }

CString FormatRatioTip(int kind, const RatioReading& reading)
{
    const RatioMeasure& measure = GetRatioMeasure(kind);
    const CString title = GetRatioBarTitle(kind), left = measure.left, right = measure.right;
    // What is newer, or shorter, stands first.
    const RatioParts& first = measure.IsState() ? reading.now : reading.before;
    // From here on the order is settled: a and one belong to the part told first, b and two to the
    // second. DrawRatioBar stacks its two strips in the same order.
    const RatioParts& second = measure.IsState() ? reading.before : reading.now;
    const auto one = CalcRatioShares(first, GetRatioPartCount(kind));
    const auto two = CalcRatioShares(second, GetRatioPartCount(kind));
    const auto &a = first.values, &b = second.values;
    if (measure.HasFiveParts()) {
        // The values keep the issues at a limit apart from the other falling or rising ones, so
        // they are added here, while the shares already include them. Values of 3, 97, 20, 75 and
        // 5 are told as 3, 100, 20, 80 and 5, with shares of 1.50, 50.00, 10.00, 40.00 and 2.50.
        // The arguments must keep the order of the pattern.
        return Format(measure.IsState() ? text::RatioTipOfIssueState : text::RatioTipOfIssueFlow,
                      title,
                      reading.time,
                      a[0],
                      a[0] + a[1],
                      a[2],
                      a[3] + a[4],
                      a[4],
                      FormatShare(one[0]),
                      FormatShare(one[1]),
                      FormatShare(one[2]),
                      FormatShare(one[3]),
                      FormatShare(one[4]),
                      b[0],
                      b[0] + b[1],
                      b[2],
                      b[3] + b[4],
                      b[4],
                      FormatShare(two[0]),
                      FormatShare(two[1]),
                      FormatShare(two[2]),
                      FormatShare(two[3]),
                      FormatShare(two[4]));
    }
    const bool isAverage = measure.way == Way::Averages; // these are told in hundredths
    // Serves the three patterns of two sides, which therefore must take their arguments in the
    // same order. Only the type of the counts differs: double for averages, 64-bit integers
    // otherwise, and the pattern has to suit it.
    const auto write = [&](TextId pattern, const auto& count) {
        return Format(pattern,
                      title,
                      reading.time,
                      left,
                      count(a[0]),
                      right,
                      count(a[1]),
                      FormatShare(one[0]),
                      FormatShare(one[1]),
                      left,
                      count(b[0]),
                      right,
                      count(b[1]),
                      FormatShare(two[0]),
                      FormatShare(two[1]));
    };
    // An average of 12345 is told as 123.45.
    if (isAverage)
        return write(text::RatioTipOfAverages, [](std::int64_t value) { return static_cast<double>(value) / 100; });
    return write(measure.IsState() ? text::RatioTipOfState : text::RatioTipOfFlow,
                 [](std::int64_t value) { return value; });
}
