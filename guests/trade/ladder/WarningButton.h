// A button whose text may warn him.
#pragma once

#include "kyUI/Buttons.h"

class CCustomButton5 : public CKYIconButton
{
public:
    CCustomButton5() { SetXButtonStyle(Style::Framed); }
    void SetCaption(const CString& text, bool isWarning)
    {
        isWarning_ = isWarning;
        SetWindowText(text);
        // The color depends on isWarning_ and can change while the text stays the same, so the
        // button is painted anew each time.
        Invalidate();
    }

protected:
    Colors GetColors() const override
    {
        constexpr COLORREF kWarning = RGB(255, 0, 0);
        Colors colors = CKYIconButton::GetColors();
        // Only the text changes; the rest stays as the base class gives it.
        if (isWarning_) colors.text = kWarning;
        return colors;
    }

private:
    bool isWarning_ = false;
};
