/*
 * Keeps a colour and paints it as a swatch; the palette sends its choice to the button, which
 * takes it over and then tells its parent.
 */
#include "chart/ColorPicker.h"

#include "kyUI/ColorPopup.h"
#include "ui/DC.h"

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
    CMyXTColorPopup::Show(GetWindowRect().Inflate(-1, -1), *this, {LoadSelectSymbolColors(), color_, default_});
}

void CKyColorPicker::OnChosen(COLORREF color)
{
    // The colour is set first, so that the parent can already read it with GetColor.
    SetColor(color);
    NotifyParent(CPN_COLORCHOSEN());
}

void CKyColorPicker::DrawItem(CDC& dc, const DrawnItem& item)
{
    if (!item.isDisabled) DrawSwatch(dc, item.rect.Inflate(-5, -5), color_);
}
