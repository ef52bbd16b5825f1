/*
 * Looks for commands that the program offers but no window carries out. It gathers the ids from
 * the shipped menus, bars and key tables, opens one page after another, and at each place strikes
 * off what some window there handles or has enabled. What is left at the end is a list of dead
 * commands, and it must be empty. The search only ever shrinks its two sets, so the order of the
 * places does not matter, but a place must be open when Ask is called.
 */
#include "Tour.h"

#include "bars/BarCommands.h"
#include "bars/KYToolBar.h"
#include "chart/tools/CommentEditDlg.h"
#include "core/Resource.h"
#include "frame/MainFrame.h"
#include "frame/TitledLink.h"
#include "menus/MainMenus.h"
#include "pages/Doc.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/News.h"
#include "resources/commands/OrderEntry.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tick.h"
#include "resources/commands/Tools.h"
#include "resources/commands/TradeReports.h"
#include "resources/commands/Trading.h"
#include "testing/Steps.h"
#include "tick/pane/ViewKinds.h"
#include "ui/Menu.h"

#include <gtest/gtest.h>
#include <set>

namespace
{
// The ids are tried one by one up to the largest that fits into 16 bits.
constexpr int kLastId = 0xFFFF;

// Goes down into submenus by calling itself. A popup adds no command of its own, only those of its
// items, and entries with command 0 are left out.
void Collect(std::span<const MenuItemTemplate> items, std::set<int>& commands)
{
    for (const MenuItemTemplate& item : items) {
        if (!item.isPopup && item.command != 0) commands.insert(item.command);
        Collect(item.items, commands);
    }
}

std::set<int> GetShippedCommands()
{
    std::set<int> commands;
    for (int id = 1; id <= kLastId; ++id) {
        if (const MenuTemplate* const menu = FindResource(MenuId{id})) Collect(menu->items, commands);
        // One id can name a menu, a bar and a key table at the same time, so all three are looked
        // up for each.
        if (const ToolBarTemplate* const bar = FindResource(ToolBarId{id}))
            commands.insert(bar->buttons.begin(), bar->buttons.end());
        if (const AcceleratorTable* const keys = FindResource(AcceleratorsId{id}))
            for (const Accelerator& key : keys->keys)
                commands.insert(key.command);
    }
    // The buttons of a bar and the keys are taken over unfiltered, so a 0 among them has to go
    // here. Collect has already left it out for the menus.
    commands.erase(0);
    return commands;
}

// They hold boxes and menus that are made when they open.
constexpr CommandId kPlaces[] = {cmd::IndicatorMenu,
                                 cmd::ChartStyleMenu,
                                 cmd::BookmarkGroup,
                                 cmd::BookmarkMenu,
                                 cmd::TopMenuButton1,
                                 cmd::ReportMenu};

// The README says what these need beside the program.
constexpr CommandId kNeedMore[] = {cmd::CloudSync, cmd::CloudHistory, cmd::UploadLogs};

// What can be done only after something else, which this customer does not do.
constexpr CommandRange kOfMoments[] = {
    {cmd::UndoMove.value, cmd::UndoMove.value},                         // after he has dragged a bar between places
    {cmd::DeleteDrawings.value, cmd::DeleteDrawings.value},             // drawn on a chart
    {cmd::ShowCustomBar1.value, cmd::ShowCustomBar2.value},             // chosen buttons for them
    {cmd::ShowMatchReportBar.value, cmd::MatchReportBarSettings.value}, // logged in as who watches accounts
    cmd::MatchColors,
    {cmd::FirstReport.value, cmd::NextReport.value},         // and has more reports than a page holds
    {cmd::CancelDownload.value, cmd::CancelDownload.value},  // begun one
    {cmd::ShowSectionTitles.value, cmd::SortSections.value}, // put headings into a list
    {cmd::DeleteColumn.value, cmd::DeleteColumn.value},      // clicked on a heading
    cmd::SetTickerSpeed,                                     // turned a table into a ticker
    cmd::SetMatchReportSpeed,
    cmd::SelectOrders,                                      // ordered something that is still open
    {cmd::ShowInColumns.value, cmd::ShowInOneColumn.value}, // opened a dialog with his files
};

// Takes out of a list what one of the program's windows carries out, or can carry out at this moment.
class CCommandSearch
{
public:
    // The set unhandled_ is filled by its initialiser before this body runs. What is excused
    // altogether is taken from it first, and only then is it copied, so that both sets lack those
    // commands. The ranges of kOfMoments are taken from unusable_ alone: such a command may stay
    // disabled throughout the tour, but some window must still handle it.
    explicit CCommandSearch(const CTour& tour) : tour_(tour)
    {
        for (const std::span<const CommandId> known : {std::span<const CommandId>(kPlaces), {kNeedMore}})
            for (const CommandId each : known)
                unhandled_.erase(each.value);
        unusable_ = unhandled_;
        // Both ends of a range belong to it. With the ids 10, 12, 14 and 15 in the set, a range
        // from 11 to 14 removes 12 and 14. Ids of the range that are not in the set do no harm.
        for (const CommandRange range : kOfMoments)
            unusable_.erase(unusable_.lower_bound(range.first), unusable_.upper_bound(range.last));
    }

