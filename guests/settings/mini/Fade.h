// A window that becomes transparent, a step at a time, while the mouse is elsewhere.
#pragma once

#include <algorithm>

class CFade
{
public:
    static constexpr int kMost = 9;

    void SetMaximum(int level) { maximum_ = std::clamp(level, 0, kMost); } // 0: it stays as it is

    enum class Mouse { Inside, OverOwner, Outside }; // over the owner, who has just shown it, nothing changes
    // False: it looks as before.
    bool Step(Mouse mouse)
    {
        const int before = level_;
        if (mouse == Mouse::Inside) level_ = std::max(level_ - 1, 0);
        if (mouse == Mouse::Outside && level_ < maximum_) ++level_;
        return level_ != before;
    }
    int GetOpacity() const { return (10 - level_) * 2550 / 100; } // of 255

private:
    int level_ = 0;
    int maximum_ = 0;
};
