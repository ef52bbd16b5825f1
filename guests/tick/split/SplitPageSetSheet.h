// The settings of a page that shows a list.
#pragma once

#include "draw/FontFaceCombo.h"
#include "draw/FontSizeCombo.h"
#include "tick/split/SplitParameters.h"
#include "ui/Dialog.h"

class CSplitPageSetSheet : public CDialog
{
public:
    CSplitPageSetSheet(CWnd* owner, SplitParameters parameters);
    ~CSplitPageSetSheet() override;

    const SplitParameters& GetParameters() const { return parameters_; } // as he confirmed them

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void ShowList();
    void OnChooseList();
    void SelectCount(int place);

    // Replaced only in OnOK, so after a cancelled dialog it is still what the constructor
    // received.
    SplitParameters parameters_;
    // Must stay declared after parameters_: the constructor moves its argument there and copies
    // this one from it.
    SplitParameters edited_;
    CComboBox firstRow_;
    CComboBox secondRow_;
    CFontSizeCombo sizes_;
    CFontFaceCombo textFaces_;
    CFontFaceCombo digitFaces_;
};
