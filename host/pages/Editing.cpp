#include "pages/Editing.h"

#include "kyUI/HtmlCtrl.h"

bool IsEditing()
{
    CWnd* const focus = GetFocus();
    const auto* const page = dynamic_cast<CKYHtmlCtrl*>(focus);
    return (page && page->TakesText()) || dynamic_cast<CEdit*>(focus) || dynamic_cast<CComboBox*>(focus) ||
           dynamic_cast<CDateTimeCtrl*>(focus);
}
