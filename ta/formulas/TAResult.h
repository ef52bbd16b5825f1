// What a formula answers for one bar.
#pragma once

#include "core/Missing.h"

#include <algorithm>
#include <array>
#include <concepts>
#include <span>
#include <vector>

// The values lie in slots: first the lines in the order in which they are drawn, behind them what the formula keeps
// for the next bar. They are part of the record, so a series of results is one block of memory.
class CTAResult
{
public:
    static constexpr int kMaxSlots = 12;

    int GetDate() const { return date_; }
    int GetTime() const { return time_; }
    void SetDate(int date) { date_ = date; }
    void SetTime(int time) { time_ = time; }

    // A slot that was never written holds no value.
    double GetValue(int slot) const
    {
        return !IsWritten(slot) ? kNoReal : count_ > kMaxSlots ? many_[slot] : values_[slot];
    }

    // Slots that are skipped become 0. There is no room for more than kMaxSlots.
    void SetValue(double value, int slot)
    {
        if (slot < 0 || slot >= kMaxSlots) return;
        while (count_ <= slot)
            values_[count_++] = 0;
        (count_ > kMaxSlots ? many_[slot] : values_[slot]) = value;
    }

    // These are all: what stood in further slots is gone.
    template <std::convertible_to<double>... Values>
    void SetValues(Values... values)
    {
        static_assert(sizeof...(values) <= kMaxSlots);
        count_ = 0;
        ((values_[count_++] = values), ...);
    }
    // The same for the caller to fill in. Only here may they be more than kMaxSlots.
    std::span<double> Resize(int count)
    {
        count_ = count;
        if (count <= kMaxSlots) return std::span(values_).first(count);
        many_.resize(count);
        return many_;
    }

private:
    bool IsWritten(int slot) const { return slot >= 0 && slot < count_; }

    int date_ = 0;
    int time_ = 0;
    int count_ = 0;
    std::array<double, kMaxSlots> values_{};
    std::vector<double> many_; // in their place, when they are more
};
