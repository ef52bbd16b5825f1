/*
 * Rebuilds the pane's tabs, a caption first and then bare numbers; tips and menus ask the data
 * manager for the caption.
 */
#include "alerts/signals/SignalTabCtrl.h"

#include "alerts/signals/SignalUIDataManager.h"

void CSignalTabCtrl::FillTabs(int count)
{
    RemoveAllTabs();
    InsertTab(-1, signals_.GetTabCaption(0));
    for (int tab = 1; tab < count; ++tab)
        InsertTab(-1, Format("  %d  ", tab));
    SetCurSel(0);
    RecalcLayout();
}

CString CSignalTabCtrl::GetToolTipText(int tab) const { return signals_.GetTabCaption(tab); }
