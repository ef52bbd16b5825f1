// For windows whose rows may move while the customer clicks: a double click means what its first half hit.
#pragma once

#include "core/Thread.h"
#include "ui/Input.h"
#include "ui/Seen.h"
#include "ui/Wnd.h"

#include <functional>

template <class Base>
class CSteadyDoubleClick : public Base
{
public:
    using Base::Base;

    // Its owner has shown other rows or fields of its own accord: a press that follows at once was meant for the former
    // ones, and neither a double click nor one for the menu does anything.
    void OnTurned() { turned_ = GetTickCount(); }

    bool WindowProc(const Msg& msg) override
    {
        if (const auto* const press = msg.Get(WM_LBUTTONDOWN)) {
            if (HasBeenSeen(turned_)) meant_ = MakeDoubleClick(std::get<CPoint>(*press));
            else meant_ = [] {};
        }
        if (msg.Get(WM_CONTEXTMENU) && !HasBeenSeen(turned_)) return true;
        const std::function<void()> act = msg.Get(WM_LBUTTONDBLCLK) ? std::exchange(meant_, nullptr) : nullptr;
        if (!act) return Base::WindowProc(msg);
        act(); // the window may end in there
        return true;
    }

protected:
    // What a double click there does; none: it comes to OnLButtonDblClk. This is asked before the first press itself
    // does anything, and may be done after many changes: it keeps a symbol or a record, never a row's number.
    virtual std::function<void()> MakeDoubleClick(CPoint) { return {}; }

private:
    std::function<void()> meant_;
    std::int64_t turned_ = 0;
};
