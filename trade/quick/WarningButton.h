// A button that may have a text color of its own.
#pragma once

#include "kyUI/Buttons.h"

class CCustomButton5 : public CKYIconButton
{
public:
    CCustomButton5() { SetXButtonStyle(Style::Framed); }
    void SetColorText(std::optional<COLORREF> color) // none: as the others
    {
        color_ = color;
        Invalidate();
    }

protected:
    Colors GetColors() const override
    {
        Colors colors = CKYIconButton::GetColors();
        colors.text = color_.value_or(colors.text);
        return colors;
    }

private:
    std::optional<COLORREF> color_;
};
