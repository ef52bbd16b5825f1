// The box in which settings pages offer the sizes of fonts.
#pragma once

#include "ui/Controls.h"

class CFontSizeCombo : public CComboBox
{
public:
    using CComboBox::CComboBox;

    void Fill();
    // 0 stands for the usual size. One that is none of ours is added, so a look at the page changes nothing.
    void SelectSize(int size);
    int GetSelectedSize() const;
};
