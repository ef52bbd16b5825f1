// All reports of an account, on the page that the configuration names for them.
#pragma once

struct CMatchReportRec;
class CMainFrame;

bool HasMatchReportPages();
void OpenMatchReportPage(CMainFrame& frame, const CMatchReportRec& report);
