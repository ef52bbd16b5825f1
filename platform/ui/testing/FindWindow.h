// Finds the windows of a class in another window, itself included.
#pragma once

#include "ui/Wnd.h"

#include <algorithm>
#include <iterator>
#include <vector>

template <class Window>
std::vector<Window*> FindWindows(CWnd& within)
{
    std::vector<Window*> found;
    if (auto* const window = dynamic_cast<Window*>(&within)) found.push_back(window);
    for (CWnd* const child : within.GetChildren())
        std::ranges::copy(FindWindows<Window>(*child), std::back_inserter(found));
    return found;
}

// The first of them; null when there is none.
template <class Window>
Window* FindWindow(CWnd& within)
{
    const std::vector<Window*> found = FindWindows<Window>(within);
    return found.empty() ? nullptr : found.front();
}

// Panes that the customer sees at work.
template <class Pane>
std::vector<Pane*> FindShownPanes(CWnd& within)
{
    std::vector<Pane*> panes = FindWindows<Pane>(within);
    std::erase_if(panes, [](const Pane* pane) { return !pane->IsReady() || !pane->IsWindowVisible(); });
    return panes;
}
