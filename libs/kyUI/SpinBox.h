// Numbers with arrows in dialogs. Each is a member that takes a template's "number" over:
//
//     CKYSpinBox factor_{this, Item::Factor};
//     DDX_SpinBox(dx, factor_, settings_.factor, {10, 500}, 2); // 200 is shown as 2.00
#pragma once

#include "ui/Dialog.h"
#include "ui/Edits.h"

// Its value is a whole number, scaled by ten to the power of its decimals.
class CKYSpinBox : public CNumEdit
{
public:
    using CNumEdit::CNumEdit;

    void SetRange(CDataExchange::Range range, int decimals = 0);
    void SetValue(int value) { SetNumber(value / GetScale()); }
    std::optional<int> GetValue() const; // none: what is typed so far is out of range

protected:
    double GetScale() const;
    int delta_ = 1;
};

class CDeltaSpinBox : public CKYSpinBox
{
public:
    using CKYSpinBox::CKYSpinBox;
    void SetDelta(int step); // of the arrows, scaled like the value
};

// Carries the value both ways, and refuses one that is out of range. A box that is grey or hidden blocks no dialog.
void DDX_SpinBox(CDataExchange& dx, CKYSpinBox& box, int& value, CDataExchange::Range range, int decimals = 0);
