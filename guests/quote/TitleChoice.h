// The controls with which a customer chooses the columns of a quote table: the sets by name, and what the chosen one
// shows. A member of the dialog that has them.
#pragma once

#include "ui/Dialog.h"

class CTitleChoice
{
public:
    CTitleChoice(CDialog& dialog, ControlId<CComboBox> titles, ControlId<CEdit> fields);

    void FillTitles(const CString& selected); // an unknown one: the default set
    CString GetTitleID() const;               // empty while there is none
    void ShowFields();                        // after a choice

    // With the editor of the columns. The dialog may be gone afterwards.
    void NewTitle();
    void EditTitle();

private:
    CDialog& dialog_;
    CComboBox titles_;
    CEdit fields_;
    std::vector<CString> ids_; // side by side with the items of the box
};
