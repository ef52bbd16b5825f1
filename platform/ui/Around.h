// In which window of a kind another one lies.
#pragma once

#include "ui/Wnd.h"

// The window itself, if it is one of these.
template <class Wanted>
Wanted* FindAround(CWnd* window)
{
    for (; window; window = window->GetParent())
        if (auto* const found = dynamic_cast<Wanted*>(window)) return found;
    return nullptr;
}
