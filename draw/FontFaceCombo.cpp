#include "draw/FontFaceCombo.h"

#include "resources/texts/Controls.h"
#include "ui/Font.h"

void CFontFaceCombo::Fill()
{
    ResetContent();
    AddString(text::ProgramFace);
    for (const CString& face : GetFontFaces())
        AddString(face);
}

void CFontFaceCombo::SelectFace(const CString& face)
{
    const int found = face.empty() ? 0 : FindStringExact(face);
    SetCurSel(found >= 0 ? found : AddString(face));
}

CString CFontFaceCombo::GetFace() const { return GetCurSel() > 0 ? GetLBText(GetCurSel()) : CString(); }
