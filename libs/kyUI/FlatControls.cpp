/*
 * Gives a native scroll bar and a drop-down list the colors of their surroundings, handed over
 * once the control exists and again when they change. A helper also widens a combo box to fit its
 * items.
 */
#include "kyUI/FlatControls.h"

#include "kyUI/Look.h"
#include "ui/Font.h"

bool CFlatScrollbar::Create(CWnd& parent, int id, int colorKind, const CRect& rect)
{
    if (!CScrollBar::Create(parent, id, rect)) return false;
    ColorSetChange(colorKind);
    return true;
}

void CFlatScrollbar::ColorSetChange(int colorKind)
{
    const KindLook& look = GetKindLook(colorKind);
    SetControlColors(*this, {.ground = look.face, .text = look.grey, .border = look.border});
}

bool CKYCustomizeComboBox::Create(CWnd& parent, int id, const CRect& rect)
{
    if (!CControl::Create(parent, {.kind = ControlKind::DropDownList, .id = id, .rect = rect})) return false;
    SetControlColors(*this, colors_);
    return true;
}

void CKYCustomizeComboBox::SetColor(COLORREF& which, COLORREF color)
{
    if (std::exchange(which, color) != color) SetControlColors(*this, colors_);
}

void LayoutUIUtil::CalcFitComboBoxWidth(CComboBox& box)
{
    constexpr int kArrowAndMargins = 32;
    if (!box.GetParent()) return;
    // MoveWindow takes the parent's coordinates, so the place is converted by way of the screen.
    // Starting from the present size, the box can grow but not shrink: a text 80 wide asks for
    // 112.
    CRect rect = box.GetClientRect().Offset(box.GetParent()->ScreenToClient(box.ClientToScreen({})));
    for (int item = 0; item < box.GetCount(); ++item) {
        const int width = GetTextExtent(box.GetFont(), box.GetLBText(item)).cx + kArrowAndMargins;
        rect.right = std::max(rect.right, rect.left + width);
    }
    box.MoveWindow(rect);
}
