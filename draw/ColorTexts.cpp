/*
 * Writes a colour as six hexadecimal digits and reads it back; what ColorToHexText writes,
 * HexTextToColor turns into the same red, green and blue.
 */
#include "draw/ColorTexts.h"

CString ColorToHexText(COLORREF color)
{
    return Format("%02X%02X%02X", GetRValue(color), GetGValue(color), GetBValue(color));
}

COLORREF HexTextToColor(const CString& text)
{
    if (text.size() < 6) return {0xFFFFFFFF};
    const auto digit = [&](int at) { return std::max(0, Find("0123456789ABCDEF", text.substr(at, 1))); };
    const auto part = [&](int at) { return 16 * digit(at) + digit(at + 1); };
    return RGB(part(0), part(2), part(4));
}
