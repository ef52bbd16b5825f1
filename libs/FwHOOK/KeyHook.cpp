#include "FwHOOK/KeyHook.h"

#include "ui/HotKey.h"

void CKeyHook::Start(HWND target)
{
    Stop();
    target_ = target;
    for (const int key : keys_)
        RegisterHotKey(target_, key);
}

void CKeyHook::Stop()
{
    if (!std::exchange(target_, {})) return;
    for (const int key : keys_)
        UnregisterHotKey(key);
}

void CKeyHook::SetKeys(std::vector<int> keys)
{
    const HWND target = target_;
    Stop();
    keys_ = std::move(keys);
    if (target) Start(target);
}
