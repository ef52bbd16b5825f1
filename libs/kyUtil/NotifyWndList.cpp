/*
 * Keeps distinct windows in a list whose places must not shift while Send walks it.
 */
#include "kyUtil/NotifyWndList.h"

bool CNotifyWndList::Add(HWND window)
{
    if (!window || std::ranges::find(windows_, window) != windows_.end()) return false;
    windows_.push_back(window);
    return true;
}

bool CNotifyWndList::Remove(HWND window)
{
    const auto place = std::ranges::find(windows_, window);
    if (!window || place == windows_.end()) return false;
    // Erasing here would make Send skip the next window.
    if (sending_ > 0) *place = {};
    else windows_.erase(place);
    return true;
}
