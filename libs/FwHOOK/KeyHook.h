// The keys that the program takes from the whole desktop, each together with Control. It holds them only between Start
// and Stop.
#pragma once

#include "ui/Message.h"

class CKeyHook
{
public:
    CKeyHook() = default;
    ~CKeyHook() { Stop(); }
    CKeyHook(const CKeyHook&) = delete;
    CKeyHook& operator=(const CKeyHook&) = delete;

    void Start(HWND target); // it gets WM_HOTKEY
    void Stop();

    // VK_ numbers, in place of those before; also while it runs.
    void SetKeys(std::vector<int> keys);

private:
    HWND target_;
    std::vector<int> keys_;
};
