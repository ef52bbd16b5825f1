/*
 * Makes the rows for choosing alert lists and setting the conditions on trades, without knowing
 * which settings hold them: reading and writing go through the two values in SignalWishes. The
 * list row refers to lists by their place among those on offer, while a condition row rewrites one
 * entry of the conditions at a time. The condition rows are made first, since the list row takes
 * them to see whether one is checked.
 */
#include "alerts/signals/SignalRows.h"

#include "RvProxy/RvTypes.h"
#include "panes/SettingsLayout.h"
#include "resources/texts/Signals.h"

namespace
{
using setting::RowPtr;
using setting::Value;

std::vector<CString> ListOffered()
{
    std::vector<CString> lists;
    for (const int market : kAlertMarkets)
        std::ranges::copy(ListAlertLists(market), std::back_inserter(lists));
    return lists;
}

// A condition needs no place in the settings before it is used.
FieldListSpec FindSpec(const FieldListSpecs& specs, int market, int kind)
{
    // An entry without values is passed over, so the result has at least one value and its front
    // may be read.
    for (const FieldListSpec& spec : specs)
        if (spec.market == market && spec.kind == kind && !spec.values.empty()) return spec;
    // The number to start with is 10 for volume in Hong Kong and 100 elsewhere, for ratios too.
    const int usual = kind == kVolumeCondition && market == kExchHK ? 10 : 100;
    return {.market = market, .kind = kind, .values = {usual}};
}

// One part of one condition.
template <class T, class Part>
Value<T> PartOf(const Value<FieldListSpecs>& conditions, int market, int kind, Part part)
{
    // The parts are captured by copy, as the row uses them long after this call. Part returns a
    // reference, so it works on a copy of the entry that may be changed.
    return {[=](const CModeData& all) {
                FieldListSpec spec = FindSpec(conditions.get(all), market, kind);
                return static_cast<T>(part(spec));
            },
            [=](CModeData& all, const T& value) {
                // Replaces the whole entry, so one remains for each market and kind, and it moves
                // to the end. Setting Taiwan's volume to 50 in {volume 100, ratio 200} gives
                // {ratio 200, volume 50}; the entry's other parts are kept.
                FieldListSpecs specs = conditions.get(all);
                FieldListSpec spec = FindSpec(specs, market, kind);
                part(spec) = value;
                std::erase_if(specs,
                              [=](const FieldListSpec& old) { return old.market == market && old.kind == kind; });
                specs.push_back(spec);
                conditions.set(all, specs);
            }};
}
} // namespace

RowPtr MakeAlertListRow(const SignalWishes& wishes, int visibleRows, std::vector<RowPtr> conditions)
{
    // Asked once and copied into both functions below, so a place means the same list for as long
    // as the row lives, even if the markets' lists change meanwhile.
    const std::vector<CString> offered = ListOffered();
    std::vector<setting::Option> options;
    for (const CString& list : offered)
        options.push_back({GetAlertListCaption(list, {}), static_cast<int>(options.size())});
    const auto read = [offered, wishes](const CModeData& all) {
        std::vector<int> places;
        for (const CString& list : wishes.lists.get(all)) {
            const auto found = std::ranges::find(offered, list);
            if (found != offered.end()) places.push_back(static_cast<int>(found - offered.begin()));
        }
        return places;
    };
    // Those that the market does not tell at this moment stay.
    const auto write = [offered, wishes](CModeData& all, const std::vector<int>& places) {
        // With A, B and C on offer, B and X stored and place 0 chosen, B is removed, X stays and A
        // is added: X, A.
        std::vector<CString> lists = wishes.lists.get(all);
        std::erase_if(lists, [&offered](const CString& list) { return std::ranges::count(offered, list) > 0; });
        for (const int place : places)
            lists.push_back(offered[static_cast<std::size_t>(place)]);
        wishes.lists.set(all, lists);
    };
    // Asks the rows themselves, not the settings, so it follows checks that have not been stored
    // yet.
    const auto hasCondition = [conditions = std::move(conditions)] {
        return std::ranges::any_of(conditions, [](const RowPtr& row) { return row->GetCheck() == true; });
    };
    return setting::CheckList({read, write}, std::move(options), visibleRows, hasCondition);
}

std::vector<RowPtr> MakeConditionRows(const SignalWishes& wishes)
{
    constexpr int kMost = 1'000'000;
    struct Market {
        int exchange;
        TextId name;
        TextId volumeUnit;
    };
    constexpr Market kMarkets[] = {{kExchTW, text::Taiwan, text::SignalLots},
                                   {kExchHK, text::HongKong, text::SignalTenThousands},
                                   {kExchSH, text::Mainland, text::SignalHands}};
    std::vector<RowPtr> rows;
    for (const auto& [market, name, unit] : kMarkets) {
        // A market without alert lists gets neither a frame nor conditions. Shanghai stands for
        // the whole mainland here.
        if (!HasAlertLists(market)) continue;
        rows.push_back(setting::Frame(name));
        for (const int kind : {kVolumeCondition, kRatioCondition}) {
            // Both functions return references into the entry, since PartOf reads and also writes
            // through them.
            const auto isEnabled = [](FieldListSpec& spec) -> bool& { return spec.isEnabled; };
            const auto number = [](FieldListSpec& spec) -> int& { return spec.values.front(); };
            const bool isVolume = kind == kVolumeCondition;
            rows.push_back(setting::Check(isVolume ? text::SignalLargeTrade : text::SignalUnusualTrade,
                                          PartOf<bool>(wishes.conditions, market, kind, isEnabled)));
            rows.push_back(setting::IfChecked(setting::Number({},
                                                              PartOf<int>(wishes.conditions, market, kind, number),
                                                              {1, kMost},
                                                              isVolume ? unit : text::SignalPercent)));
        }
    }
    return rows;
}
