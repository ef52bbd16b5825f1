// One bar of a K chart.
#pragma once

#include "core/Missing.h"

#include <vector>

// Prices are whole numbers in the symbol's decimals; each may be missing. A bar without a date has no data.
class CKBar
{
public:
    int GetDate() const { return date_; } // yyyymmdd
    int GetTime() const { return time_; } // hhmmss
    int GetOpen() const { return open_; }
    int GetHigh() const { return high_; }
    int GetLow() const { return low_; }
    int GetClose() const { return close_; }
    double GetVolume() const { return volume_; }

    // Values of a data set that belong to this bar's date; what was not delivered is 0.
    double GetExtra(int index) const
    {
        return static_cast<std::size_t>(index) < extras_.size() ? extras_[static_cast<std::size_t>(index)] : 0.0;
    }

    void SetDate(int date) { date_ = date; }
    void SetTime(int time) { time_ = time; }
    void SetOpen(int open) { open_ = open; }
    void SetHigh(int high) { high_ = high; }
    void SetLow(int low) { low_ = low; }
    void SetClose(int close) { close_ = close; }
    void SetVolume(double volume) { volume_ = volume; }
    void SetExtras(std::vector<double> extras) { extras_ = std::move(extras); }

private:
    int date_ = 0;
    int time_ = 0;
    int open_ = 0;
    int high_ = 0;
    int low_ = 0;
    int close_ = 0;
    double volume_ = 0;
    std::vector<double> extras_;
};
