// A benchmark is judged by its ratio to a plain baseline, measured in the same run; no machine is fast or slow then.
#pragma once

#include "core/Text.h"

#include <benchmark/benchmark.h>

// False: each body only shows that it runs, and may be content with less than it would measure.
bool IsJudged();

struct Comparison {
    using Body = void (*)(benchmark::State&);

    enum class Clock {
        Wall,
        Own,    // both bodies set the time of each iteration themselves
        Memory, // they set a second for each gigabyte
    };

    // Registers both. The limit is the most that ours may take, as a part of the baseline's time.
    Comparison(CString name, double limit, Body ours, Body baseline, Clock clock = Clock::Wall);

    CString name;
    double limit;
    Clock clock;
};
