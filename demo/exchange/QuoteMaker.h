// Gathers all from which the quote of a symbol is told today.
#pragma once

#include "exchange/Quotes.h"
#include "exchange/Shares.h"

#include <map>

namespace house
{
class QuoteMaker
{
public:
    Quote Make(const Model& model, int place); // without a tape when the symbol is not listed today

private:
    // Summing a market takes a while, so its day is kept.
    template <class Sum>
    class DaySum
    {
    public:
        std::shared_ptr<const Sum> Get(const Model& model, const auto& of, int day)
        {
            if (std::exchange(day_, day) != day) made_ = std::make_shared<const Sum>(model, of, day);
            return made_;
        }

    private:
        int day_ = -1;
        std::shared_ptr<const Sum> made_;
    };

    std::map<std::uint64_t, DaySum<MarketDay>> indices_; // by key: what is derived from one shares its own
    std::map<int, DaySum<PutsAndCalls>> options_;        // by place of the underlying
    AverageShares shares_;
};
} // namespace house
