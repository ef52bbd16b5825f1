// How many touch orders are armed, and how many have been touched and have no answer yet, on the disk: they live in the
// program alone, so their owner has to be told of them after its crash. Each program on the customer's folder has a
// file of its own there.
#pragma once

#include "core/OwnFile.h"

#include <functional>

struct TouchOwner {
    CString service;
    CString user;
    friend bool operator==(const TouchOwner&, const TouchOwner&) = default;
};

struct TouchCounts {
    int armed = 0;
    int unanswered = 0;
    TouchOwner owner; // an older file names nobody
};

class CArmedCount
{
public:
    ~CArmedCount() { Leave(); }
    void Set(const TouchCounts& counts);
    void Keep() { isKept_ = true; } // as it is now, though this program ends in order

    // Of programs that have left theirs; each is told once.
    static TouchCounts TakeLost(const std::function<bool(const TouchOwner& owner)>& isThere);

private:
    void Leave();

    COwnFile file_;
    TouchOwner owner_; // whom it names
    bool isKept_ = false;
};