    // Can be called at as many places as one likes, and each call strikes off what works there. A
    // command passes if it was handled once and enabled once, and that need not be in the same
    // window or at the same place.
    void Ask()
    {
        CMainToolBars& bars = tour_.GetFrame().GetToolBars();
        // Buttons that stand for a group are judged by the bars and not by the windows. A group
        // that is usable counts as handled and as enabled.
        for (std::set<int>* const wanted : {&unhandled_, &unusable_})
            std::erase_if(*wanted, [&bars](int id) { return IsGroup({id}) && bars.IsUsable({id}); });
        for (CWnd* const window : tour_.GetWindows()) {
            std::erase_if(unhandled_, [window](int id) { return window->GetCommandFace({id}).isHandled; });
            std::erase_if(unusable_, [window](int id) { return window->GetCommandFace({id}).IsEnabled(); });
        }
    }

    CString GetUnhandled() const { return Describe(unhandled_); }
    CString GetUnusable() const { return Describe(unusable_); }

private:
    // A group is a button that has a menu of its own, or one of the three that are named here.
    static bool IsGroup(CommandId id)
    {
        constexpr CommandId kGroups[] = {cmd::SymbolEntryGroup, cmd::SymbolListGroup, cmd::PaneContentGroup};
        return FindButtonMenu(id) || std::ranges::count(kGroups, id.value, &CommandId::value) > 0;
    }
    // Gives one line for each command, with its id and name. The test compares this with an empty
    // text, so a failure prints what is left over.
    static CString Describe(const std::set<int>& commands)
    {
        CString text;
        for (const int id : commands)
            text += Format("%d %s\n", id, GetCommandName({id}));
        return text;
    }

    // Only a reference is kept, so the search must not outlive the tour it was made for.
    const CTour& tour_;
    std::set<int> unhandled_ = GetShippedCommands();
    std::set<int> unusable_;
};

TEST(Tour, EachCommandOfMenusBarsAndKeysIsCarriedOutSomewhere)
{
    CTour::Take([](CTour& tour) {
        CMainFrame& frame = tour.GetFrame();
        CCommandSearch search(tour);
        // The bookmarks are opened before the first question, so that their window is among those
        // that are asked.
        frame.ExecuteCommand(cmd::ShowBookmarks);
        search.Ask();
        const CKYToolBar& standard = frame.GetToolBars().GetBar(CMainToolBars::Bar::Standard);
        // Measured once before any page is opened, and compared after each one.
        const int width = standard.CalcFixedLayout(true).cx;
        std::vector<TitledLink> pages = frame.GetMenus().GetPages();
        pages.push_back({.link = "page://[Kyro.RCFILE]\\REPORTS"}); // of a representative
        for (const TitledLink& page : pages) {
            tour.OpenPage(page.link);
            EXPECT_EQ(standard.CalcFixedLayout(true).cx, width) << "other bars would have to make room";
            search.Ask();
            // Where the page cannot be copied there is nothing to edit, and the search goes on
            // with the next one. Otherwise the copy is what the two steps below work on.
            if (!frame.ExecuteCommand(cmd::CopyPage)) continue;
            for (const CommandId step : {cmd::CopyPlace, cmd::InsertEmptyPage}) { // of a page of his own
                frame.ExecuteCommand(step);
                input::Settle();
                search.Ask();
            }
            // The steps have changed the copy. It is marked as unchanged, so that it does not
            // count as unsaved work when the next page is opened.
            frame.GetActiveChildDocument()->SetModifiedLevel(ModifiedLevel::None);
        }
        tour.OpenPage("page://[Kyro.RCFILE]\\TREND?2330.TW");
        // The commands of the views follow one another in the order of the views, so the distance
        // from Chart is added to the first id. A view three places after Chart would have the id
        // first + 3.
        EXPECT_TRUE(frame.ExecuteCommand({cmd::ChooseTickView.first + tickview::OddLotChart - tickview::Chart}));
        frame.ExecuteCommand(cmd::ShowOrderBasket);
        input::Settle();
        search.Ask();
        CCommentEditDlg comment(frame, {}, [](const ToolDataItem&) {});
        // The dialog has commands of its own, which can be found only while it is open. The
        // question is therefore asked in a step of its run, which then closes it.
        input::Run(comment, {[&] {
                       search.Ask();
                       comment.EndDialog(DialogResult::Cancel);
                   }});
        EXPECT_EQ(search.GetUnhandled(), "");
        EXPECT_EQ(search.GetUnusable(), "");
    });
}
} // namespace
