// Windows that want to hear of something, in the order in which they came. They may come and go while they are told.
#pragma once

#include "ui/Message.h"

class CNotifyWndList
{
public:
    bool Add(HWND window);    // false: it is there already
    bool Remove(HWND window); // false: it is not there
    bool Has(HWND window) const { return window && std::ranges::count(windows_, window) > 0; }

    template <class R, class... A>
    void Send(const message::Call<R, A...>& call)
    {
        ++sending_;
        for (std::size_t place = 0; place < windows_.size(); ++place)
            if (windows_[place]) SendMessage(windows_[place], call);
        if (--sending_ == 0) std::erase(windows_, HWND{});
    }

private:
    std::vector<HWND> windows_; // one that went while the others are told leaves its place empty
    int sending_ = 0;
};
