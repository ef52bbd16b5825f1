// The leading indicators: which series they are made of. Pages store their numbers.
#pragma once

#include "core/Ids.h"

#include <array>

// A value of a series' entry: a field, or the share of one field in it and another, in percent.
struct AdvValue {
    int field = 0;
    int other = 0;
    double unit = 1;
};

struct AdvChoice {
    TextId name;
    const char* index;     // whose day is shown
    const char* indicator; // whose newest values go ahead of it; null: the index has a leading line of its own
    std::array<int, 2> indexSeries;
    std::array<int, 2> indicatorSeries;
    std::array<AdvValue, 2> values; // one for each line
    std::array<TextId, 2> labels;   // of lines that are shares
    int lines;
    int window; // places for the newest values

    bool HasVolumes() const { return values[1].field != 0 && lines == 1; }
    bool IsPercent() const { return values[0].other != 0; }
    bool IsMinuteChart() const { return !indicator; }
};
enum AdvID : int {
    kAdvIndex = 1,
    kAdvBidAmount = 7,
    kAdvAskAmount = 8,
    kAdvNewHighs = 9,
    kAdvNewLows = 10,
    kAdvShanghai = 11,
    kAdvShenzhen = 12
};

constexpr bool IsAdvAmount(int id) { return id == kAdvBidAmount || id == kAdvAskAmount; }
constexpr bool IsAdvCount(int id) { return id == kAdvNewHighs || id == kAdvNewLows; }

const AdvChoice& GetAdvChoice(int id); // the first one for a number that there is not
