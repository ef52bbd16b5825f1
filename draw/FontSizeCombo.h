// The box in which settings pages offer the sizes of fonts.
#pragma once

#include "ui/Controls.h"

class CFontSizeCombo : public CComboBox
{
public:
    using CComboBox::CComboBox;

    void Fill();
    void SelectSize(int size); // one that is none of ours is added, so a look at the page changes nothing
    int GetSelectedSize() const;
};
