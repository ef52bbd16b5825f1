// Bars of longer periods, made of minutes or days.
#pragma once

#include "RvProxy/Feed.h"

#include <span>

// A minute of the current day.
struct KYMinTick {
    int time = 0; // seconds since midnight, the minute's end
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    int volume = 0;
    friend bool operator==(const KYMinTick&, const KYMinTick&) = default;
};

int GetMinutes(int frequency); // 0 for days and longer

// Bars end at the same times each day, counted from the beginning of each session: a last shorter one with it.
std::vector<KYHistData> MergeMinutes(std::span<const KYHistData> minutes, const FeedSymbol& symbol, int frequency);
std::vector<KYMinTick> MergeMinutes(std::span<const KYMinTick> minutes, const FeedSymbol& symbol, int frequency);
std::vector<KYHistData> MergeDays(std::span<const KYHistData> days, int frequency);
