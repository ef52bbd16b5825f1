#include "draw/FontSizeCombo.h"

#include "base/SysParam.h"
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
    const int found = FindItemData(size);
    SetCurSel(found >= 0 ? found : AddString(Format(text::FontSize, size), size));
}

int CFontSizeCombo::GetSelectedSize() const
{
    return GetCurSel() < 0 ? GetSysParam().fontSize : static_cast<int>(GetItemData(GetCurSel()));
}
