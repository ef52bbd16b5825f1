// Keys that reach the program wherever the user types, when he holds the Control key. On a desktop that does not allow
// it they work in the program's own windows.
#pragma once

#include "ui/Message.h"

inline constexpr Message<void(int key)> WM_HOTKEY{0x8065};

// The window is told once for each press of the key, one of the VK_ numbers.
void RegisterHotKey(HWND window, int key);
void UnregisterHotKey(int key);

// False: it is registered for the program's own windows alone, or not at all.
bool IsHeardEverywhere(int key);
