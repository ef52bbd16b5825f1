// A scroll bar and a box that stand among a pane's own drawing and wear its colors.
#pragma once

#include "ui/ControlColors.h"
#include "ui/ScrollBar.h"

// A bar that has nothing to scroll stays, and does nothing.
class CFlatScrollbar : public CScrollBar
{
public:
    static constexpr int kThickness = 15;

    using CScrollBar::CScrollBar;
    bool Create(CWnd& parent, int id, int colorKind, const CRect& rect = {});
    void ColorSetChange(int colorKind);
};

// A list that drops down; CBN_SELENDOK tells of a choice.
class CKYCustomizeComboBox : public CComboBox
{
public:
    bool Create(CWnd& parent, int id, const CRect& rect = {});

    void SetComboBackClr(COLORREF color) { SetColor(colors_.ground, color); }
    void SetComboForeClr(COLORREF color) { SetColor(colors_.text, color); }
    void SetComboBorderClr(COLORREF color) { SetColor(colors_.border, color); }

private:
    void SetColor(COLORREF& which, COLORREF color);

    ControlColors colors_{RGB(255, 255, 255), RGB(0, 0, 0), RGB(169, 180, 190)};
};

namespace LayoutUIUtil
{
void CalcFitComboBoxWidth(CComboBox& box); // widens it to its longest text
}
