/*
 * Adds up the day's option volumes on one underlying, puts and calls apart, and gives their ratio
 * at a moment. The constructor does the summing once; GetRatio only looks up two running totals.
 */
#include "exchange/PutsAndCalls.h"

#include "RvProxy/RvTypes.h"

namespace house
{
PutsAndCalls::PutsAndCalls(const Model& model, int underlying, int day)
    : hours_(Hours::Of(HoursKind::FuturesWithNight)), puts_(hours_.slots.size()), calls_(hours_.slots.size())
{
    // In the evening some that were traded that day are no longer listed.
    const auto then = model.GetListing().Day() == day ? nullptr : model.On(day);
    // May refer to what then holds, so then has to live through the loop.
    const Model& own = then ? *then : model;
    const auto& all = own.GetListing().All();
    for (int i = 0; i < std::ssize(all); ++i) {
        if (all[i].type != kTypeOption || all[i].underlying != underlying) continue;
        const auto tape = own.GetTape(i, day);
        if (!tape) continue;
        std::vector<double>& sums = all[i].isCall ? calls_ : puts_;
        // Totals run from the day's start, so the sums stay cumulative too.
        std::ranges::transform(sums, tape->totals, sums.begin(), std::plus());
    }
}

std::optional<double> PutsAndCalls::GetRatio(int place) const
{
    const auto isOver = [place](const Slot& slot) { return slot.End() <= place; };
    const auto over = std::ranges::partition_point(hours_.slots, isOver) - hours_.slots.begin();
    if (over == 0 || calls_[over - 1] == 0) return {};
    return puts_[over - 1] / calls_[over - 1];
}
} // namespace house
