/*
 * Reads the customer's font settings and makes fonts from a set of its own for each request,
 * leaving no shared set changed.
 */
#include "alerts/touch/FontService.h"

#include "base/SysParam.h"

int CFontService::GetDefaultFontSize() const { return GetSysParam().fontSize; }
CString CFontService::GetTextFontFace() const { return GetSysParam().textFont; }
CString CFontService::GetDigitFontFace() const { return GetSysParam().digitFont; }

CFontRef CFontService::GetFontOfKind(FontKind kind, const CString& face, int size) const
{
    CModeFontSet fonts;
    fonts.SetFontSize(size);
    fonts.SetFontFaces(face, face);
    return fonts.GetFont(kind);
}

int CFontService::StepFontSize(int size, bool up) const
{
    // Asked first, so that 0 can stand for no further step.
    return CanStepFontSize(size, up) ? GetFontSizeStep(size, up ? 1 : -1) : 0;
}
