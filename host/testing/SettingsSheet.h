// The settings sheet of a pane in the hands of a customer.
#pragma once

#include "resources/dialogs/Panes.h"
#include "ui/Dialog.h"

// As a click on the page's tab does.
inline void OpenSettingsPage(CDialog& sheet, int page)
{
    CTabCtrl& tabs = *sheet.GetDlgItem(dialog::PaneSettings::Tabs);
    tabs.SetCurSel(page);
    tabs.NotifyParent(TCN_SELCHANGE(page));
}
