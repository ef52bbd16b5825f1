#pragma once

// Tabs that a window draws itself: a click on them turns a page and does nothing else. It counts as soon as they have
// come.
class ITurnsPages
{
protected:
    ~ITurnsPages() = default;
};
