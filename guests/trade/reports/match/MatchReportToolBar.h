// Stands in the menu bar's place above the reports of watched accounts: the ways to the other reports, their colors and
// fonts, the pages of a long list, and the box for symbols and numbers.
#pragma once

#include "bars/KYToolBar.h"

class CMatchReportToolBar : public CKYToolBar
{
public:
    using CKYToolBar::CKYToolBar;

    bool Create(CMainFrame& frame);

protected:
    bool OnCreateControl(BarItem& item) override;
    void OnControlsLoaded() override;
    void OnContextMenu(CPoint) override {}

private:
    void AddReportButtons();
};
