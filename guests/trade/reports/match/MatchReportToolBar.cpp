#include "trade/reports/match/MatchReportToolBar.h"

#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "program/FrameMgr.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Trading.h"
#include "resources/menus/Bars.h"

#include <ranges>

namespace
{
// The configuration names them by these numbers. The last one has no button.
constexpr int kFirstReport = 8, kHiddenReport = 14;

struct Reports {
    std::vector<CommandId> commands;
    bool areAll = true; // false: what stands before them is unknown
};

// Of his own accounts, so he must be logged in to trade.
Reports GetReports()
{
    Reports reports;
    if (!DealMgr() || !DealMgr()->IsLoggedIn()) return reports;
    const std::vector<int> numbers = GetFrameMgr()->GetMenuConfig().GetStartPageCodes(GetReportMenuId());
    for (const int number : std::views::reverse(numbers)) {
        reports.areAll = number >= kFirstReport && number <= kHiddenReport;
        if (!reports.areAll) break;
        if (number != kHiddenReport) reports.commands.push_back({cmd::OpenReport.first + number - kFirstReport});
    }
    std::ranges::reverse(reports.commands);
    return reports;
}
} // namespace

bool CMatchReportToolBar::Create(CMainFrame& frame)
{
    if (!CKYToolBar::Create(frame, toolbar::MatchReport.value, LoadString(toolbar::MatchReport.value))) return false;
    EnableDocking({});
    frame.AddBar(*this, Side::Top);
    frame.ShowControlBar(*this, false);
    return true;
}

bool CMatchReportToolBar::OnCreateControl(BarItem& item)
{
    if (item.command.value != cmd::ReportMenu.value) return CKYToolBar::OnCreateControl(item);
    AddReportButtons();
    return true;
}

void CMatchReportToolBar::AddReportButtons()
{
    const auto [reports, areAll] = GetReports();
    CMenu menu;
    menu.Append(LoadString(toolbar::MatchReport.value), cmd::GoHome); // a typed number leads away without a login too
    if (!reports.empty()) menu.AppendSeparator();
    for (const CommandId report : reports)
        menu.Append(GetCommandName(report), report);
    if (areAll)
        Add({.command = cmd::ReportMenu, .kind = BarItem::Kind::Popup, .show = BarItem::Show::Caption, .menu = menu});
    for (const CommandId report : reports)
        AddWaiting({.command = report, .show = BarItem::Show::Caption});
}

void CMatchReportToolBar::OnControlsLoaded()
{
    for (const CommandId ofPages : {cmd::SearchSymbol, cmd::OpenSymbolTrend, cmd::OpenSymbolAnalysis})
        Remove(ofPages);
    for (const CommandId ofSymbol : {cmd::SymbolBox, cmd::ChangeSymbol})
        if (BarItem* const item = Find(ofSymbol)) item->isAtEnd = true;
}
