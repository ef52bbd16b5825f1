// Colours as the program's settings, files and peers hold them: 0x00BBGGRR.
#pragma once

#include <cstdint>

// A type of its own, so that a plain number is not taken for a colour by accident.
struct COLORREF {
    std::uint32_t value = 0;
    friend bool operator==(COLORREF, COLORREF) = default;
};

// Red lies lowest: RGB(255, 128, 0) is 0x000080FF. Only the low eight bits of each part count, so
// 256 becomes 0.
constexpr COLORREF RGB(int red, int green, int blue)
{
    const auto part = [](int value) { return static_cast<std::uint32_t>(value) & 0xFF; };
    return {part(red) | part(green) << 8 | part(blue) << 16};
}

constexpr int GetRValue(COLORREF color) { return static_cast<int>(color.value & 0xFF); }
constexpr int GetGValue(COLORREF color) { return static_cast<int>(color.value >> 8 & 0xFF); }
constexpr int GetBValue(COLORREF color) { return static_cast<int>(color.value >> 16 & 0xFF); }
