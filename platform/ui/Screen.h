// The monitors that windows can stand on, and the measures that layouts add for borders, captions and scroll bars.
#pragma once

#include "core/Geometry.h"

#include <vector>

struct Monitor {
    CRect rect;
    CRect workArea; // without the desktop's own bars
};

// In the desktop's order, the main one first.
std::vector<Monitor> GetMonitors();

// The one that holds most of the rectangle, or else the nearest.
Monitor MonitorFromRect(const CRect& rect);

// Everything drawn is measured for so many dots an inch.
inline constexpr int kDotsPerInch = 96;

inline constexpr int SM_CXSCREEN = 0;
inline constexpr int SM_CYSCREEN = 1;
inline constexpr int SM_CXVSCROLL = 2;
inline constexpr int SM_CYHSCROLL = 3;
inline constexpr int SM_CYCAPTION = 4;
inline constexpr int SM_CXBORDER = 5;
inline constexpr int SM_CYBORDER = 6;
inline constexpr int SM_CXDLGFRAME = 7;
inline constexpr int SM_CYDLGFRAME = 8;
inline constexpr int SM_CXHTHUMB = 10;
inline constexpr int SM_CXHSCROLL = 21;
inline constexpr int SM_CXSIZE = 30;
inline constexpr int SM_CYSIZE = 31;
inline constexpr int SM_CXFRAME = 32;
inline constexpr int SM_CYFRAME = 33;
inline constexpr int SM_CXEDGE = 45;
inline constexpr int SM_CYEDGE = 46;
inline constexpr int SM_CYMENUSIZE = 55;
inline constexpr int SM_CXVIRTUALSCREEN = 78;
inline constexpr int SM_CYVIRTUALSCREEN = 79;
inline constexpr int SM_CMONITORS = 80;

// 0 for a number that names no measure here.
int GetSystemMetrics(int index);

int GetColorDepth(); // of the main monitor, in bits
