// Boxes whose items are lines. Their template has the style ownerDrawn.
#pragma once

#include "ui/Controls.h"

struct CPen;

class CKyLineComboBox : public CComboBox
{
public:
    using CComboBox::CComboBox;

protected:
    void Fill(int first);
    virtual CPen GetPen(int index) const = 0;
    void DrawItem(CDC& dc, const DrawnItem& item) override;
};

// From PS_SOLID to PS_DASHDOTDOT.
class CKyLineStyleComboBox : public CKyLineComboBox
{
public:
    using CKyLineComboBox::CKyLineComboBox;
    void SetPenStyle(int style);
    int GetPenStyle() const { return GetCurSel(); }

protected:
    CPen GetPen(int index) const override;
};

// From 1 to 5 pixels.
class CKyLineWidthComboBox : public CKyLineComboBox
{
public:
    using CKyLineComboBox::CKyLineComboBox;
    void SetPenWidth(int width);
    int GetPenWidth() const { return GetCurSel() + 1; }

protected:
    CPen GetPen(int index) const override;
};
