// The customer's fonts for windows that stand in no pane.
#pragma once

#include "draw/Fonts.h"

class CFontService
{
public:
    int GetDefaultFontSize() const;
    CString GetTextFontFace() const;
    CString GetDigitFontFace() const;

    // Without a face or a size it has his own.
    CFontRef GetFontOfKind(FontKind kind, const CString& face = {}, int size = 0) const;

    int StepFontSize(int size, bool up) const; // 0: there is none beyond
};
