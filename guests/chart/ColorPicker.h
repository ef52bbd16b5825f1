// A button that shows a colour, and drops down a palette from which to choose another. It has the style ownerDrawn.
#pragma once

#include "ui/Controls.h"

inline constexpr Message<void()> CPN_COLORCHOSEN{1223};

class CKyColorPicker : public CButton
{
public:
    CKyColorPicker();
    CKyColorPicker(CDialog* dialog, ControlId<CButton> id);

    COLORREF GetColor() const { return color_; }
    void SetColor(COLORREF color);
    void SetDefaultColor(COLORREF color) { default_ = color; }
    void DropDown(); // its parent calls this for the button's command

protected:
    void DrawItem(CDC& dc, const DrawnItem& item) override;

private:
    void OnChosen(COLORREF color);

    COLORREF color_;
    COLORREF default_;
};
