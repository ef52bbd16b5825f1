// How many touch orders of one owner are armed, and how many have been touched and have no answer yet, on the disk:
// they live in the program alone, so he has to be told of them after its crash. Each program on the customer's folder
// has files of its own there.
#pragma once

#include "core/OwnFile.h"

#include <functional>
#include <map>

struct TouchOwner { // an older file names nobody
    CString service;
    CString user;
    friend auto operator<=>(const TouchOwner&, const TouchOwner&) = default;
};

struct TouchCounts {
    int armed = 0;
    int unanswered = 0;
};

class CArmedCount
{
public:
    ~CArmedCount() { Leave(); }
    void Set(const TouchOwner& owner, const TouchCounts& counts);
    void Keep() { isKept_ = true; } // as it is now, though this program ends in order

    // Of programs that have left theirs; each is told once.
    static std::map<TouchOwner, TouchCounts> TakeLost(const std::function<bool(const TouchOwner& owner)>& isThere);

private:
    void Leave();

    COwnFile file_;
    bool isKept_ = false;
};
