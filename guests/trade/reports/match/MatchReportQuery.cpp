/*
 * Finds the address of an account's report page in the menu configuration, by a type for stocks or
 * for contracts, and opens it in the frame with the account in place of "%s". HasMatchReportPages
 * asks for both addresses, so a caller may offer the link whatever kind a report has.
 */
#include "trade/reports/match/MatchReportQuery.h"

#include "frame/MainFrame.h"
#include "menus/MenuConfig.h"
#include "program/FrameMgr.h"
#include "trade/reports/match/MatchReportRec.h"

namespace
{
constexpr int kOfStocks = 60, kOfContracts = 61;

CString GetAddress(int type) { return GetFrameMgr()->GetMenuConfig().GetMenuUrlByType(type); }
} // namespace

bool HasMatchReportPages() { return !GetAddress(kOfStocks).empty() && !GetAddress(kOfContracts).empty(); }

void OpenMatchReportPage(CMainFrame& frame, const CMatchReportRec& report)
{
    const CString address = GetAddress(report.isContract ? kOfContracts : kOfStocks);
    if (!address.empty()) frame.OpenLink(Replace(address, "%s", report.account));
}
