// The valid prices of a kind of security. Prices are integers in its decimals.
#pragma once

#include <array>
#include <span>

namespace house
{
enum class LadderKind {
    TaiwanStock = 1,
    TaiwanFund,
    TaiwanWarrant,
    HongKong,
    Free, // every price: indices
    Rate,
    IndexFuture,
    SectorFuture,
    Option,
    Bill,
};

class Ladder
{
public:
    struct Range {
        int lower;
        int step;
    };

    constexpr Ladder(LadderKind kind, int decimals, std::span<const Range> ranges)
        : kind_(kind), decimals_(decimals), ranges_(ranges)
    {
    }
    static const Ladder& Of(LadderKind kind);
    static std::span<const Ladder> All();

    LadderKind Kind() const { return kind_; }
    int Decimals() const { return decimals_; }
    std::span<const Range> Ranges() const { return ranges_; } // the lowest first; each ends where the next begins

    int StepAt(int price) const
    {
        std::size_t range = ranges_.size() - 1;
        while (range > 0 && price < ranges_[range].lower)
            --range;
        return ranges_[range].step;
    }
    bool IsValid(int price) const { return price > 0 && price % StepAt(price) == 0; }

    int RoundDown(int price) const { return price - price % StepAt(price); }
    int RoundUp(int price) const { return RoundDown(price + StepAt(price) - 1); }
    int Round(double price) const // to the nearest one, never below the lowest
    {
        const int step = StepAt(static_cast<int>(price));
        const int steps = static_cast<int>(price / step + 0.5);
        return steps > 0 ? steps * step : step;
    }

    // From a valid price to the next ones; 0 when there is none.
    int Up(int price, int steps = 1) const
    {
        for (; steps > 0; --steps)
            price += StepAt(price);
        return price;
    }
    int Down(int price, int steps = 1) const
    {
        for (; steps > 0 && price > 0; --steps)
            price -= StepAt(price - 1);
        return price;
    }

private:
    LadderKind kind_;
    int decimals_;
    std::span<const Range> ranges_;
};
} // namespace house
