/*
 * A button that keeps one colour, shows it as a swatch and lets the customer choose another from a
 * popup. DropDown gives the popup the palette and the present colour; the choice comes back as
 * CPN_SELENDOK, which both constructors bind to OnChosen.
 */
#include "chart/ColorPicker.h"

#include "kyUI/ColorPopup.h"
#include "ui/DC.h"

namespace
{
// Greys and seven hues, each from dark to light.
std::vector<COLORREF> MakePalette()
{
    constexpr int kShades = 8;
    constexpr std::array<int, 3> kHues[] = {
        {255, 0, 0}, {255, 128, 0}, {255, 255, 0}, {0, 255, 0}, {0, 255, 255}, {0, 0, 255}, {255, 0, 255}};
    std::vector<COLORREF> palette;
    for (int shade = 0; shade < kShades; ++shade) {
        const int grey = 255 * shade / (kShades - 1);
        // Shades 0 to 3 darken and 4 to 7 lighten. A full 255 runs 102, 153, 204, 255 and then
        // stays, while a 0 stays until shade 3 and then runs 51, 102, 153, 204.
        const auto mix = [shade](int full) {
            return shade < 4 ? full * (shade + 2) / 5 : full + (255 - full) * (shade - 3) / 5;
        };
        palette.push_back(RGB(grey, grey, grey));
        for (const auto& [red, green, blue] : kHues)
            palette.push_back(RGB(mix(red), mix(green), mix(blue)));
    }
    return palette;
}
} // namespace

CKyColorPicker::CKyColorPicker() { On(CPN_SELENDOK, &CKyColorPicker::OnChosen); }

CKyColorPicker::CKyColorPicker(CDialog* dialog, ControlId<CButton> id) : CButton(dialog, id)
{
    On(CPN_SELENDOK, &CKyColorPicker::OnChosen);
}

void CKyColorPicker::SetColor(COLORREF color)
{
    color_ = color;
    Invalidate();
}

void CKyColorPicker::DropDown()
{
    CMyXTColorPopup::Show(GetWindowRect().Inflate(-1, -1), *this, {MakePalette(), color_, default_});
}

void CKyColorPicker::OnChosen(COLORREF color)
{
    // The colour is stored before the parent hears of it.
    SetColor(color);
    NotifyParent(CPN_COLORCHOSEN());
}

void CKyColorPicker::DrawItem(CDC& dc, const DrawnItem& item)
{
    if (!item.isDisabled) DrawSwatch(dc, item.rect.Inflate(-5, -5), color_);
}
