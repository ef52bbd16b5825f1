/*
 * Puts the window together from its ladder, bars and settings, and runs its settings dialog.
 */
#include "trade/quick/QuickTradeWnd3.h"

#include "trade/quick/SettingsSheet.h"

CQuickTradeWnd3::CQuickTradeWnd3()
    : CQuickTradeWnd({.ladder = std::make_unique<CQTPriceWnd3>(),
                      .quickBar = std::make_unique<CQuickBarWnd>(),
                      .stocks = std::make_unique<CQTSideBarStk5>(),
                      .futures = std::make_unique<CQTSideBar5>(),
                      .settings = std::make_unique<CQTModeData3>()})
{
}

bool CQuickTradeWnd3::RunSettingsDialog()
{
    CQTSettingDlg dialog(GetSettings());
    // Messages run while the dialog is open and may end this window, so self is asked before
    // members are used.
    const WndPtr<CQuickTradeWnd3> self(this);
    if (!dialog.Edit(*this) || !self || !GetSafeHwnd()) return false;
    TakeEdited(dialog.GetSettings());
    return true;
}
