// What a formula answers: a row of values for each bar.
//
// The values lie in slots: first the lines in the order in which they are drawn, behind them what the formula keeps
// for the next bar. All rows have room for as many slots as one of them has needed, so a series is a single block of
// memory, and no larger than its formula wants.
#pragma once

#include "core/Missing.h"

#include <algorithm>
#include <array>
#include <concepts>
#include <span>
#include <vector>

class CTAResults;

// A row, as long as its series has it.
class CTAResult
{
public:
    CTAResult() = default; // holds nothing
    CTAResult(CTAResults& series, std::size_t bar) : series_(&series), bar_(bar) {}

    // A slot that was never written holds no value.
    inline double GetValue(int slot) const;
    inline void SetValue(double value, int slot) const;
    // These are all: what stood in further slots is gone.
    template <std::convertible_to<double>... Values>
    void SetValues(Values... values) const;
    // The same for the caller to fill in.
    inline std::span<double> Resize(int count) const;

private:
    CTAResults* series_ = nullptr;
    std::size_t bar_ = 0;
};

class CTAResults
{
public:
    CTAResults() = default;
    explicit CTAResults(std::size_t bars) { Resize(bars); }

    std::size_t GetCount() const { return values_.size() / slots_; }
    void Resize(std::size_t bars) { values_.resize(bars * slots_, kNoReal); }
    void Reserve(std::size_t bars) { values_.reserve(bars * slots_); }
    void Clear() { values_.clear(); }
    void Forget(std::size_t from) { std::ranges::fill(std::span(values_).subspan(from * slots_), kNoReal); }

    CTAResult operator[](std::size_t bar) { return {*this, bar}; }
    double GetValue(int slot, std::size_t bar) const
    {
        return static_cast<std::size_t>(slot) < slots_ ? values_[bar * slots_ + slot] : kNoReal;
    }

private:
    friend CTAResult;

    // All slots of a bar, which are at least so many.
    std::span<double> GetRow(std::size_t bar, std::size_t needed)
    {
        if (needed > slots_) Widen(needed);
        return std::span(values_).subspan(bar * slots_, slots_);
    }
    void Widen(std::size_t slots);

    std::size_t slots_ = 4;
    std::vector<double> values_;
};

double CTAResult::GetValue(int slot) const { return series_ ? series_->GetValue(slot, bar_) : kNoReal; }

// Others will follow one after the other, so there is room for nearly all formulas at once.
void CTAResult::SetValue(double value, int slot) const
{
    constexpr std::size_t kMany = 12;
    const std::size_t needed = slot + 1;
    series_->GetRow(bar_, needed <= series_->slots_ ? needed : std::max(needed, kMany))[slot] = value;
}

std::span<double> CTAResult::Resize(int count) const
{
    const std::span<double> row = series_->GetRow(bar_, count);
    std::ranges::fill(row.subspan(count), kNoReal);
    return row.first(count);
}

template <std::convertible_to<double>... Values>
void CTAResult::SetValues(Values... values) const
{
    double* slot = Resize(sizeof...(values)).data();
    ((*slot++ = values), ...);
}
