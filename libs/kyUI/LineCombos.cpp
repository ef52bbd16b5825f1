#include "kyUI/LineCombos.h"

#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kChoices = 5;
}

void CKyLineComboBox::Fill(int first)
{
    while (GetCount() < kChoices)
        AddString(Format("%d", first + GetCount()));
}

void CKyLineComboBox::DrawItem(CDC& dc, const DrawnItem& item)
{
    constexpr int kInset = 4;
    if (item.index < 0) return;
    const bool isMarked = item.isSelected && !item.isField;
    dc.FillSolidRect(item.rect, GetSysColor(isMarked ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    CPen pen = GetPen(item.index);
    pen.color = GetSysColor(isMarked ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT);
    const CDCPenSelector selected(dc, pen);
    const int y = item.rect.CenterPoint().y;
    dc.Polyline({{item.rect.left + kInset, y}, {item.rect.right - kInset, y}});
}

void CKyLineStyleComboBox::SetPenStyle(int style)
{
    Fill(PS_SOLID);
    SetCurSel(std::clamp(style, 0, kChoices - 1));
}

CPen CKyLineStyleComboBox::GetPen(int index) const { return {.style = index}; }

void CKyLineWidthComboBox::SetPenWidth(int width)
{
    Fill(1);
    SetCurSel(std::clamp(width, 1, kChoices) - 1);
}

CPen CKyLineWidthComboBox::GetPen(int index) const { return {.style = PS_ENDCAP_FLAT, .width = index + 1}; }
