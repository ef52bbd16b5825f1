// How many touch orders are armed, on the disk: they live in the program alone, so whoever comes after its crash has to
// be told that they are gone. Each program on the customer's folder has a file of its own there.
#pragma once

#include "core/OwnFile.h"

class CArmedCount
{
public:
    ~CArmedCount() { Leave(); }
    void Set(int count);
    void Keep() { isKept_ = true; } // as it is now, though this program ends in order

    static int TakeLost(); // of programs that have left theirs; each is told once

private:
    void Leave();

    COwnFile file_;
    bool isKept_ = false;
};
