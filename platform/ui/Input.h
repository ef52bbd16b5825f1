// What mouse and keyboard tell a window.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "ui/Message.h"

#include <optional>

// What is held down meanwhile.
struct Keys {
    bool control = false;
    bool shift = false;
    bool alt = false;
    bool leftButton = false;
    bool rightButton = false;
    bool middleButton = false;
};

struct Key {
    int code = 0; // one of the VK_ numbers, a letter or a digit
    Keys held;
    bool isRepeated = false; // the user keeps it down
    bool isOnPad = false;    // the number pad
};

// Points lie in the window, except where a comment says otherwise.
inline constexpr Message<void(Key)> WM_KEYDOWN{0x100};
inline constexpr Message<void(Key)> WM_KEYUP{0x101};
inline constexpr Message<void(CString text)> WM_CHAR{0x102}; // a typed character
inline constexpr Message<void(Keys, CPoint)> WM_MOUSEMOVE{0x200};
inline constexpr Message<void(Keys, CPoint)> WM_LBUTTONDOWN{0x201};
inline constexpr Message<void(Keys, CPoint)> WM_LBUTTONUP{0x202};
inline constexpr Message<void(Keys, CPoint)> WM_LBUTTONDBLCLK{0x203};
inline constexpr Message<void(Keys, CPoint)> WM_RBUTTONDOWN{0x204};
inline constexpr Message<void(Keys, CPoint)> WM_RBUTTONUP{0x205};
inline constexpr Message<void(Keys, CPoint)> WM_RBUTTONDBLCLK{0x206};
inline constexpr Message<void(Keys, CPoint)> WM_MBUTTONDOWN{0x207};
inline constexpr Message<void(Keys, CPoint)> WM_MBUTTONUP{0x208};
inline constexpr Message<void(CPoint onScreen)> WM_CONTEXTMENU{0x7B};

// Keys that type no letter and no digit.
inline constexpr int VK_BACK = 8;
inline constexpr int VK_TAB = 9;
inline constexpr int VK_CLEAR = 12; // the middle of the number pad without Num Lock
inline constexpr int VK_RETURN = 13;
inline constexpr int VK_SHIFT = 16;
inline constexpr int VK_CONTROL = 17;
inline constexpr int VK_MENU = 18;
inline constexpr int VK_ESCAPE = 27;
inline constexpr int VK_SPACE = 32;
inline constexpr int VK_PRIOR = 33;
inline constexpr int VK_NEXT = 34;
inline constexpr int VK_END = 35;
inline constexpr int VK_HOME = 36;
inline constexpr int VK_LEFT = 37;
inline constexpr int VK_UP = 38;
inline constexpr int VK_RIGHT = 39;
inline constexpr int VK_DOWN = 40;
inline constexpr int VK_INSERT = 45;
inline constexpr int VK_DELETE = 46;
inline constexpr int VK_APPS = 93;
inline constexpr int VK_NUMPAD0 = 96; // and the other digits after it
inline constexpr int VK_MULTIPLY = 106;
inline constexpr int VK_ADD = 107;
inline constexpr int VK_SUBTRACT = 109;
inline constexpr int VK_DECIMAL = 110;
inline constexpr int VK_DIVIDE = 111;
inline constexpr int VK_F1 = 112; // and F2 to F12 after it
inline constexpr int VK_F10 = 121;
inline constexpr int VK_SCROLL = 145;
inline constexpr int VK_SLASH = 191;

// How the pointer looks.
enum class Cursor { Arrow, Hand, Cross, Wait, No, Text, SizeWidth, SizeHeight, SizeAll };

// The one that the key bears on the number pad, whatever Num Lock says; none: it bears none.
std::optional<int> GetPadFigure(const Key& key);

CString GetKeyName(int virtualKey, const Keys& held = {}); // "Ctrl+F5"

// What is held down at this moment.
Keys GetHeldKeys();
CPoint GetCursorPos(); // on the screen
