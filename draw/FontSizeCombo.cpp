#include "draw/FontSizeCombo.h"

#include "draw/Fonts.h"
#include "resources/texts/Panes.h"

void CFontSizeCombo::Fill()
{
    ResetContent();
    for (const int size : kFontSizes)
        AddString(Format(text::FontSize, size), size);
}

void CFontSizeCombo::SelectSize(int size)
{
    const int shown = GetFontSizeInUse(size);
    const int found = FindItemData(shown);
    SetCurSel(found >= 0 ? found : AddString(Format(text::FontSize, shown), shown));
}

int CFontSizeCombo::GetSelectedSize() const
{
    const int shown = GetCurSel() < 0 ? 0 : static_cast<int>(GetItemData(GetCurSel()));
    return shown == GetFontSizeInUse(0) ? 0 : shown;
}
