#include "market/grid/GridPages.h"

int GridPages::GetStartFor(int index) const
{
    if (index >= start && index < start + GetCellCount()) return start;
    return std::clamp(index / GetCellCount() * GetCellCount(), 0, GetLastStart());
}

int GridPages::GetStartAfter(ScrollCode step, int dragged) const
{
    const auto getWanted = [&] {
        switch (step) {
        case SB_LINEUP: return start - 1;
        case SB_LINEDOWN: return start + 1;
        case SB_PAGEUP: return start - GetCellCount();
        case SB_PAGEDOWN: return start + GetCellCount();
        case SB_TOP: return 0;
        case SB_BOTTOM: return GetLastStart();
        default: return dragged;
        }
    };
    return std::clamp(getWanted(), 0, GetLastStart());
}

// A round begins again when the next page would have nothing new; a grid of several rows stays at the list's end,
// unless just one symbol is left.
int GridPages::GetStartAfterTurn() const
{
    const int next = start + GetCellCount(), last = count - 1;
    const bool isRound = IsLevel() ? next > last : next == last;
    return isRound && start > 0 ? 0 : std::min(next, GetLastStart());
}

std::optional<ScrollCode> GridPages::GetStep(const Key& key) const
{
    const bool isLine = columns == 1 || rows == 1; // where both pairs of arrows mean the same
    switch (key.code) {
    case VK_PRIOR: return SB_PAGEUP;
    case VK_NEXT: return SB_PAGEDOWN;
    case VK_UP: return SB_LINEUP;
    case VK_DOWN: return SB_LINEDOWN;
    case VK_LEFT: return isLine ? std::optional(SB_LINEUP) : std::nullopt;
    case VK_RIGHT: return isLine ? std::optional(SB_LINEDOWN) : std::nullopt;
    default: return {};
    }
}
