/*
 * Turns typed short codes into numbers through tables of runs. The constructor expands the runs of
 * one family into a map from the full text of a code to its value, and Lookup reads that map.
 * Translate goes one step further and uses the value as an index into the alias texts.
 */
#include "pages/FreqCodeMap.h"

#include "base/AppSettings.h"
#include "base/SysParam.h"

namespace
{
// Codes that follow each other, with values that do too.
struct Run {
    int firstCode;
    int firstValue;
    int count = 1;
};

constexpr Run kPaneKinds[] = {{21, 0, 14}, {36, 15}};
constexpr Run kWorkspaces[] = {{1, 0, 4}};
// A run {71, 22, 2} gives 71 the value 22 and 72 the value 23; without a count it is a single
// code.
constexpr Run kChart[] = {{0, 0, 2}, {5, 5},   {9, 6},   {7, 7, 2},   {84, 9},     {83, 10}, {85, 11},
                          {82, 12},  {81, 13}, {80, 14}, {79, 15},    {78, 16},    {77, 17}, {76, 18},
                          {75, 19},  {74, 20}, {73, 21}, {71, 22, 2}, {86, 24, 5}, {91, 31}};
constexpr Run kChartWithStar[] = {{2, 2, 3}};
constexpr Run kChartWithSlash[] = {{28, 2}, {32, 3}, {27, 4}, {23, 29}, {26, 30}};
constexpr Run kTick[] = {
    {41, 1, 30}, {72, 31, 5}, {77, 45, 2}, {98, 49}, {86, 51}, {71, 71}, {79, 79}, {99, 99}, {999, 999}};
constexpr Run kBidAsk[] = {{71, 0}, {79, 1}};
constexpr Run kAliases[] = {{98, 0}, {89, 1}};
constexpr std::array kAliasTexts = {"981", "891"};

constexpr const char* kMatchReportCode = "*34";
} // namespace

CFreqCodeMap::CFreqCodeMap(CodeFamily family)
{
    // The map is keyed by the finished text, so with "/%02d" code 5 is found as "/05" and not as
    // "/5".
    const auto add = [this](const char* form, std::span<const Run> runs) {
        for (const Run& run : runs) {
            for (int step = 0; step < run.count; ++step)
                values_[Format(form, run.firstCode + step)] = run.firstValue + step;
        }
    };
    const bool hasSlash = GetSysParam().hasSlashKeys;
    const char* const chosenForm = hasSlash ? "/%02d" : "*%02d";
    switch (family) {
    case CodeFamily::PaneKinds: add("*%d", kPaneKinds); break;
    case CodeFamily::Workspaces: add("*%d", kWorkspaces); break;
    case CodeFamily::Chart:
        add(chosenForm, kChart);
        if (hasSlash) add(chosenForm, kChartWithSlash);
        else add(chosenForm, kChartWithStar);
        break;
    case CodeFamily::Tick: add(chosenForm, kTick); break;
    case CodeFamily::BidAsk: add("*%d", kBidAsk); break;
    case CodeFamily::Aliases: add("%d", kAliases); break;
    }
}

std::optional<int> CFreqCodeMap::Lookup(const CString& code) const
{
    // The match report's code stays in the map but counts as unknown while its module is off; this
    // is asked at each lookup.
    const auto found = values_.find(code);
    if (found == values_.end() || (code == kMatchReportCode && !IsModuleEnabled(kMatchReportModule))) return {};
    return found->second;
}

std::optional<CString> CFreqCodeMap::Translate(const CString& alias) const
{
    const std::optional<int> value = Lookup(alias);
    // "98" has value 0 and becomes "981". Only the value is checked, not the family, so ask this
    // of a map of Aliases.
    if (!value || *value >= std::ssize(kAliasTexts)) return {};
    return kAliasTexts[*value];
}
