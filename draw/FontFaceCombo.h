// The box in which settings pages offer the faces of fonts. An empty face is the program's own.
#pragma once

#include "ui/Controls.h"

class CFontFaceCombo : public CComboBox
{
public:
    using CComboBox::CComboBox;

    void Fill();
    void SelectFace(const CString& face); // one that is not installed here stays the chosen one
    CString GetFace() const;
};
