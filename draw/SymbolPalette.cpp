#include "draw/SymbolPalette.h"

namespace
{
constexpr COLORREF kHues[] = {RGB(128, 128, 128), RGB(255, 0, 0), RGB(255, 128, 0), RGB(230, 210, 0),
                              RGB(0, 200, 0), RGB(0, 200, 220), RGB(40, 100, 255), RGB(210, 40, 230)};

// Percent of white, or of black when negative: for a black, a blue and a white ground.
constexpr int kShades[][8] = {
    {0, 15, 30, 45, 60, 75, 90, -20},
    {-10, -20, -30, -42, -54, -66, -78, -90},
    {0, -12, -24, -36, -48, -60, -75, -90},
};

COLORREF Shade(COLORREF hue, int percent)
{
    const auto shade = [percent](int part) { return part + (percent < 0 ? part : 255 - part) * percent / 100; };
    return RGB(shade(GetRValue(hue)), shade(GetGValue(hue)), shade(GetBValue(hue)));
}
} // namespace

std::vector<COLORREF> LoadSelectSymbolColors(int scheme)
{
    std::vector<COLORREF> palette;
    for (const int percent : kShades[static_cast<unsigned>(scheme) % std::size(kShades)])
        for (const COLORREF hue : kHues)
            palette.push_back(Shade(hue, percent));
    return palette;
}
