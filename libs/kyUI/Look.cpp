#include "kyUI/Look.h"

#include <iterator>

namespace
{
constexpr COLORREF Hex(int rgb) { return RGB(rgb >> 16, rgb >> 8, rgb); }

constexpr KindLook kLooks[] = {
    {Hex(0x000000), Hex(0x1c1f26), Hex(0x343a47), Hex(0x4a5160), Hex(0xffffff), Hex(0x9aa3ad), Hex(0x3f78c4)},
    {Hex(0xe1f4fd), Hex(0xcfe6f4), Hex(0xb0d3e9), Hex(0x8fb3cc), Hex(0x000000), Hex(0x56697b), Hex(0x3f78c4)},
    {Hex(0xf1f2f2), Hex(0xe2e6ea), Hex(0xcbd5df), Hex(0xa9b4be), Hex(0x000000), Hex(0x5b6670), Hex(0x3f78c4)},
    {Hex(0x000000), Hex(0x202020), Hex(0x404040), Hex(0x909090), Hex(0xffffff), Hex(0xc8c8c8), Hex(0x60a0ff)},
    {Hex(0xb9e5fb), Hex(0xa6d6ef), Hex(0x88c0df), Hex(0x4f86aa), Hex(0x000000), Hex(0x33475a), Hex(0x2a62b0)},
    {Hex(0xd4dee3), Hex(0xc5d1d8), Hex(0xabbbc4), Hex(0x7b8993), Hex(0x000000), Hex(0x3c4852), Hex(0x2a62b0)},
};
} // namespace

const KindLook& GetKindLook(int kind) { return kLooks[kind >= 0 && kind < std::ssize(kLooks) ? kind : 3]; }

COLORREF MixColors(COLORREF first, COLORREF second, int percentOfSecond)
{
    const auto mix = [&](int (*part)(COLORREF)) {
        return part(first) + (part(second) - part(first)) * percentOfSecond / 100;
    };
    return RGB(mix(GetRValue), mix(GetGValue), mix(GetBValue));
}
