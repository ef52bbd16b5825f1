// The boxes in which settings pages offer sizes and faces.
#pragma once

#include "ui/Controls.h"

class CFontSizeCombo : public CComboBox
{
public:
    using CComboBox::CComboBox;

    void Fill();
    void SelectSize(int size); // the smallest, if it is none of ours
    int GetSelectedSize() const;
};

class CFontFaceCombo : public CComboBox
{
public:
    using CComboBox::CComboBox;

    // With the faces that are installed. The chosen one is offered in any case: a page may come from another machine.
    void SelectFace(const CString& face);
    CString GetSelectedFace() const { return GetLBText(GetCurSel()); }
};
