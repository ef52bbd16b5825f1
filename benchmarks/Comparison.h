// A benchmark is judged by its ratio to a plain baseline, measured in the same run; no machine is fast or slow then.
#pragma once

#include "core/Text.h"

#include <benchmark/benchmark.h>

struct Comparison {
    using Body = void (*)(benchmark::State&);

    // Registers both. The limit is the most that ours may take, as a part of the baseline's time.
    Comparison(CString name, double limit, Body ours, Body baseline);

    CString name;
    double limit;
};
