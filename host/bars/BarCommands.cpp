/*
 * Answers what the tool bars need to know about commands: the buttons of a bar, those the customer
 * may choose, and the menu or icon that goes with a button. The functions keep no state and look
 * things up in fixed tables. A caller finds the row of a button with FindButtonMenu and, if there
 * is one, hands it to GetButtonMenu, which fits the menu to the frame and its active tab.
 */
#include "bars/BarCommands.h"

#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "menus/UsableMenu.h"
#include "model/PaneDescriptor.h"
#include "panes/ToolMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/commands/Trading.h"
#include "resources/menus/Frame.h"
#include "resources/menus/Panes.h"

namespace
{
using enum BarItem::Kind;

constexpr ButtonMenu kButtonMenus[] = {
    {cmd::GoBack, Split, {0}},
    {cmd::GoForward, Split, {0}},
    {cmd::LineTools, Split, menu::LineTools},
    {cmd::TrendTools, Split, menu::TrendTools},
    {cmd::MarkTools, Split, menu::MarkTools},
    {cmd::Favorites, Popup, menu::Favorites},
    {cmd::OpenPagesMenu, Popup, menu::OpenPages},
    {cmd::ColorSchemeButton, Popup, menu::ColorSchemes},
    {cmd::AnalysisMenu, Popup, menu::EasyAnalysis},
    {cmd::ToolsMenu, Popup, menu::EasyTools},
    {cmd::SystemMenu, Popup, menu::EasySystem},
    {cmd::ServiceMenu, Popup, menu::EasyService},
    {cmd::MatchColorMenu, Popup, menu::MatchColors},
    {cmd::DataFrequency, Popup, {0}},
    {cmd::Arrangement, Popup, menu::Arrangement},
};

// How often each kind of pane can take its data.
constexpr std::pair<int, MenuId> kPeriodMenus[] = {
    {pane::BidAsk, menu::BidAskPeriods}, {pane::KChart, menu::ChartPeriods}, {pane::Effect, menu::EffectPeriods}};

constexpr CommandId kCustomizable[] = {
    {0},
    cmd::NewPage,
    cmd::OpenPage,
    cmd::SavePage,
    cmd::SavePageAs,
    cmd::SaveLayout,
    cmd::PrintPreview,
    cmd::PrintPage,
    cmd::SavePicture,
    cmd::ExportPages,
    cmd::ImportPages,
    cmd::ExportSymbolLists,
    cmd::ImportSymbolLists,
    cmd::UndoMove,
    cmd::SetupWizard,
    cmd::LinkPanes,
    cmd::UnlinkPanes,
    cmd::LargerFont,
    cmd::SmallerFont,
    cmd::DefaultFont,
    cmd::DeletePlace,
    cmd::SplitTwoColumns,
    cmd::SplitThreeColumns,
    cmd::SplitTwoRows,
    cmd::SplitThreeRows,
    cmd::CopyPlace,
    cmd::PastePlace,
    cmd::PaneSettings,
    cmd::LockPage,
    cmd::CopyPage,
    cmd::AddToList,
    cmd::LineTools,
    cmd::TrendTools,
    cmd::MarkTools,
    cmd::GoHome,
    cmd::GoBack,
    cmd::GoForward,
    cmd::Refresh,
    cmd::PreviousSymbol,
    cmd::NextSymbol,
    cmd::EnlargePane,
    cmd::MiniTrade,
    cmd::QuotaQuery,
    cmd::Favorites,
    cmd::SystemMenu,
    cmd::OpenPagesMenu,
    cmd::AnalysisMenu,
    cmd::ToolsMenu,
    cmd::NoTool,
    cmd::TrendLine,
    cmd::Segment,
    cmd::VerticalLine,
    cmd::HorizontalLine,
    cmd::ParallelLines,
    cmd::GoldenRatio,
    cmd::GannFan,
    cmd::GoldenArcs,
    cmd::GoldenFan,
    cmd::GoldenTimes,
    cmd::SpeedLines,
    cmd::Regression,
    cmd::Inspector,
    cmd::Eraser,
    cmd::UpArrow,
    cmd::DownArrow,
    cmd::Rectangle,
    cmd::Circle,
    cmd::Note,
    cmd::TimeSection,
    cmd::DeleteDrawings,
    cmd::ShowLinks,
    cmd::SettlementAccount,
    cmd::OpenServiceAddress,
    cmd::AddFavorite,
    cmd::OrganizeFavorites,
    cmd::ColorSchemeButton,
    cmd::SymbolListGroup,
    cmd::SymbolEntryGroup,
    cmd::PaneContentGroup,
};
} // namespace

std::span<const int> GetBarCommands(ToolBarId id)
{
    const ToolBarTemplate* const bar = FindResource(id);
    return bar ? bar->buttons : std::span<const int>();
}

std::span<const CommandId> GetCustomizableCommandIds() { return kCustomizable; }

const ButtonMenu* FindButtonMenu(CommandId button)
{
    const auto isIt = [button](const ButtonMenu& each) { return each.button.value == button.value; };
    const auto* const found = std::ranges::find_if(kButtonMenus, isIt);
    return found == std::end(kButtonMenus) ? nullptr : found;
}

CMenu GetButtonMenu(const ButtonMenu& button, CMainFrame& frame)
{
    if (button.button.value != cmd::DataFrequency.value) return GetUsableMenu(button.menu, frame);
    const CPaneDescriptor* const tab = GetActiveTab(frame);
    // This menu depends on the kind of pane in the active tab. Without a tab the search is for
    // pane::None, which has no row, so the result is an empty menu, as for a kind that isn't
    // listed.
    const auto* const found =
        std::ranges::find(kPeriodMenus, tab ? tab->mode : pane::None, [](const auto& each) { return each.first; });
    if (found == std::end(kPeriodMenus)) return {};
    CMenu periods = GetUsableMenu(found->second, frame);
    periods.Remove(cmd::EachTick); // is for charts on their own
    return periods;
}

// Kinds count from 1: kind 1 gives the first command of the range, kind 3 the one two after it. A
// kind of 0 would fall before the range.
CommandId GetPaneKindCommand(int kind) { return {cmd::SetPaneKind.first + kind - 1}; }

// Set at compile time, so static objects of other sources can read it whatever the order in which
// they are constructed.
constinit const CommandRange kToolGroups{cmd::LineTools.value, cmd::MarkTools.value};

// The group must have a row in kButtonMenus, as the row is used without a test for null.
CommandId GetToolSplitIcon(const CToolMgr& tools, CommandId group)
{
    CMenu members(FindButtonMenu(group)->menu);
    // The first recent kind found in this group's menu wins, which is the last chosen as long as
    // the list begins with the newest. With recent kinds 7, 4, 2 and a menu that holds 4 and 2,
    // the result is first + 4.
    for (const int kind : tools.GetRecentTools()) {
        if (const CMenu::Item* const item = members.Find({cmd::DrawingTools.first + kind})) return item->command;
    }
    // None of the recent tools is in this group, so its first one stands for it. An empty menu has
    // no front to ask for.
    return members.IsEmpty() ? cmd::NoTool : members.GetItems().front().command;
}
