// A page of a running program with nothing but a quick report.
#pragma once

#include "trade/reports/quick/QuickReportModeData.h"
#include "trade/reports/quick/QuickReportPaneWnd.h"

class CMainFrame;

class CQuickReportPage
{
public:
    explicit CQuickReportPage(CMainFrame& frame); // it comes to the front

    CQuickReportPaneWnd& GetPane() const;
    void Show(int layout, CQuickReportModeData::SyncType sync = CQuickReportModeData::None);

private:
    CMainFrame& frame_;
};
