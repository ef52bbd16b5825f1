// How the measures of the ratio bars are made.
#pragma once

#include "RvProxy/Statistics.h"
#include "RvProxy/Ticks.h"
#include "core/Ids.h"

struct RatioMeasure {
    enum class Way { State, Flow, Averages, IssueState, IssueFlow, Ticks };

    int series;
    Way way;
    TextId left;
    TextId right;
    // Read for State, Flow and Averages; for the issue ways and Ticks, ReadRatioBar uses fixed
    // fields instead, so these two can stay 0.
    int leftField = 0;
    int rightField = 0;

    bool HasFiveParts() const { return way == Way::IssueState || way == Way::IssueFlow; }
    bool IsState() const { return way == Way::State || way == Way::IssueState; }
};
const RatioMeasure& GetRatioMeasure(int kind);
