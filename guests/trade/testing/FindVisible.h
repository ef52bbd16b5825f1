// The first window of a class that the customer sees, at this window or below it; null when there is none.
#pragma once

#include "ui/Wnd.h"

template <class Wanted>
Wanted* FindVisible(CWnd& window)
{
    if (auto* const wanted = dynamic_cast<Wanted*>(&window); wanted && wanted->IsWindowVisible()) return wanted;
    for (CWnd* const child : window.GetChildren())
        if (Wanted* const found = FindVisible<Wanted>(*child)) return found;
    return nullptr;
}
