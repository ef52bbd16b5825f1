#include "pages/Editing.h"

#include "ui/Controls.h"

bool IsEditing()
{
    CWnd* const focus = GetFocus();
    return dynamic_cast<CEdit*>(focus) || dynamic_cast<CComboBox*>(focus) || dynamic_cast<CDateTimeCtrl*>(focus);
}
