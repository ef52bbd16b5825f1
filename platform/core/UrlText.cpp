/*
 * Turns bytes into form text and back, one byte at a time, so a character of several bytes becomes
 * several codes.
 */
#include "core/UrlText.h"

namespace
{
bool IsPlain(char byte)
{
    return (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z') || (byte >= '0' && byte <= '9');
}

int HexValue(char digit)
{
    if (digit >= '0' && digit <= '9') return digit - '0';
    if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
    return digit >= 'A' && digit <= 'F' ? digit - 'A' + 10 : -1;
}
} // namespace

CString UrlDecode(std::string_view text)
{
    CString bytes;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '%') {
            bytes += text[i] == '+' ? ' ' : text[i];
            continue;
        }
        // Neither digit is read beyond the end, and the second only after a valid first. "a%2Fb%4"
        // gives "a/b": 2 and 15 make 47, the slash, and the cut code ends the loop.
        const int high = i + 2 < text.size() ? HexValue(text[i + 1]) : -1;
        const int low = high >= 0 ? HexValue(text[i + 2]) : -1;
        if (low < 0) break;
        bytes += static_cast<char>(high << 4 | low);
        i += 2;
    }
    return bytes;
}

CString UrlEncode(std::string_view bytes)
{
    constexpr std::string_view kDigits = "0123456789ABCDEF";
    CString text;
    text.reserve(bytes.size() * 2);
    for (const char byte : bytes) {
        if (IsPlain(byte)) text += byte;
        else if (byte == ' ') text += '+';
        else {
            text += '%';
            // Without the cast, a byte from 0x80 on could be negative and so would be its index;
            // 0xE4 gives "%E4".
            text += kDigits[static_cast<std::uint8_t>(byte) >> 4];
            text += kDigits[byte & 15];
        }
    }
    return text;
}
