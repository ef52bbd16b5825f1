#include "draw/FontCombos.h"

#include "base/SysParam.h"
#include "draw/Fonts.h"
#include "resources/Texts.h"

void CFontSizeCombo::Fill()
{
    ResetContent();
    for (const int size : kFontSizes)
        AddString(Format(text::FontSize, size), size);
}

void CFontSizeCombo::SelectSize(int size) { SetCurSel(std::max(FindItemData(size), 0)); }

int CFontSizeCombo::GetSelectedSize() const
{
    return GetCurSel() < 0 ? GetSysParam().fontSize : static_cast<int>(GetItemData(GetCurSel()));
}

void CFontFaceCombo::SelectFace(const CString& face)
{
    if (GetCount() == 0) {
        for (const CString& installed : GetFontFaces())
            AddString(installed);
    }
    const int found = FindStringExact(face);
    SetCurSel(found >= 0 ? found : AddString(face));
}
