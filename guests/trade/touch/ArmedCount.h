// How many touch orders are armed, and how many have been touched and have no answer yet, on the disk: they live in the
// program alone, so whoever comes after its crash has to be told of them. Each program on the customer's folder has a
// file of its own there.
#pragma once

#include "core/OwnFile.h"

struct TouchCounts {
    int armed = 0;
    int unanswered = 0;
};

class CArmedCount
{
public:
    ~CArmedCount() { Leave(); }
    void Set(const TouchCounts& counts);
    void Keep() { isKept_ = true; } // as it is now, though this program ends in order

    static TouchCounts TakeLost(); // of programs that have left theirs; each is told once

private:
    void Leave();

    COwnFile file_;
    bool isKept_ = false;
};
