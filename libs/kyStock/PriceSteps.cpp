/*
 * Finds the step that applies at a price and the valid prices next to it. Prices below 0 are
 * mirrored: GetNext and GetLast call each other with the sign turned.
 */
#include "kyStock/PriceSteps.h"

// A spread may cost less than nothing; below 0 the ranges lie as in a mirror.
SpreadRule::Range CPriceSteps::FindRange(int price) const
{
    if (!rule_) return {.step = 1};
    if (rule_->fixedStep > 0) return {.step = rule_->fixedStep};
    const auto contains = [price](const SpreadRule::Range& range) {
        // A negative upper end means that the range has none.
        return range.lower <= price && (price < range.upper || range.upper < 0);
    };
    const auto range = std::ranges::find_if(rule_->ranges, contains);
    if (range == rule_->ranges.end()) return {.step = 1};
    return {range->lower, range->upper, std::max(range->step, 1)};
}

int CPriceSteps::GetStep(int price) const { return FindRange(std::abs(price)).step; }

int CPriceSteps::GetNext(int price) const
{
    if (price < 0) return -GetLast(-price);
    const auto [lower, upper, step] = FindRange(price);
    // With a range from 1000 and a step of 5, 1002 leads to 1005, and so does 1000 to 1005. The
    // result stops at the range's end, where another step may begin.
    const int next = lower + ((price - lower) / step + 1) * step;
    return upper > 0 ? std::min(next, upper) : next;
}

int CPriceSteps::GetLast(int price) const
{
    // Zero is mirrored here but not in GetNext, so the two cannot call each other forever.
    if (price <= 0) return -GetNext(-price);
    // Looks from one below, so that the first price of a range gets the step of the range beneath
    // it.
    const auto [lower, upper, step] = FindRange(price - 1);
    return lower + (price - 1 - lower) / step * step;
}

bool CPriceSteps::IsValid(int price) const { return GetLast(price + 1) == price; }
